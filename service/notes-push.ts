import { flagsOf } from './integrations.ts';
import { meetingContents, meetings } from './meetings.ts';
import { Refusal } from './refusal.ts';
import { kind, type Store } from './store.ts';
import { findTrackingRecord, TRACKING_SYSTEM } from './tracking-system.ts';

/** What the applicant-tracking system received, one record for each push. */
export const pushedNotes = kind<{
  teamId: string;
  meetingId: string;
  /** The linked record in that system. */
  contactId: string;
  notes: { name: string; text: string }[];
}>('pushed-notes');

/**
 * Sends a meeting's saved notes to its linked record, and keeps the outcome with the meeting. Without a
 * linked record there is nothing to send; a private meeting is not sent.
 */
export function pushNotes(store: Store, meetingId: string): void {
  const meeting = store.get(meetings, meetingId);
  const contactId = meeting?.externalContactId;
  if (!contactId || meeting.private) return;
  if (!findTrackingRecord(store, meeting.teamId, contactId)) {
    store.update(meetings, meetingId, { statusNotesPush: 'failed' });
    throw new Refusal(400, 'contact_not_found', 'The linked record no longer exists.');
  }
  const notes = store.get(meetingContents, meetingId)?.meetingNotes ?? [];
  store.transaction(() => {
    store.insert(pushedNotes, {
      teamId: meeting.teamId,
      meetingId,
      contactId,
      notes: notes.map(({ name, combinedNote }) => ({ name, text: combinedNote ?? '' })),
    });
    store.update(meetings, meetingId, {
      statusNotesPush: 'completed',
      notesPushedAt: new Date().toISOString(),
    });
  });
}

/** Whether the team wants to press a button before notes leave for the connected system. */
export function isPushedByHand(store: Store, teamId: string): boolean {
  const flags = flagsOf(store, teamId, TRACKING_SYSTEM);
  return flags.some(({ key, value }) => key === 'notesPushMode' && value === 'manual');
}
