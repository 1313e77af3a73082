import { isDeepStrictEqual } from 'node:util';
import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { hasText } from '../../src/ui/text.ts';
import { flagsOf } from '../integrations/integration-flags.ts';
import { requireTrackingRecord, TRACKING_SYSTEM } from '../integrations/tracking-system.ts';
import { kind, type Store } from '../server/store.ts';
import { meetingContents, meetings } from './meetings.ts';

/** What the applicant-tracking system received, one record for each push. */
export const pushedNotes = kind<{
  teamId: string;
  meetingId: string;
  /** The linked record in that system. */
  contactId: string;
  notes: { name: string; text: string }[];
}>('pushed-notes');

/** How a meeting's saved notes stand with the record that it is linked to now. */
export function comparePushed(store: Store, { $id, externalContactId, private: isPrivate }: Meeting) {
  const saved = store.get(meetingContents, $id)?.meetingNotes ?? [];
  const notes = saved.map(({ name, combinedNote }) => ({ name, text: combinedNote ?? '' }));
  const last = externalContactId
    ? store.find(pushedNotes, { meetingId: $id, contactId: externalContactId }).at(-1)
    : undefined;
  // A category without a text is nothing that the record could lack.
  const [known, present] = [last?.notes ?? [], notes].map((all) => all.filter(({ text }) => hasText(text)));
  const isLacking = !isDeepStrictEqual(known, present);
  return {
    notes,
    /** When the record last got notes of this meeting. */
    notesPushedAt: last?.$createdAt ?? null,
    /** The record lacks the notes as they are saved. */
    isPushDue: Boolean(externalContactId) && !isPrivate && isLacking,
  };
}

/**
 * Sends a meeting's saved notes to its linked record, and keeps the outcome with the meeting. Without a
 * linked record there is nothing to send; a private meeting is not sent. A record that has these notes
 * doesn't get them again, as when the answer to the first request was lost.
 */
export function pushNotes(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  const contactId = meeting?.externalContactId;
  if (!contactId || meeting.private) return;
  try {
    requireTrackingRecord(store, meeting.teamId, contactId);
  } catch (refusal) {
    store.update(meetings, meetingId, { statusNotesPush: 'failed' });
    throw refusal;
  }
  store.transaction(() => {
    const { notes, notesPushedAt, isPushDue } = comparePushed(store, meeting);
    if (isPushDue || !notesPushedAt) {
      store.insert(pushedNotes, { teamId: meeting.teamId, meetingId, contactId, notes });
    }
    store.update(meetings, meetingId, { statusNotesPush: 'completed' });
  });
}

/** Whether the team wants to press a button before notes leave for the connected system. */
function isPushedByHand(store: Store, teamId: string): boolean {
  const flags = flagsOf(store, teamId, TRACKING_SYSTEM);
  return flags.some(({ key, value }) => key === 'notesPushMode' && value === 'manual');
}

/** From these states on, a meeting's notes are written. */
const WRITTEN: MeetingStatus[] = ['doc-gen', 'completed'];

/** Sends the notes that a meeting's record lacks, where the team's notes leave by themselves. */
export function sendDueNotes(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || !WRITTEN.includes(meeting.status) || isPushedByHand(store, meeting.teamId)) return;
  if (!comparePushed(store, meeting).isPushDue) return;
  try {
    pushNotes(store, meetingId);
  } catch {
    // The meeting is fine all the same; its page offers to try again.
  }
}
