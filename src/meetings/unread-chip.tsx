import { Chip, Tooltip } from '@mui/material';

/** State of an attachment in which the service found no text that it can read. */
export const UnreadChip = () => (
  <Tooltip
    title="Noterra can’t read this document. It may be protected, scanned, damaged or longer than 20 pages."
    describeChild
  >
    <Chip size="small" variant="outlined" color="warning" label="Can’t be read" />
  </Tooltip>
);
