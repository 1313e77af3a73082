import { useQueryClient } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import type { NoteCategoryTemplate } from '../meeting-types/meeting-types.ts';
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
   * The texts in whose place the new one was written. Where another one stands by now, the service joins both;
   * without this, it overwrites.
   */
  basis?: string[];
}

/** Gives the note as the service has it then, where it tells. */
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

/** Gives a meeting another name and tells what came of it. Fails when it did not work. */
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

/** What a browser shows without running anything that the file brings along. */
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
 * Opens an attachment in a new window, or saves it to disk when it is of a kind that could do harm there, or when the
 * desktop application, which has one window, opens it.
 */
async function openAttachment(
  { teamId, meetingId }: MeetingIds,
  { $id, filename, filetype }: MeetingAttachment,
): Promise<void> {
  const content = await getAttachment({ teamId, meetingId, attachmentId: $id });
  const isShown = SHOWN_TYPES.includes(filetype);
  // Unless it is told, a browser takes a text for one in an old encoding.
  const charset = filetype === 'text/plain' && isUtf8(content) ? ';charset=utf-8' : '';
  downloadBlob(
    new Blob([content], { type: isShown ? filetype + charset : undefined }),
    isShown && !isDesktopApp ? undefined : filename,
  );
}
