import { useState } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { usePermissions } from '../../core/permissions.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { getMeetingScope } from '../../meetings/meeting-scope.ts';

/**
 * Whether the member's role allows holding the meeting; true until that is known. A role that changes after the page
 * was opened doesn't count, since it would hide a running recording.
 */
export function useMayHoldMeeting(meeting: Meeting | undefined): boolean {
  const { account } = useAccountContext();
  const { hasScope, scopes, isLoading } = usePermissions();
  const [wasAllowed, setWasAllowed] = useState(false);
  // A role without any scope isn't known yet; the service decides.
  if (!meeting || isLoading || scopes.length === 0 || wasAllowed) return true;
  const isAllowed = hasScope(getMeetingScope('edit', meeting.accountId, account?.$id));
  if (isAllowed) setWasAllowed(true);
  return isAllowed;
}
