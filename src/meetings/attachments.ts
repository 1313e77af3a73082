import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import { beginWorkHere } from '../core/ongoing-work.ts';
import { downloadBlob } from '../ui/downloads.ts';
import type { MeetingAttachment, MeetingIds } from './meeting.ts';
import { detailsKeys } from './meeting-details.ts';

const meetingPaths = endpoints.v1.teams.meetings;

/** Attaches a document, and tells whether the service can't read it. */
async function uploadContext({
  teamId,
  meetingId,
  file,
  fileName,
}: MeetingIds & { file: File; fileName?: string }): Promise<boolean> {
  const form = new FormData();
  form.append('file', file);
  if (fileName) form.append('filename', fileName);
  const path = meetingPaths.uploadContext(teamId, meetingId);
  // A large file takes a while, and would be lost with the window.
  const endWork = beginWorkHere();
  try {
    const answer = await instance.post(path, form);
    return answer.data?.data?.isUnreadable ?? false;
  } finally {
    endWork();
  }
}

interface AttachmentIds extends MeetingIds {
  attachmentId: string;
}

async function getAttachment({ teamId, meetingId, attachmentId }: AttachmentIds): Promise<ArrayBuffer> {
  const path = meetingPaths.getAttachment(teamId, meetingId, attachmentId);
  return (await instance.get(path, { responseType: 'arraybuffer' })).data;
}

async function deleteAttachment({ teamId, meetingId, attachmentId }: AttachmentIds): Promise<void> {
  await instance.delete(meetingPaths.deleteAttachment(teamId, meetingId, attachmentId));
}

export const useDeleteAttachment = () =>
  useChange(deleteAttachment, { success: 'Attachment deleted successfully', refresh: detailsKeys });

export const useUploadContext = () =>
  useChange(uploadContext, {
    success: (_, isUnreadable) =>
      isUnreadable
        ? "Attachment uploaded, but Noterra can't read its text."
        : 'Attachment uploaded successfully',
    severity: (isUnreadable) => (isUnreadable ? 'warning' : 'success'),
    failure: 'Error uploading attachment',
    refresh: detailsKeys,
  });

export const useOpenAttachment = (meeting: MeetingIds) =>
  useChange((attachment: MeetingAttachment) => openAttachment(meeting, attachment), {
    failure: 'Error fetching attachment',
  });

/** File types that a browser can show without running anything inside the file. */
const SHOWN_TYPES = ['application/pdf', 'text/plain', 'image/png', 'image/jpeg', 'image/gif', 'image/webp'];

function isUtf8(content: ArrayBuffer): boolean {
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(content);
    return true;
  } catch {
    return false;
  }
}

/**
 * Opens an attachment in a new window. Types that could do harm there are saved to disk instead, as are all
 * in the desktop application, which has only one window.
 */
async function openAttachment(
  { teamId, meetingId }: MeetingIds,
  { $id, filename, filetype }: MeetingAttachment,
): Promise<void> {
  const content = await getAttachment({ teamId, meetingId, attachmentId: $id });
  const isShown = SHOWN_TYPES.includes(filetype);
  // Without a stated encoding, browsers read a text file in an outdated one.
  const charset = filetype === 'text/plain' && isUtf8(content) ? ';charset=utf-8' : '';
  downloadBlob(
    new Blob([content], { type: isShown ? filetype + charset : undefined }),
    isShown && !isDesktopApp ? undefined : filename,
  );
}
