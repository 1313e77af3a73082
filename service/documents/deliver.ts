import { DOCUMENT_PUBLISH_KEYS } from '../../src/integrations/integration-catalog.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { requireTrackingRecord } from '../integrations/tracking-system.ts';
import { meetingContents } from '../meetings/meetings.ts';
import { wantsMail } from '../preferences/notifications.ts';
import { sendMail } from '../server/mail.ts';
import { accounts } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { kind, type Store } from '../server/store.ts';
import { plainText } from '../writing/html.ts';
import { findDocument, type Writing, writeDocuments } from './documents.ts';

/** Published documents: the latest form of each, as the applicant-tracking system got it. */
export const publishedDocuments = kind<{
  teamId: string;
  meetingId: string;
  contactId: string;
  name: string;
  text: string;
}>('published-documents');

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

export function mailDocument(store: Store, meeting: Meeting, name: string, to: string): void {
  const { text } = findDocument(store, meeting.$id, name);
  sendMail(store, { to, subject: `${name}: ${meeting.description}`, text: plainText(text) });
}

/** Writes the documents of an ended meeting, and sends them where their templates say. */
export async function writeFirstDocuments(service: Writing, meeting: Meeting): Promise<void> {
  const { store } = service;
  const before = store.get(meetingContents, meeting.$id)?.documents ?? [];
  for (const { name, upload, email } of await writeDocuments(service, meeting, { anew: false })) {
    const { text } = findDocument(store, meeting.$id, name);
    if (before.some((document) => document.name === name && document.text === text)) continue;
    const owner =
      wantsMail(store, meeting, 'MeetingFollowUpMaterial') && store.get(accounts, meeting.accountId);
    if (email && owner) mailDocument(store, meeting, name, owner.email);
    if (!upload || !meeting.externalContactId || meeting.private) continue;
    try {
      publishDocument(store, meeting, name);
    } catch {
      // The document stays, and its card offers to publish it again.
    }
  }
}
