import { Chip } from '@mui/material';

/** Marks what belongs to the new calling system. */
export const BetaChip = () => <Chip size="small" variant="outlined" color="warning" label="Beta" />;
