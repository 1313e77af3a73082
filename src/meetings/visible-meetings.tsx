import { Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { usePermissions } from '../core/permissions.tsx';
import { MEETING_SCOPES } from '../core/scopes.ts';
import { useTeamStore } from '../core/selected-team.ts';

/** Part of a screen that shows meetings, or the reason why the member's role shows none. */
export function VisibleMeetings({ children }: { children: ReactNode }) {
  const { hasScope } = usePermissions();
  const isTeamKnown = useTeamStore(({ selectedTeam }) => selectedTeam !== null);
  if (!isTeamKnown || MEETING_SCOPES.some(hasScope)) return children;
  return (
    <Typography sx={{ py: 8, textAlign: 'center', color: 'text.secondary' }}>
      Your role doesn't include meetings. Reach out to a team admin to request access.
    </Typography>
  );
}
