import type { Meeting } from '../../src/meetings/meeting.ts';
import type { Store } from '../server/store.ts';
import { isTextAwaited, unnamedMeetings } from './due-texts.ts';
import { meetings } from './meetings.ts';
import { sendDueNotes, takeBackNotes } from './notes-push.ts';
import { takeReachable } from './out-of-reach.ts';
import { returnDocuments, takeBackDocuments } from './published-documents.ts';
import { settleFields } from './written-fields.ts';

/** Whether documents are still going to be written, which publishes them. */
const areDocumentsDue = (store: Store, { $id }: Meeting) =>
  isTextAwaited(store, $id) || store.get(unnamedMeetings, $id) !== undefined;

/**
 * Brings the records of tracking systems in line with a meeting. Whatever changes its link, privacy, type or texts calls this, and
 * whatever deletes or restores it: records that may have nothing of it lose whatever they have received, and the linked one gets
 * what it lacks. With `isWrong`, that one loses the notes and documents too, until they are written anew. Done again, it changes
 * nothing.
 */
export function settleRecords(store: Store, meetingId: string, { isWrong = false } = {}): void {
  const meeting = store.get(meetings, meetingId);
  if (!meeting) return;
  const isHidden = meeting.private || Boolean(meeting.deletionId);
  const isWrongIn = (contactId: string) => isWrong || isHidden || contactId !== meeting.externalContactId;
  store.transaction(() => {
    takeBackNotes(store, meeting, isWrongIn);
    takeBackDocuments(store, meeting, isWrongIn);
    settleFields(store, meeting);
  });
  if (isHidden) return;
  sendDueNotes(store, meeting);
  if (!areDocumentsDue(store, meeting)) returnDocuments(store, meeting);
}

/** Settles the records of a tracking system that is connected again. */
export function settleWaitingRecords(store: Store): void {
  for (const meetingId of takeReachable(store)) settleRecords(store, meetingId);
}
