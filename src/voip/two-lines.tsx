import { Tooltip, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { TWO_LINES } from '../ui/tables/two-lines.ts';

/**
 * Whether there is room for a value beside the names. On a phone with large text there is none: it stands below them. In "em", since
 * large text needs a wider window.
 */
export const useRoomBesideNames = () => useMediaQuery('(min-width: 22em)', { noSsr: true });

interface Props {
  text: string;
  /** Second line, of the values that have no column in a narrow window. */
  below: (string | false)[];
}

/** A table row's name, cut after two lines; the tooltip has it all. */
export const TwoLines = ({ text, below }: Props) => (
  <>
    <Tooltip title={text} enterDelay={600}>
      <Typography variant="body2" sx={{ ...TWO_LINES, fontWeight: 600, color: 'text.primary' }}>
        {text}
      </Typography>
    </Tooltip>
    {below.filter(Boolean).join(', ')}
  </>
);
