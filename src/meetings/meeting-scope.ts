import type { Scope } from '../core/scope-catalogue.ts';

/** The scope needed for an action on a meeting; others' meetings need the team-wide one. */
export function getMeetingScope(
  action: 'view' | 'edit' | 'delete',
  meetingOwnerId: string,
  currentUserId: string | undefined,
): Scope {
  return `meetings.${action}${meetingOwnerId === currentUserId ? '' : '_team'}`;
}
