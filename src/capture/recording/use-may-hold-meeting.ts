import { useState, useSyncExternalStore } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { readScopes } from '../../core/permissions.tsx';
import { hasScopeWithHierarchy } from '../../core/scopes.ts';
import { findSignedInAccount, onAccessToken } from '../../core/session.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { getMeetingScope } from '../../meetings/meeting-rights.ts';

/**
 * Whether the member's role allows holding the meeting at this moment; true until that is known. `hasLostRole` tells that it did
 * when the page was opened: such a member may be talking.
 */
export function useMayHoldMeeting(teamId: string, meeting: Meeting | undefined) {
  const { account } = useAccountContext();
  // Somebody else may have signed in in another window.
  const readOwn = () => (findSignedInAccount() === account?.$id ? readScopes(teamId).join() : '');
  const scopes = useSyncExternalStore(onAccessToken, readOwn);
  const [wasAllowed, setWasAllowed] = useState(false);
  const needed = getMeetingScope('edit', meeting?.accountId, account?.$id);
  // Without any scope, the member has left the team, as the service tells.
  const mayHold = !meeting || !account || !scopes || hasScopeWithHierarchy(scopes.split(','), needed);
  if (meeting && scopes && mayHold && !wasAllowed) setWasAllowed(true);
  return { mayHold, hasLostRole: wasAllowed && !mayHold };
}
