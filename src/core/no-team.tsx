import { Stack, Typography } from '@mui/material';
import { getIllustration } from '../ui/illustrations.ts';

/** Message in place of a page that needs a team, for a member who is in none. */
export function NoTeam() {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2 }}>
      <img src={getIllustration('no-meetings')} alt="" style={{ width: '100%' }} />
      <Typography sx={{ textAlign: 'center', color: 'text.secondary', whiteSpace: 'pre-line' }}>
        {"You're not part of a team. \nJoin a team to view and schedule meetings."}
      </Typography>
    </Stack>
  );
}
