import type { DocumentTemplate } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { meetingContents, nameOfMeeting } from '../meetings/meetings.ts';
import { isGuestKnown } from '../meetings/name-speakers.ts';
import { findDocument, publicationsOf, publishOrWait } from '../meetings/published-documents.ts';
import { type MailText, sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Store } from '../server/store.ts';
import { hasGaps } from '../texts/brackets.ts';
import { letterText } from '../texts/tasks.ts';
import { templatesOf, textWithoutTalk, type Writing, writeDocuments } from './documents.ts';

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

/**
 * Writes the documents of an ended meeting, or with `isOnlyNew` those that it lacks, and publishes them where their
 * templates say so, or where they were before. One with gaps waits for a member, and so does one that tells what somebody else
 * than the linked person may have said, unless a member has published it before.
 */
export async function writeFirstDocuments(
  service: Writing,
  meeting: Meeting,
  isOnlyNew = false,
): Promise<void> {
  const { store } = service;
  const { $id } = meeting;
  const before = new Map(store.get(meetingContents, $id)?.documents.map(({ name, text }) => [name, text]));
  const isKnown = isGuestKnown(store, meeting);
  const uploaded = isKnown ? [] : templatesOf(store, meeting).filter(({ upload }) => upload);
  const harmless = new Map(
    await Promise.all(
      uploaded.map(async ({ name, value }) => [name, await textWithoutTalk(store, meeting, value)] as const),
    ),
  );
  const publishIfWanted = ({ name, upload }: DocumentTemplate) => {
    const { text } = findDocument(store, $id, name);
    const published = publicationsOf(store, $id, name);
    const isWanted = upload || published.length > 0;
    const isLacking =
      (upload && text !== before.get(name)) || published.every(({ isTakenBack }) => isTakenBack);
    const mayGo = isKnown || harmless.get(name) === text || published.some(({ isByHand }) => isByHand);
    if (isWanted && isLacking && !hasGaps(text) && mayGo) publishOrWait(store, $id, name);
  };
  await writeDocuments(service, meeting, { isOnlyNew, follow: publishIfWanted });
}
