import { array, boolean, object, string } from 'yup';
import { type NotificationType, notificationTypeMap } from '../../src/preferences/notification-types.ts';
import { type Mail, sendMail } from '../server/mail.ts';
import { accounts, isActiveMember, type MemberOfTeam } from '../server/records.ts';
import type { MemberContext, Sends } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { memberPreferencesId, preferencesOf, savePreferences } from './preferences.ts';

interface Choice {
  type: NotificationType;
  email: boolean;
}

/** Chosen mails of a member. Without a choice, all are on. */
function choicesOf(store: Store, teamId: string, accountId: string): Choice[] {
  const { notifications } = preferencesOf(store, memberPreferencesId(teamId, accountId));
  return (notifications as Choice[]) ?? notificationTypeMap.map((type) => ({ type, email: true }));
}

/**
 * Whether the member gets mails of this type. Types that a stored choice lacks are off, and former members
 * get none.
 */
export const wantsMail = (store: Store, member: MemberOfTeam, type: NotificationType): boolean =>
  isActiveMember(store, member) &&
  choicesOf(store, member.teamId, member.accountId).some((choice) => choice.type === type && choice.email);

/** Mails a member what has happened, unless they want no mails of this type. */
export function notify(
  store: Store,
  member: MemberOfTeam,
  type: NotificationType,
  mail: Omit<Mail, 'to'>,
): void {
  const account = store.get(accounts, member.accountId);
  if (account && wantsMail(store, member, type)) sendMail(store, { to: account.email, ...mail });
}

export const listNotifications = ({ store, params }: MemberContext) =>
  choicesOf(store, params.teamId, params.accountId);

const someChoices = array(
  object({
    type: string().oneOf(notificationTypeMap).required(),
    email: boolean().strict().required(),
  }),
).required();

export async function chooseNotifications({
  store,
  params,
  body,
}: MemberContext & Sends<typeof someChoices>): Promise<void> {
  const notifications = await body(someChoices);
  savePreferences(store, memberPreferencesId(params.teamId, params.accountId), { notifications });
}
