/** The scope that an action on a meeting needs: others' meetings need the team's. */
export function getMeetingScope(
  action: 'view' | 'edit' | 'delete',
  meetingOwnerId: string,
  currentUserId: string | undefined,
): string {
  return `meetings.${action}${meetingOwnerId === currentUserId ? '' : '_team'}`;
}
