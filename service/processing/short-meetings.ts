import type { Meeting } from '../../src/meetings/meeting.ts';
import { markDeleted } from '../meetings/deletions.ts';
import { writeLater } from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { discardOnceHeard } from './keep-recording.ts';

/**
 * Length that counts. A late or uploaded recording doesn't make a meeting shorter than it was, and a sample talk
 * doesn't make it longer.
 */
const lengthOf = ({ startTime, endTime, duration, hasSampleTalk }: Meeting): number =>
  Math.max(hasSampleTalk ? 0 : (duration ?? 0), (Date.parse(endTime) - Date.parse(startTime)) / 1000 || 0);

function isTooShort(store: Store, meetingId: string): boolean {
  const meeting = store.get(meetings, meetingId);
  // Messages are short, and nobody has heard them yet.
  if (!meeting || meeting.tags.includes('voicemail')) return false;
  const shortest = preferenceOf(store, meeting, 'shortMeetingDuration');
  return shortest !== null && lengthOf(meeting) < shortest;
}

/** Deletions of meetings that were too short; the id is the meeting's. */
const droppedMeetings = kind<{ deletionId: string }>('dropped-meetings', { isOfMeeting: true });

/**
 * Ends the work on a meeting that its owner finds too short to keep, and says whether it did. Nothing is written or
 * sent; the meeting is deleted as by hand. Should somebody restore it, it gets all that it lacks.
 */
export async function dropShortMeeting(service: Service, meeting: Meeting): Promise<boolean> {
  const { store } = service;
  const { $id } = meeting;
  if (!isTooShort(store, $id)) return false;
  await inTurn($id, () => discardOnceHeard(service, meeting));
  // Sound that has arrived meanwhile may make it longer.
  if (!isTooShort(store, $id)) return false;
  store.transaction(() => {
    writeLater(store, $id, 'summarize');
    const current = store.update(meetings, $id, { status: 'completed' });
    if (!current?.deletionId) store.save(droppedMeetings, $id, { deletionId: markDeleted(store, $id) });
  });
  return true;
}

/** Brings back a meeting that only seemed too short: the rest of its recording has arrived. */
export function restoreLongMeeting(store: Store, meetingId: string): void {
  const deletionId = store.get(meetings, meetingId)?.deletionId;
  const isDropped = deletionId && store.get(droppedMeetings, meetingId)?.deletionId === deletionId;
  if (isDropped && !isTooShort(store, meetingId)) store.update(meetings, meetingId, { deletionId: null });
}
