import type { MeetingStatus } from '../../src/meetings/meeting.ts';
import { type MeetingContext, mayWithMeeting } from './meeting-access.ts';

/**
 * Time after which a live page counts as closed. An open one reads the meeting's status every 30 s, or somewhat later
 * where the computer is busy or the line slow.
 */
export const STATUS_READ_MS = 45_000;

/** Times at which live pages were last heard of, by their meetings. */
const lastSigns = new Map<string, number>();

/** Remembers that a meeting's live page is open, or was at the given time. */
export function notePage(meetingId: string, at = Date.now()): void {
  lastSigns.set(meetingId, at);
}

/** Expects a meeting's live page to ask soon. It doesn't count as open before. */
export function expectPage(meetingId: string): void {
  notePage(meetingId, Math.max(lastSigns.get(meetingId) ?? 0, Date.now() - STATUS_READ_MS));
}

/** Forgets a page that was closed, until it is opened again. */
export const forgetPage = (meetingId: string): boolean => lastSigns.delete(meetingId);

/** Meetings whose live pages were opened, and maybe left since. */
export const openedPages = (): string[] => [...lastSigns.keys()];

/** Meetings whose live pages haven't been heard of for so long. */
export const silentPages = (ms: number): string[] =>
  [...lastSigns].flatMap(([meetingId, at]) => (Date.now() - at > ms ? [meetingId] : []));

/** Answers with a meeting's status. Only the page of somebody who may go on with the meeting counts as open. */
export function readStatus({ meeting, caller }: MeetingContext): MeetingStatus {
  if (mayWithMeeting(caller, 'edit', meeting)) notePage(meeting.$id);
  return meeting.status;
}

/** Whether somebody may have the meeting's live page open. */
export const isPageOpen = (meetingId: string): boolean =>
  Date.now() - (lastSigns.get(meetingId) ?? Number.NEGATIVE_INFINITY) < STATUS_READ_MS;
