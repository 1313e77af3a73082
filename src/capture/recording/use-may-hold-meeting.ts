import { useState } from 'react';
import { usePermissions } from '../../core/permissions.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { useMeetingRights } from '../../meetings/meeting-rights.ts';

/**
 * Whether the member's role allows holding the meeting; true until that is known. A role that changes after the page
 * was opened doesn't count, since it would hide a running recording.
 */
export function useMayHoldMeeting(meeting: Meeting | undefined): boolean {
  const { scopes, isLoading } = usePermissions();
  const { edit: isAllowed } = useMeetingRights(meeting?.accountId);
  const [wasAllowed, setWasAllowed] = useState(false);
  // A role without any scope isn't known yet; the service decides.
  if (!meeting || isLoading || scopes.length === 0 || wasAllowed) return true;
  if (isAllowed) setWasAllowed(true);
  return isAllowed;
}
