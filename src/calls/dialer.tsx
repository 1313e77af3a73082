import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { usePermissions } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { useCallerId } from '../telephony/caller-ids.ts';
import { DialPadPopover } from './dial-pad-popover.tsx';

/**
 * Content of a page with a dial button, for members who may hold meetings and have a number to call from. The button
 * comes first, since nobody who uses the keys could get past an endless list.
 */
export function Dialer({ children }: { children: ReactNode }) {
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: callerId } = useCallerId(teamId);
  const { hasScope } = usePermissions();
  const phoneNumbers = hasScope('meetings.edit') ? (callerId?.phoneNumbers ?? []) : [];
  const hasButton = phoneNumbers.length > 0;
  return (
    <>
      {hasButton && teamId && <DialPadPopover key={teamId} teamId={teamId} phoneNumbers={phoneNumbers} />}
      {children}
      {/* Room below the last row, which the button would cover. */}
      {hasButton && <Box sx={{ height: 88 }} />}
    </>
  );
}
