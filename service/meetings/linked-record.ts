import { array, object, string } from 'yup';
import {
  requireTrackingRecord,
  searchTrackingRecords,
  storedContactId,
  systemIn,
  toContact,
} from '../integrations/tracking-system.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetingContents, meetings } from './meetings.ts';
import { renameGuest } from './name-speakers.ts';
import { noteLinksOf } from './note-links.ts';
import { sendDueNotes } from './notes-push.ts';
import { setPersonsMet } from './persons-met.ts';

/**
 * Links the meeting to a record of the tracking system, or to none, together with its notes' further links.
 */
export async function linkRecord({ store, meeting, body }: MeetingContext): Promise<void> {
  const { teamId } = meeting;
  const { contactId, noteLinks } = await body(
    object({
      contactId: string().nullable().defined(),
      noteLinks: array(object({ id: string().required(), value: string().nullable() })).default([]),
    }),
  );
  const externalContactId = contactId ? storedContactId(store, teamId, contactId) : null;
  if (externalContactId) requireTrackingRecord(store, teamId, externalContactId);
  store.transaction(() => {
    // The outcome of a push belongs to the earlier record.
    const isOther = externalContactId !== meeting.externalContactId;
    store.update(meetings, meeting.$id, { externalContactId, ...(isOther && { statusNotesPush: null }) });
    store.update(meetingContents, meeting.$id, {
      noteLinks: externalContactId ? noteLinksOf(store, meeting, noteLinks) : [],
    });
  });
  setPersonsMet(store, meeting.$id);
  renameGuest(store, meeting, store.get(meetings, meeting.$id) ?? meeting);
  sendDueNotes(store, meeting.$id);
}

/** Open positions that the meeting's notes can be linked to as well: those of the system that holds its record. */
export function searchNoteLinks({ store, meeting, query }: MeetingContext) {
  const { teamId, externalContactId } = meeting;
  const found = searchTrackingRecords(store, teamId, {
    types: ['job'],
    hint: query.get('hint') ?? '',
    system: externalContactId ? systemIn(externalContactId) : undefined,
  });
  return found.slice(0, 10).map((record) => ({ value: toContact(record).id, displayValue: record.name }));
}
