/*
 * Stores the sample files for a meeting, lists them as its documents and then has the attachments
 * note written. The content is written under a fresh id before the meeting lists that id.
 */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { newId } from '../server/ids.ts';
import type { Service } from '../server/routing.ts';
import type { Member } from '../teams/make-team.ts';
import { attachmentFile, writeAttachmentsNote } from './attached-documents.ts';
import { meetings } from './meetings.ts';

const FOLDER = path.join(import.meta.dirname, 'sample-attachments');

const ATTACHMENTS = [
  { filename: 'Daniel Brooks - Resume.pdf', file: 'resume.pdf', filetype: 'application/pdf' },
  { filename: 'Lead Data Engineer.txt', file: 'lead-data-engineer.txt', filetype: 'text/plain' },
];

/** Attaches a candidate's resume and a job description to a meeting. */
export async function attachSampleDocuments(
  { store, files }: Pick<Service, 'store' | 'files'>,
  { accountId }: Member,
  meetingId: string,
): Promise<void> {
  const documents = [];
  // `file` is the name on disk and stays out of the stored entry.
  for (const { file, ...attachment } of ATTACHMENTS) {
    const $id = newId();
    const content = readFileSync(path.join(FOLDER, file));
    await files.write(attachmentFile(meetingId, $id), content);
    documents.push({ ...attachment, $id, uploadedBy: accountId, $createdAt: new Date().toISOString() });
  }
  // The list holds these files alone; it isn't merged with documents the meeting may already have.
  // writeAttachmentsNote gets just the meeting's id, so this has to be stored first.
  store.update(meetings, meetingId, { documents });
  await writeAttachmentsNote({ store, files, settings: {} }, meetingId);
}
