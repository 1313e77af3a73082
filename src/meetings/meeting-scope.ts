/** The scope needed for an action on a meeting; others' meetings need the team-wide one. */
export function getMeetingScope(
  action: 'view' | 'edit' | 'delete',
  meetingOwnerId: string,
  currentUserId: string | undefined,
): string {
  return `meetings.${action}${meetingOwnerId === currentUserId ? '' : '_team'}`;
}
