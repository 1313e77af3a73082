import { Chip } from '@mui/material';

/** Mark for parts of the new calling system. */
export const BetaChip = () => <Chip size="small" variant="outlined" color="warning" label="Beta" />;
