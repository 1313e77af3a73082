import { Chip } from '@mui/material';

/** Mark of a meeting type that is its creator's own. */
export function PersonalMeetingTypeChip() {
  return (
    <Chip size="small" label="Personal" sx={{ bgcolor: 'secondary.main', color: 'secondary.contrastText' }} />
  );
}
