import { savedAs } from '../server/files.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { readUpload } from '../server/uploads.ts';
import type { MeetingCall } from './meeting-access.ts';
import { meetings } from './meetings.ts';

const MOST_ATTACHMENTS = 5;

/** Where an attachment's content is kept. */
export const attachmentFile = (meetingId: string, attachmentId: string) =>
  `attachments/${meetingId}/${attachmentId}`;

export async function addAttachment(call: MeetingCall): Promise<void> {
  const { $id } = call.meeting;
  const { form, file } = await readUpload(call);
  const attachment = {
    $id: newId(),
    filename: String(form.get('filename') ?? file.name),
    filetype: file.type || 'application/octet-stream',
    uploadedBy: call.caller.account.$id,
    $createdAt: new Date().toISOString(),
  };
  const name = attachmentFile($id, attachment.$id);
  await call.files.write(name, new Uint8Array(await file.arrayBuffer()), attachment.filetype);
  try {
    call.store.update(meetings, $id, ({ documents }) => {
      if (documents.length >= MOST_ATTACHMENTS) throw new Refusal(409, 'too_many_attachments');
      return { documents: [...documents, attachment] };
    });
  } catch (error) {
    await call.files.remove(name);
    throw error;
  }
}

type AttachmentCall = MeetingCall<'{attachmentId}'>;

function attachmentOf({ meeting, params }: AttachmentCall) {
  const attachment = meeting.documents.find(({ $id }) => $id === params.attachmentId);
  if (!attachment) throw new Refusal(404, 'attachment_not_found');
  return { ...attachment, file: attachmentFile(meeting.$id, attachment.$id) };
}

export async function readAttachment(call: AttachmentCall): Promise<Response> {
  const { file, filename } = attachmentOf(call);
  return new Response(new Uint8Array(await call.files.read(file)), {
    headers: {
      'Content-Type': 'application/octet-stream',
      'Content-Disposition': savedAs(filename),
    },
  });
}

export async function deleteAttachment(call: AttachmentCall): Promise<void> {
  const { $id, file } = attachmentOf(call);
  call.store.update(meetings, call.meeting.$id, ({ documents }) => ({
    documents: documents.filter((attachment) => attachment.$id !== $id),
  }));
  await call.files.remove(file);
}
