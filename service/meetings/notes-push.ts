import { isDeepStrictEqual } from 'node:util';
import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { hasText } from '../../src/ui/text.ts';
import { flagsOf } from '../integrations/integration-flags.ts';
import { requireTrackingRecord, TRACKING_SYSTEM } from '../integrations/tracking-system.ts';
import { kind, type Store } from '../server/store.ts';
import { meetingContents, meetings } from './meetings.ts';

/** Notes that the applicant-tracking system received, one record for each push. */
export const pushedNotes = kind<{
  teamId: string;
  meetingId: string;
  /** Id of the linked record in that system. */
  contactId: string;
  notes: { name: string; text: string }[];
}>('pushed-notes');

/** Compares a meeting's saved notes with those that its linked record has. */
export function comparePushed(store: Store, { $id, externalContactId, private: isPrivate }: Meeting) {
  const saved = store.get(meetingContents, $id)?.meetingNotes ?? [];
  const notes = saved.map(({ name, combinedNote }) => ({ name, text: combinedNote ?? '' }));
  const last = externalContactId
    ? store.find(pushedNotes, { meetingId: $id, contactId: externalContactId }).at(-1)
    : undefined;
  // Categories without a text are not pushed, so the record can't lack them.
  const [known, present] = [last?.notes ?? [], notes].map((all) => all.filter(({ text }) => hasText(text)));
  const isLacking = !isDeepStrictEqual(known, present);
  return {
    notes,
    /** Time of the last push to the record. */
    notesPushedAt: last?.$createdAt ?? null,
    /** Whether the record lacks any of the saved notes. */
    isPushDue: Boolean(externalContactId) && !isPrivate && isLacking,
  };
}

/**
 * Sends a meeting's saved notes to its linked record, and stores the outcome. Private meetings are not sent.
 * Notes that the record already has aren't sent again, as when the answer to the first request was lost.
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

/** Whether the team pushes notes with a button instead of automatically. */
function isPushedByHand(store: Store, teamId: string): boolean {
  const flags = flagsOf(store, teamId, TRACKING_SYSTEM);
  return flags.some(({ key, value }) => key === 'notesPushMode' && value === 'manual');
}

/** States in which a meeting's notes are written. */
const WRITTEN: MeetingStatus[] = ['doc-gen', 'completed'];

/** Sends the notes that a meeting's record lacks, if the team sends them automatically. */
export function sendDueNotes(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || !WRITTEN.includes(meeting.status) || isPushedByHand(store, meeting.teamId)) return;
  if (!comparePushed(store, meeting).isPushDue) return;
  try {
    pushNotes(store, meetingId);
  } catch {
    // The meeting is not affected, and its page offers to try again.
  }
}
