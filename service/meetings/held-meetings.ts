import type { MeetingStatus } from '../../src/meetings/meeting.ts';
import { type MeetingContext, mayWithMeeting } from './meeting-access.ts';

/** Time for which a live page counts as open once it has asked for the meeting's status. Hidden ones ask once a minute. */
export const OPEN_MS = 70_000;

/** Time for which somebody who has sent sound or text may send more. Lines are away for minutes. */
export const SENDING_MS = 4 * 60_000;

/** Times until which somebody is with a meeting, by the meetings. */
const heldUntil = new Map<string, number>();

/** Has a meeting count as held for some time from now on. With none, it's only looked at once nobody else holds it. */
export function holdMeeting(meetingId: string, ms = 0): void {
  heldUntil.set(meetingId, Math.max(heldUntil.get(meetingId) ?? 0, Date.now() + ms));
}

/** Has a meeting go on only for those whose pages ask again, as when somebody else may not go on with it. */
export function askWhoHolds(meetingId: string): void {
  const until = heldUntil.get(meetingId);
  if (until) heldUntil.set(meetingId, Math.min(until, Date.now() + OPEN_MS));
}

/** Whether somebody has the meeting's live page open, or sends sound or text of it. */
export const isHeld = (meetingId: string): boolean => (heldUntil.get(meetingId) ?? 0) > Date.now();

/** Meetings that somebody holds, or has left since. */
export const heldMeetings = (): string[] => [...heldUntil.keys()];

/** Forgets a meeting that was left, until it is held again. */
export const forgetHeld = (meetingId: string): boolean => heldUntil.delete(meetingId);

/** Answers with a meeting's status. Only the page of somebody who may go on with the meeting counts as open. */
export function readStatus({ meeting, caller }: MeetingContext): MeetingStatus {
  if (mayWithMeeting(caller, 'edit', meeting)) holdMeeting(meeting.$id, OPEN_MS);
  return meeting.status;
}
