import { MOST_ATTACHMENTS } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { aLine } from '../server/a-line.ts';
import { savedAs } from '../server/files.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { check, type SendsForm } from '../server/routing.ts';
import { readUpload } from '../server/uploads.ts';
import {
  attachmentFile,
  forgetAttachment,
  isUnreadable,
  readNewAttachments,
  writeAttachmentsNote,
} from './attached-documents.ts';
import { writeNewNotes } from './due-texts.ts';
import type { MeetingContext } from './meeting-access.ts';
import { meetings } from './meetings.ts';

/** Finds an attachment of this name and content: only the answer to its upload may have been lost. */
async function findAttached(context: MeetingContext, filename: string, content: Uint8Array) {
  const { store, files, meeting } = context;
  for (const attachment of store.get(meetings, meeting.$id)?.documents ?? []) {
    if (attachment.filename !== filename) continue;
    const present = await files.read(attachmentFile(meeting.$id, attachment.$id)).catch(() => undefined);
    if (present?.equals(content)) return attachment;
  }
  return undefined;
}

async function attach(context: MeetingContext, filename: string, filetype: string, content: Uint8Array) {
  const { $id } = context.meeting;
  const uploadedBy = context.caller.account.$id;
  const attachment = { $id: newId(), filename, filetype, uploadedBy, $createdAt: new Date().toISOString() };
  const name = attachmentFile($id, attachment.$id);
  await context.files.write(name, content);
  try {
    context.store.update(meetings, $id, ({ documents }) => {
      if (documents.length >= MOST_ATTACHMENTS) throw new Refusal(409, 'too_many_attachments');
      return { documents: [...documents, attachment] };
    });
  } catch (error) {
    await context.files.remove(name);
    throw error;
  }
  return attachment;
}

/** Attaches a document once. Tells when it holds no text that can be read, since no note will come of it then. */
export async function addAttachment(
  context: MeetingContext & SendsForm,
): Promise<{ isUnreadable: true } | undefined> {
  const { form, file } = await readUpload(context);
  const filename = await check(form.get('filename') ?? file.name, aLine().required());
  const content = new Uint8Array(await file.arrayBuffer());
  const attachment =
    (await findAttached(context, filename, content)) ??
    (await attach(context, filename, file.type || 'application/octet-stream', content));
  // The document is attached, whatever comes of reading it.
  await tellOfAttachments(context).catch(console.error);
  return isUnreadable(context.store, attachment.$id) ? { isUnreadable: true } : undefined;
}

/** Reads a new attachment at once, so that nothing waits for it later. After the meeting, the notes tell of it too. */
async function tellOfAttachments(context: MeetingContext): Promise<void> {
  const { store, settings } = context;
  const { $id } = context.meeting;
  await readNewAttachments(context, $id);
  // The meeting may have ended since the upload began.
  if (isLive(store.get(meetings, $id)!)) return;
  await writeAttachmentsNote({ store, files: context.files, settings: {} }, $id);
  if (settings.languageModel) writeNewNotes(store, $id);
}

type AttachmentContext = MeetingContext<'{attachmentId}'>;

function attachmentOf({ meeting, params }: AttachmentContext) {
  const attachment = meeting.documents.find(({ $id }) => $id === params.attachmentId);
  if (!attachment) throw new Refusal(404, 'attachment_not_found');
  return { ...attachment, file: attachmentFile(meeting.$id, attachment.$id) };
}

export async function readAttachment(context: AttachmentContext): Promise<Response> {
  const { file, filename } = attachmentOf(context);
  // Somebody may have removed it from the disk.
  if (!(await context.files.exists(file))) throw new Refusal(404, 'attachment_not_found');
  return context.files.answer(file, {
    'Content-Type': 'application/octet-stream',
    'Content-Disposition': savedAs(filename),
  });
}

export async function deleteAttachment(context: AttachmentContext): Promise<void> {
  const { $id, file } = attachmentOf(context);
  const { store, meeting } = context;
  store.transaction(() => {
    store.update(meetings, meeting.$id, ({ documents }) => ({
      documents: documents.filter((attachment) => attachment.$id !== $id),
    }));
    forgetAttachment(store, meeting.$id, $id);
  });
  await context.files.remove(file);
}
