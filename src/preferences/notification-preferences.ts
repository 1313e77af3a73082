import { queryOptions, skipToken } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import type { MembershipIds } from './member-preferences.ts';
import { type NotificationType, notificationTypeMap } from './notification-types.ts';

const paths = endpoints.v1.teams.members.preferences;

async function getTeamMemberNotificationsPreferences({ teamId, accountId }: Required<MembershipIds>) {
  const path = paths.getTeamMemberNotificationsPreferences(teamId, accountId);
  return (await instance.get(path)).data.data;
}

const notificationsKey = ({ teamId, accountId }: MembershipIds) => [
  'member-notifications-preferences',
  accountId,
  teamId,
];

export const notificationsQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: notificationsKey({ teamId, accountId }),
    queryFn:
      teamId && accountId ? () => getTeamMemberNotificationsPreferences({ teamId, accountId }) : skipToken,
  });

/** Wanted and unwanted types of e-mails. */
export type NotificationChoices = Partial<Record<NotificationType, boolean>>;

/**
 * Changes some types. The service stores all of them as one list, so it is read again just before: another
 * window may have changed the rest.
 */
async function changeNotifications({
  changes,
  ...member
}: Required<MembershipIds> & { changes: NotificationChoices }) {
  await changeStored(async (unlessOvertaken) => {
    const newest = await getTeamMemberNotificationsPreferences(member);
    const isWanted = (type: NotificationType) =>
      changes[type] ?? newest.find((one) => one.type === type)?.email === true;
    const preferences = notificationTypeMap.map((type) => ({ type, email: isWanted(type) }));
    const path = paths.updateTeamMemberNotificationsPreferences(member.teamId, member.accountId);
    await instance.patch(path, preferences, unlessOvertaken);
  });
}

export const useUpdateNotificationsPreferences = () =>
  useChange(changeNotifications, {
    success: 'Notification preferences updated successfully',
    refresh: (member) => [notificationsKey(member)],
  });
