import { EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import type { Meeting, MeetingAttachment } from '../../src/meetings/meeting.ts';
import { hasText } from '../../src/ui/text.ts';
import type { Models } from '../models/model-server.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { readDocument } from '../texts/look-at-document.ts';
import type { Line } from '../texts/read-document.ts';
import type { AttachedDocument } from '../writing/reading/passages.ts';
import { tellDocument } from '../writing/tasks.ts';
import { meetingContents, meetings } from './meetings.ts';

/** Name of the file with an attachment's content. */
export const attachmentFile = (meetingId: string, attachmentId: string) =>
  `attachments/${meetingId}/${attachmentId}`;

/** Texts of the attachments, by their ids. */
const attachmentTexts = kind<{
  /** Empty for a file that holds no text or can't be read. */
  lines: Line[];
  /** Passage about it in the meeting's notes, and whether a model wrote that. */
  passage?: string;
  isByModel?: boolean;
}>('read-attachments');

type Reading = Pick<Service, 'store' | 'files'>;

async function readLines({ files }: Reading, name: string): Promise<Line[]> {
  // Somebody may have removed it from the disk.
  if (!(await files.exists(name))) return [];
  const content = await files.read(name);
  const found = await readDocument(content).catch(() => undefined);
  return found && 'lines' in found ? found.lines : [];
}

const attachmentsOf = (store: Store, meetingId: string): MeetingAttachment[] =>
  store.get(meetings, meetingId)?.documents ?? [];

/** Reads the attachments of a meeting that weren't read so far. Further recordings are among them, and are left out. */
export async function readNewAttachments(service: Reading, meetingId: string): Promise<void> {
  const { store } = service;
  for (const { $id, filetype } of attachmentsOf(store, meetingId)) {
    if (/^(?:audio|video)\//.test(filetype) || store.get(attachmentTexts, $id)) continue;
    const lines = await readLines(service, attachmentFile(meetingId, $id));
    store.transaction(() => {
      // Somebody may have removed it meanwhile, or another request have read it.
      const isThere = attachmentsOf(store, meetingId).some((attachment) => attachment.$id === $id);
      if (isThere && !store.get(attachmentTexts, $id)) store.save(attachmentTexts, $id, { lines });
    });
  }
}

/** Attached documents that could be read. */
export const attachedDocuments = (
  store: Store,
  { documents }: Pick<Meeting, 'documents'>,
): (AttachedDocument & { $id: string })[] =>
  documents.flatMap(({ $id, filename: name }) => {
    const lines = store.get(attachmentTexts, $id)?.lines ?? [];
    return lines.length > 0 ? [{ $id, name, lines }] : [];
  });

/** Whether an attachment was read and gave no text, as scans, locked and broken files do. */
export const isUnreadable = (store: Store, attachmentId: string): boolean =>
  store.get(attachmentTexts, attachmentId)?.lines.length === 0;

/** Attachments with a mark on those that can't be read. */
export const markUnreadable = (store: Store, documents: MeetingAttachment[]): MeetingAttachment[] =>
  documents.map((one) => (isUnreadable(store, one.$id) ? { ...one, isUnreadable: true } : one));

const noteIdOf = (meetingId: string) => `documents-${meetingId}`;

/** Place for members' own words after what the service has written. */
const FREE_LINE = '<p></p>';

/** Adds a passage to the note about the attachments, which is made with the first one. */
function addPassage(store: Store, meetingId: string, passage: string): void {
  store.update(meetingContents, meetingId, ({ meetingNotes }) => {
    const $id = noteIdOf(meetingId);
    const notes = meetingNotes ?? [];
    const known = notes.find((note) => note.$id === $id);
    const written = (known?.combinedNote ?? '').replace(/<p><\/p>$/, '');
    // Prompts and styles are for notes on what was said.
    const category = { ...EMPTY_CATEGORY, name: 'Attached Documents', manualOnly: true, manualNote: null };
    const note = { $id, ...category, ...known, combinedNote: written + passage + FREE_LINE };
    return { meetingNotes: known ? notes.map((each) => (each === known ? note : each)) : [...notes, note] };
  });
}

/** Replaces or removes a passage that the service wrote. Returns false for one that people have changed, which stays. */
function replacePassage(store: Store, meetingId: string, passage: string, by = ''): boolean {
  const notes = store.get(meetingContents, meetingId)?.meetingNotes ?? [];
  const note = notes.find(({ $id }) => $id === noteIdOf(meetingId));
  if (!note?.combinedNote?.includes(passage)) return false;
  const combinedNote = note.combinedNote.replace(passage, () => by);
  const isEmpty = !hasText(combinedNote) && !note.manualNote;
  const after = isEmpty ? [] : [{ ...note, combinedNote }];
  store.update(meetingContents, meetingId, {
    meetingNotes: notes.flatMap((each) => (each === note ? after : [each])),
  });
  return true;
}

/** Writes what an ended meeting's attachments say into its notes, once for each. A model replaces what plain rules wrote. */
export async function writeAttachmentsNote(service: Reading & Models, meetingId: string): Promise<void> {
  const { store } = service;
  await readNewAttachments(service, meetingId);
  const isByModel = service.settings.languageModel !== undefined;
  const documents = attachedDocuments(store, { documents: attachmentsOf(store, meetingId) });
  for (const { $id, ...document } of documents) {
    const before = store.get(attachmentTexts, $id);
    if (!before || (before.passage && (before.isByModel || !isByModel))) continue;
    const passage = await tellDocument(service, document);
    if (!passage) continue;
    store.transaction(() => {
      // It may have been removed or written about meanwhile.
      const now = store.get(attachmentTexts, $id);
      if (!now || now.passage !== before.passage) return;
      if (!before.passage) addPassage(store, meetingId, passage);
      const isThere = !before.passage || replacePassage(store, meetingId, before.passage, passage);
      store.update(attachmentTexts, $id, { isByModel, ...(isThere && { passage }) });
    });
  }
}

/** Forgets what a removed attachment says, also in the notes where nobody has changed that. */
export function forgetAttachment(store: Store, meetingId: string, attachmentId: string): void {
  const passage = store.get(attachmentTexts, attachmentId)?.passage;
  if (passage) replacePassage(store, meetingId, passage);
  store.remove(attachmentTexts, attachmentId);
}

/** Forgets what all attachments of an erased meeting say. */
export function forgetAttachments(store: Store, { documents }: Pick<Meeting, 'documents'>): void {
  for (const { $id } of documents) store.remove(attachmentTexts, $id);
}
