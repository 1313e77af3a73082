/** Time for which a live page counts as open once it has asked for the meeting's status. Hidden ones ask once a minute. */
export const OPEN_MS = 70_000;

/** Time for which somebody who has sent sound or text may send more. Lines are away for minutes. */
export const SENDING_MS = 4 * 60_000;

/** Times until which members are with a meeting, or calls may send the rest of their sound, by the meetings and their ids. */
const holders = new Map<string, Map<string, number>>();

/** Members who have sent sound or text of live meetings. */
const senders = new Map<string, Set<string>>();

/** Has a member hold a meeting for some time from now on. Without one, it's looked at once nobody holds it. */
export function holdMeeting(meetingId: string, accountId = '', ms = 0): void {
  const untils = holders.get(meetingId) ?? new Map<string, number>();
  holders.set(meetingId, untils.set(accountId, Math.max(untils.get(accountId) ?? 0, Date.now() + ms)));
  if (ms === SENDING_MS) senders.set(meetingId, (senders.get(meetingId) ?? new Set()).add(accountId));
}

/** Time in which the page of a member who may not go on learns it, and sends the rest. */
const LAST_MS = 30_000;

/** Has a member who may not go on with a meeting, or a call that is over, hold it only until what is left has arrived. */
export function letGo(meetingId: string, holder: string): void {
  const untils = holders.get(meetingId);
  const until = untils?.get(holder);
  if (until) untils?.set(holder, Math.min(until, Date.now() + LAST_MS));
}

/** Whether somebody, or this member, has the meeting's live page open, or sends sound or text of it. */
export const isHeld = (meetingId: string, accountId?: string): boolean =>
  [...(holders.get(meetingId) ?? [])].some(
    ([holder, until]) => until > Date.now() && (accountId === undefined || holder === accountId),
  );

/** Meetings that somebody holds, or has left since. */
export const heldMeetings = (): string[] => [...holders.keys()];

/** Forgets a meeting that was left, until it is held again. */
export const forgetHeld = (meetingId: string): boolean => holders.delete(meetingId);

/** Members who are known to have sent sound or text of a live meeting. */
export const sendersOf = (meetingId: string): ReadonlySet<string> => senders.get(meetingId) ?? new Set();

/** Forgets who has sent anything of a meeting, once that is over. */
export const forgetSenders = (meetingId: string): boolean => senders.delete(meetingId);
