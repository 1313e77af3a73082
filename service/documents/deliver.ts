import { DOCUMENT_PUBLISH_KEYS } from '../../src/integrations/integration-catalog.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { findSendable, isCutOff, requireTrackingRecord, systemIn } from '../integrations/tracking-system.ts';
import { meetingContents, meetings, nameOfMeeting } from '../meetings/meetings.ts';
import { notify } from '../preferences/notifications.ts';
import { type MailText, sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { Refusal } from '../server/refusal.ts';
import { type Condition, kind, type Store } from '../server/store.ts';
import { hasGaps } from '../writing/brackets.ts';
import { plainText } from '../writing/html.ts';
import { findDocument, templatesOf, type Writing, writeDocuments } from './documents.ts';

/** Published documents: the latest form of each, as the applicant-tracking system got it. */
export const publishedDocuments = kind<{
  teamId: string;
  meetingId: string;
  contactId: string;
  name: string;
  text: string;
}>('published-documents');

/** Documents that can't be published by themselves yet. */
const waitingDocuments = kind<{ teamId: string; system: string; meetingId: string; name: string }>(
  'waiting-documents',
  { isOfMeeting: true },
);

/** Sends a document to the meeting's linked record. */
export function publishDocument(store: Store, meeting: Meeting, name: string): void {
  const { text } = findDocument(store, meeting.$id, name);
  const { teamId, private: isPrivate, externalContactId: contactId } = meeting;
  if (isPrivate) throw new Refusal(409, 'meeting_private');
  if (!contactId) throw new Refusal(404, 'contact_not_found');
  requireTrackingRecord(store, teamId, contactId);
  if (!DOCUMENT_PUBLISH_KEYS.some((key) => contactId.startsWith(key)))
    throw new Refusal(409, 'documents_not_accepted');
  store.transaction(() => {
    const place = { teamId, meetingId: meeting.$id, contactId, name };
    const before = store.first(publishedDocuments, place);
    if (before) store.update(publishedDocuments, before.$id, { text });
    else store.insert(publishedDocuments, { ...place, text });
  });
}

function documentMail(store: Store, meeting: Meeting, name: string): MailText {
  const { text } = findDocument(store, meeting.$id, name);
  return mailTexts.document(name, nameOfMeeting(meeting), plainText(text));
}

export function mailDocument(store: Store, meeting: Meeting, name: string, to: string): void {
  sendMail(store, { to, ...documentMail(store, meeting, name) });
}

/** Mails the documents of an ended meeting to its owner, where their templates say so. One with gaps waits for a member. */
export function mailFirstDocuments(store: Store, meeting: Meeting, link: string): void {
  const written = store.get(meetingContents, meeting.$id)?.documents ?? [];
  for (const { name, email } of templatesOf(store, meeting)) {
    const document = written.find((each) => each.name === name);
    if (!email || !document || hasGaps(document.text)) continue;
    notify(store, meeting, 'MeetingFollowUpMaterial', { ...documentMail(store, meeting, name), link });
  }
}

/**
 * Writes the documents of an ended meeting, or with `isOnlyNew` those that it lacks, and publishes them where their
 * templates say so. One with gaps waits for a member.
 */
export async function writeFirstDocuments(
  service: Writing,
  meeting: Meeting,
  isOnlyNew = false,
): Promise<void> {
  const { store } = service;
  const readTexts = () =>
    new Map(store.get(meetingContents, meeting.$id)?.documents.map(({ name, text }) => [name, text]));
  const before = readTexts();
  const written = await writeDocuments(service, meeting, { anew: false, isOnlyNew });
  const after = readTexts();
  for (const { name, upload } of written) {
    const text = after.get(name);
    if (upload && text !== before.get(name) && !hasGaps(text ?? '')) publishOrWait(store, meeting.$id, name);
  }
}

/**
 * Publishes a document that its template sends by itself. It waits while its meeting is deleted or the tracking system
 * disconnected. If it fails otherwise, its card still offers it.
 */
function publishOrWait(store: Store, meetingId: string, name: string): void {
  // The meeting may have changed while the document was written.
  const meeting = store.get(meetings, meetingId);
  if (!meeting?.externalContactId || meeting.private) return;
  const { teamId } = meeting;
  const system = systemIn(meeting.externalContactId);
  if (meeting.deletionId || isCutOff(store, teamId, system)) {
    store.save(waitingDocuments, `${meetingId} ${name}`, { teamId, system, meetingId, name });
    return;
  }
  try {
    publishDocument(store, meeting, name);
  } catch {
    // The meeting is not affected.
  }
}

/** Condition that a waiting document's meeting is neither deleted nor private, which can both be undone. */
const IS_SHOWN: Condition = [
  `EXISTS (SELECT 1 FROM records AS meeting WHERE meeting.kind = ? AND meeting.id = json_extract(records.data, '$.meetingId')
     AND json_extract(meeting.data, '$.deletionId') IS NULL AND json_extract(meeting.data, '$.private') IS NOT TRUE)`,
  meetings.name,
];

/** Publishes documents that have waited and can be sent now. */
export function publishWaitingDocuments(store: Store): void {
  for (const { $id, meetingId, name } of findSendable(store, waitingDocuments, IS_SHOWN)) {
    store.remove(waitingDocuments, $id);
    publishOrWait(store, meetingId, name);
  }
}
