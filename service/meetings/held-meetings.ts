/** Time for which a live page counts as open once it has asked for the meeting's status. Hidden ones ask once a minute. */
export const OPEN_MS = 70_000;

/** Time for which somebody who has sent sound or text may send more. Lines are away for minutes. */
export const SENDING_MS = 4 * 60_000;

/** Times until which members are with a meeting, or calls may send the rest of their sound, by the meetings and their ids. */
const holders = new Map<string, Map<string, number>>();

/** Members who have sent sound or text of live meetings, with the time of their last sound; 0 where none has come. */
const senders = new Map<string, Map<string, number>>();

/** Has a member hold a meeting for some time from now on. Without one, it's looked at once nobody holds it. */
export function holdMeeting(meetingId: string, accountId = '', ms = 0): void {
  const untils = holders.get(meetingId) ?? new Map<string, number>();
  holders.set(meetingId, untils.set(accountId, Math.max(untils.get(accountId) ?? 0, Date.now() + ms)));
  if (ms === SENDING_MS) noteSender(meetingId, accountId);
}

/** Notes who has sent something of a live meeting, and when if it was sound. */
export function noteSender(meetingId: string, accountId = '', soundAt = 0): void {
  const times = senders.get(meetingId) ?? new Map<string, number>();
  senders.set(meetingId, times.set(accountId, Math.max(times.get(accountId) ?? 0, soundAt)));
}

/** Time in which the page of a member who may not go on learns it, and sends the rest. */
const LAST_MS = 30_000;

/** Has a member who may not go on with a meeting, or a call that is over, hold it only until what is left has arrived. */
export function letGo(meetingId: string, holder: string): void {
  const untils = holders.get(meetingId);
  const until = untils?.get(holder);
  if (until) untils?.set(holder, Math.min(until, Date.now() + LAST_MS));
}

/** Whether somebody has the meeting's live page open, or sends sound or text of it. */
export const isHeld = (meetingId: string): boolean =>
  [...(holders.get(meetingId)?.values() ?? [])].some((until) => until > Date.now());

/** Longest time between two pieces of a recording that is going on and arrives. */
const SOUND_GAP_MS = 20_000;

/** Whether a member may be recording: their sound arrives, or nothing does, as while their line is away. */
export function mayBeRecording(meetingId: string, accountId: string): boolean {
  const until = holders.get(meetingId)?.get(accountId) ?? 0;
  const soundAt = senders.get(meetingId)?.get(accountId) ?? 0;
  const heardOfAt = until - SENDING_MS;
  return until > Date.now() && heardOfAt - soundAt < SOUND_GAP_MS;
}

/** Meetings that somebody holds, or has left since. */
export const heldMeetings = (): string[] => [...holders.keys()];

/** Forgets a meeting that was left, until it is held again. */
export const forgetHeld = (meetingId: string): boolean => holders.delete(meetingId);

/** Members who are known to have sent sound or text of a live meeting. */
export const sendersOf = (meetingId: string): ReadonlySet<string> => new Set(senders.get(meetingId)?.keys());

/** Whether a member's own recording of a meeting was arriving until just now. */
export const wasSendingSound = (meetingId: string, accountId: string): boolean =>
  Date.now() - (senders.get(meetingId)?.get(accountId) ?? 0) < SENDING_MS;

/** Forgets who has sent anything of a meeting that is over, once the last words have come. */
export const forgetSenders = (meetingId: string): void =>
  void setTimeout(() => senders.delete(meetingId), SENDING_MS).unref();
