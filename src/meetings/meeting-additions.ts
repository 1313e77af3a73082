import { useQueryClient } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import type { NoteCategoryTemplate } from '../meeting-types/note-category.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { downloadBlob } from '../ui/downloads.ts';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { Logger } from '../ui/logger.ts';
import { detailsKeys, type MeetingNote, meetingDetailsQuery } from './meeting-details.ts';
import { type MeetingAttachment, refreshMeetingLists, updateMeetingName } from './meetings.ts';

/** What members write and add to a single meeting: notes, note categories and attachments. */

const meetingPaths = endpoints.v1.teams.meetings;

interface MeetingIds {
  teamId: string;
  meetingId: string;
}

interface NoteTexts {
  /** The note's id. */
  meetingNoteId: string;
  /** HTML; a text that is left out stays as it is. */
  manualNote?: string;
  combinedNote?: string;
  /**
   * The earlier texts that the member edited. If the stored text is another by now, the service merges it
   * with the new one; without a basis it overwrites.
   */
  basis?: string[];
}

/** Stores a note's texts. Returns the note as it is stored afterwards, if the service tells it. */
export async function updateMeetingNote({
  teamId,
  meetingId,
  meetingNoteId,
  ...texts
}: MeetingIds & NoteTexts): Promise<MeetingNote | undefined> {
  const path = meetingPaths.notes.updateNote(teamId, meetingId, meetingNoteId);
  return (await instance.post<ApiResponse<MeetingNote> | undefined>(path, texts)).data?.data;
}

export async function createNoteCategory({
  teamId,
  meetingId,
  noteCategory,
}: MeetingIds & { noteCategory: NoteCategoryTemplate }) {
  const path = meetingPaths.noteCategories.createNoteCategory(teamId, meetingId);
  return (await instance.post<ApiResponse<MeetingNote>>(path, { noteCategory })).data;
}

export async function uploadContext({
  teamId,
  meetingId,
  file,
  fileName,
}: MeetingIds & { file: File; fileName?: string }): Promise<void> {
  const form = new FormData();
  form.append('file', file);
  if (fileName) form.append('filename', fileName);
  await instance.post(meetingPaths.uploadContext(teamId, meetingId), form);
}

interface AttachmentIds extends MeetingIds {
  attachmentId: string;
}

export async function getAttachment({
  teamId,
  meetingId,
  attachmentId,
}: AttachmentIds): Promise<ArrayBuffer> {
  const path = meetingPaths.getAttachment(teamId, meetingId, attachmentId);
  return (await instance.get<ArrayBuffer>(path, { responseType: 'arraybuffer' })).data;
}

export async function deleteAttachment({ teamId, meetingId, attachmentId }: AttachmentIds): Promise<void> {
  await instance.delete(meetingPaths.deleteAttachment(teamId, meetingId, attachmentId));
}

export const useDeleteAttachment = () =>
  useChange(deleteAttachment, { success: 'Attachment deleted successfully', refresh: detailsKeys });

export const useUploadContext = () =>
  useChange(uploadContext, {
    success: 'Attachment uploaded successfully',
    failure: 'Error uploading attachment',
    refresh: detailsKeys,
  });

export const useOpenAttachment = (meeting: MeetingIds) =>
  useChange((attachment: MeetingAttachment) => openAttachment(meeting, attachment), {
    failure: 'Error fetching attachment',
  });

/** Renames a meeting and shows the outcome. Rejects when the name wasn't saved. */
export function useUpdateMeetingName({ teamId, meetingId }: MeetingIds) {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  return async (name: string) => {
    try {
      await updateMeetingName({ teamId, meetingId, name });
    } catch (error) {
      Logger.error(error);
      showAlert(formatErrorMessage(error as Error), 'error');
      throw error;
    }
    refreshMeetingLists(queryClient, teamId);
    await queryClient.invalidateQueries({ queryKey: meetingDetailsQuery(teamId, meetingId).queryKey });
    showAlert('Meeting name has been updated successfully', 'success');
  };
}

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
