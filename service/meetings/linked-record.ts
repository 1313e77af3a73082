import { array, object, string } from 'yup';
import { isLive } from '../../src/meetings/meeting-states.ts';
import {
  requireTrackingRecord,
  searchTrackingRecords,
  storedContactId,
  systemIn,
  toContact,
} from '../integrations/tracking-system.ts';
import type { Asks, Sends } from '../server/routing.ts';
import { writeLater } from './due-texts.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetingContents, meetings } from './meetings.ts';
import { nameAgain, nameLater } from './name-speakers.ts';
import { noteLinksOf } from './note-links.ts';
import { hasOwnTexts } from './own-texts.ts';
import { setPersonsMet } from './persons-met.ts';
import { settleRecords } from './settle-records.ts';

const aLink = object({
  contactId: string().nullable().defined(),
  noteLinks: array(object({ id: string().required(), value: string().nullable() })).default([]),
});

/**
 * Links the meeting to a record of the tracking system, or to none, together with its notes' further links.
 */
export async function linkRecord({
  store,
  meeting,
  body,
}: MeetingContext & Sends<typeof aLink>): Promise<void> {
  const { teamId } = meeting;
  const { contactId, noteLinks } = await body(aLink);
  const externalContactId = contactId ? storedContactId(store, teamId, contactId) : null;
  if (externalContactId) requireTrackingRecord(store, teamId, externalContactId);
  const isOther = externalContactId !== meeting.externalContactId;
  store.transaction(() => {
    // The outcome of a push belongs to the earlier record.
    store.update(meetings, meeting.$id, { externalContactId, ...(isOther && { statusNotesPush: null }) });
    store.update(meetingContents, meeting.$id, {
      noteLinks: externalContactId ? noteLinksOf(store, meeting, noteLinks) : [],
    });
    setPersonsMet(store, meeting.$id);
    // Letters name the linked person, of whom the talk may tell values, too.
    if (isOther && !isLive(meeting) && hasOwnTexts(store, meeting.$id))
      writeLater(store, meeting.$id, 'doc-gen');
    nameLater(store, meeting.$id);
    settleRecords(store, meeting.$id);
  });
  await nameAgain(store, meeting.$id);
}

/** Open positions that the meeting's notes can be linked to as well: those of the system that holds its record. */
export function searchNoteLinks({ store, meeting, query }: MeetingContext & Asks<'hint'>) {
  const { teamId, externalContactId } = meeting;
  const found = searchTrackingRecords(store, teamId, {
    types: ['job'],
    hint: query.get('hint') ?? '',
    system: externalContactId ? systemIn(externalContactId) : undefined,
  });
  return found.slice(0, 10).map((record) => ({ value: toContact(record).id, displayValue: record.name }));
}
