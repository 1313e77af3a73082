import { array, object, string } from 'yup';
import {
  requireTrackingRecord,
  searchTrackingRecords,
  storedContactId,
  toContact,
} from '../integrations/tracking-system.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetingContents, meetings } from './meetings.ts';
import { noteLinksOf } from './note-links.ts';
import { sendDueNotes } from './notes-push.ts';
import { setPersonsMet } from './persons-met.ts';

/** Links the meeting to a record of the tracking system, or to none, and what belongs to its notes there. */
export async function linkRecord({ store, meeting, body }: MeetingContext): Promise<void> {
  const { teamId } = meeting;
  const { contactId, noteLinks } = await body(
    object({
      contactId: string().nullable().defined(),
      noteLinks: array(object({ id: string().required(), value: string().nullable() })).default([]),
    }),
  );
  const externalContactId = contactId ? storedContactId(contactId) : null;
  if (externalContactId) requireTrackingRecord(store, teamId, externalContactId);
  store.transaction(() => {
    // How a push to another record ended says nothing of this one.
    const isOther = externalContactId !== meeting.externalContactId;
    store.update(meetings, meeting.$id, { externalContactId, ...(isOther && { statusNotesPush: null }) });
    store.update(meetingContents, meeting.$id, {
      noteLinks: externalContactId ? noteLinksOf(store, meeting, noteLinks) : [],
    });
  });
  setPersonsMet(store, meeting.$id);
  sendDueNotes(store, meeting.$id);
}

/** The open positions to which the meeting's notes can be linked as well. */
export function searchNoteLinks({ store, meeting, query }: MeetingContext) {
  const found = searchTrackingRecords(store, meeting.teamId, ['job'], query.get('hint') ?? '');
  return found.slice(0, 10).map((record) => ({ value: toContact(record).id, displayValue: record.name }));
}
