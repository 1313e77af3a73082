import { useState } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { usePermissions } from '../../core/permissions.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { getMeetingScope } from '../../meetings/meeting-scope.ts';

/**
 * Whether the member's role lets them hold the meeting; true until that is known. It is settled when the page
 * opens: a role that changes later takes no running recording off the screen.
 */
export function useMayHoldMeeting(meeting: Meeting | undefined): boolean {
  const { account } = useAccountContext();
  const { hasScope, scopes, isLoading } = usePermissions();
  const [wasAllowed, setWasAllowed] = useState(false);
  // Without any scope the role is not known, and the service decides.
  if (!meeting || isLoading || scopes.length === 0 || wasAllowed) return true;
  const isAllowed = hasScope(getMeetingScope('edit', meeting.accountId, account?.$id));
  if (isAllowed) setWasAllowed(true);
  return isAllowed;
}
