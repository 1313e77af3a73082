import { useAccountContext } from '../core/account.tsx';
import { usePermissions } from '../core/permissions.tsx';
import type { Scope } from '../core/scope-catalogue.ts';

/** The scope needed for an action on a meeting; others' meetings need the team-wide one. */
export function getMeetingScope(
  action: 'edit' | 'delete',
  meetingOwnerId: string | undefined,
  currentUserId: string | undefined,
): Scope {
  return `meetings.${action}${meetingOwnerId === currentUserId ? '' : '_team'}`;
}

/** Whether the member may change a meeting's privacy. Only its owner may, whatever rights others have. */
function canToggleMeetingPrivacy(
  hasScope: (scope: Scope) => boolean,
  meetingOwnerId: string | undefined,
  currentUserId: string | undefined,
): boolean {
  return meetingOwnerId === currentUserId && hasScope('meetings.edit') && hasScope('meetings:private.edit');
}

/** What the signed-in member may do with the meeting of this owner. */
export function useMeetingRights(ownerId: string | undefined) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  return {
    edit: hasScope(getMeetingScope('edit', ownerId, account?.$id)),
    delete: hasScope(getMeetingScope('delete', ownerId, account?.$id)),
    changePrivacy: canToggleMeetingPrivacy(hasScope, ownerId, account?.$id),
  };
}
