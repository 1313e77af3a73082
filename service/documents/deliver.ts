import type { DocumentTemplate } from '../../src/meeting-types/meeting-types.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { meetingContents, nameOfMeeting } from '../meetings/meetings.ts';
import { findDocument, publicationsOf, publishOrWait } from '../meetings/published-documents.ts';
import { notify } from '../preferences/notifications.ts';
import { type MailText, sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Store } from '../server/store.ts';
import { hasGaps } from '../texts/brackets.ts';
import { letterText } from '../texts/html.ts';
import { templatesOf, type Writing, writeDocuments } from './documents.ts';

function documentMail(store: Store, meeting: Meeting, name: string): MailText {
  const { text } = findDocument(store, meeting.$id, name);
  return mailTexts.document(name, nameOfMeeting(meeting), letterText(text));
}

export function mailDocument(store: Store, meeting: Meeting, name: string, to: string): void {
  sendMail(store, { to, ...documentMail(store, meeting, name) });
}

/** Mails the documents of an ended meeting to its owner, where their templates say so. */
export function mailFirstDocuments(store: Store, meeting: Meeting, link: string): void {
  const written = store.get(meetingContents, meeting.$id)?.documents ?? [];
  for (const { name, email } of templatesOf(store, meeting)) {
    const document = written.find((each) => each.name === name);
    if (!email || !document) continue;
    notify(store, meeting, 'MeetingFollowUpMaterial', { ...documentMail(store, meeting, name), link });
  }
}

/**
 * Writes the documents of an ended meeting, or with `isOnlyNew` those that it lacks, and publishes them where their
 * templates say so, or where they were before. One with gaps waits for a member.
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
    if (isWanted && isLacking && !hasGaps(text)) publishOrWait(store, $id, name);
  };
  await writeDocuments(service, meeting, { anew: false, isOnlyNew, follow: publishIfWanted });
}
