import type { DocumentTemplate } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { guestOf } from '../meetings/meeting-people.ts';
import { meetingContents, nameOfMeeting } from '../meetings/meetings.ts';
import { isGuestAbsent } from '../meetings/name-speakers.ts';
import { findDocument, publicationsOf, publishOrWait } from '../meetings/published-documents.ts';
import { type MailText, sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Store } from '../server/store.ts';
import { hasGaps } from '../texts/brackets.ts';
import { letterText } from '../texts/tasks.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { templatesOf, type Writing, writeDocuments } from './documents.ts';

async function documentMail(store: Store, meeting: Meeting, name: string): Promise<MailText> {
  const { text } = findDocument(store, meeting.$id, name);
  return mailTexts.document(name, nameOfMeeting(meeting), await letterText(text));
}

export async function mailDocument(store: Store, meeting: Meeting, name: string, to: string): Promise<void> {
  sendMail(store, { to, ...(await documentMail(store, meeting, name)) });
}

/** Mails with the documents of an ended meeting for its owner, where their templates say so. */
export function firstDocumentMails(store: Store, meeting: Meeting): Promise<MailText[]> {
  const written = store.get(meetingContents, meeting.$id)?.documents ?? [];
  const mailed = templatesOf(store, meeting).filter(
    ({ name, email }) => email && written.some((document) => document.name === name),
  );
  return Promise.all(mailed.map(({ name }) => documentMail(store, meeting, name)));
}

/** Whether the linked person is known to speak. Somebody else may have taken the call, and told of their own pay. */
function isGuestKnown(store: Store, meeting: Meeting): boolean {
  const guest = guestOf(store, meeting);
  const said = store.get(meetingContents, meeting.$id)?.speechData?.filter(wasSaid) ?? [];
  const isHeard = said.length === 0 || said.some(({ speaker }) => speaker === guest?.name);
  return !guest || isHeard || isGuestAbsent(store, meeting);
}

/**
 * Writes the documents of an ended meeting, or with `isOnlyNew` those that it lacks, and publishes them where their
 * templates say so, or where they were before. One with gaps waits for a member, and so do all where nobody knows whose words
 * they hold.
 */
export async function writeFirstDocuments(
  service: Writing,
  meeting: Meeting,
  isOnlyNew = false,
): Promise<void> {
  const { store } = service;
  const { $id } = meeting;
  const before = new Map(store.get(meetingContents, $id)?.documents.map(({ name, text }) => [name, text]));
  const publishIfWanted = ({ name, upload }: DocumentTemplate) => {
    const { text } = findDocument(store, $id, name);
    const published = publicationsOf(store, $id, name);
    const isWanted = upload || published.length > 0;
    const isLacking =
      (upload && text !== before.get(name)) || published.every(({ isTakenBack }) => isTakenBack);
    if (isWanted && isLacking && !hasGaps(text) && isGuestKnown(store, meeting))
      publishOrWait(store, $id, name);
  };
  await writeDocuments(service, meeting, { isOnlyNew, follow: publishIfWanted });
}
