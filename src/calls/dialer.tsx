import { usePermissions } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { useCallerId } from '../telephony/caller-ids.ts';
import { DialPadPopover } from './dial-pad-popover.tsx';

/** Dial button for members who may hold meetings and have a number to call from. */
export function Dialer() {
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: callerId } = useCallerId(teamId);
  const { hasScope } = usePermissions();
  if (!teamId || !callerId?.phoneNumbers.length || !hasScope('meetings.edit')) return null;
  return <DialPadPopover key={teamId} teamId={teamId} phoneNumbers={callerId.phoneNumbers} />;
}
