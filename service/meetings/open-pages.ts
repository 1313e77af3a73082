import type { MeetingStatus } from '../../src/meetings/meeting.ts';
import { type MeetingContext, mayWithMeeting } from './meeting-access.ts';

/**
 * Time after which a live page counts as closed. An open one reads the meeting's status every 30 s, or somewhat later
 * where the computer is busy or the line slow.
 */
export const STATUS_READ_MS = 45_000;

const lastReads = new Map<string, number>();

/** Answers with a meeting's status. Only the page of somebody who may go on with the meeting counts as open. */
export function readStatus({ meeting, caller }: MeetingContext): MeetingStatus {
  if (mayWithMeeting(caller, 'edit', meeting)) lastReads.set(meeting.$id, Date.now());
  return meeting.status;
}

/** Whether somebody may have the meeting's live page open. */
export const isPageOpen = (meetingId: string): boolean =>
  Date.now() - (lastReads.get(meetingId) ?? Number.NEGATIVE_INFINITY) < STATUS_READ_MS;
