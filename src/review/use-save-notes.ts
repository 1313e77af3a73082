import { notifyManager, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { createNoteCategory } from '../capture/meeting-additions.ts';
import { updateMeetingNote } from '../capture/note-saving.ts';
import { type AlertSeverity, useAlertContext } from '../core/alerts.tsx';
import type { ApiResponse } from '../core/api/client.ts';
import { formatErrorMessage, ServiceError } from '../core/api/errors.ts';
import { type MeetingDetails, type MeetingNote, meetingDetailsQuery } from '../dashboard/meeting-details.ts';
import { Logger } from '../ui/logger.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { dropDraft, moveDraft, type NoteDrafts } from './note-drafts.ts';
import { type MeetingIds, pushDealNotes } from './notes.ts';

const statusOf = (error: unknown) => (error instanceof ServiceError ? error.status : undefined);

/** The details as the service has them once it has saved a note. */
function withSaved({ data }: ApiResponse<MeetingDetails>, saved: MeetingNote): ApiResponse<MeetingDetails> {
  const notes = data.meetingNotes ?? [];
  const isKnown = notes.some(({ $id }) => $id === saved.$id);
  const { combinedNote } = saved;
  return {
    data: {
      ...data,
      meetingNotes: isKnown
        ? notes.map((note) => (note.$id === saved.$id ? { ...note, combinedNote } : note))
        : [...notes, saved],
      isPushDue: Boolean(data.meeting.externalContactId) && !data.meeting.private,
    },
  };
}

interface Request {
  /** Also sends the saved notes to the linked record. */
  push: boolean;
  /** What is told at the end. */
  success: string;
  severity?: AlertSeverity;
}

/** Saves what was typed into a meeting's notes, and pushes them. One request at a time does its work. */
export function useSaveNotes(ids: MeetingIds, drafts: NoteDrafts) {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const { queryKey } = meetingDetailsQuery(ids.teamId, ids.meetingId);
  const [failedPush, setFailedPush] = useState<{ contactId?: string | null }>();

  const sendText = async (note: MeetingNote): Promise<MeetingNote> => {
    await updateMeetingNote({ ...ids, meetingNoteId: note.$id, combinedNote: note.combinedNote ?? '' });
    return note;
  };

  /** A colleague has deleted the category, but not the words that were typed here: they bring it back. */
  const bringBack = async ({ $id, manualNote, combinedNote, ...noteCategory }: MeetingNote) => {
    const { data: made }: ApiResponse<MeetingNote> = await createNoteCategory({ ...ids, noteCategory });
    moveDraft(drafts, $id, made.$id);
    return sendText({ ...made, combinedNote });
  };

  const saveNote = async (draft: MeetingNote): Promise<void> => {
    const note = await sendText(draft).catch((error) => {
      if (statusOf(error) === 404) return bringBack(draft);
      throw error;
    });
    // A read that began earlier would bring the old text back.
    await queryClient.cancelQueries({ queryKey });
    queryClient.setQueryData(queryKey, (before) => before && withSaved(before, note));
    // Without its draft the editor shows the stored text, so the page has to hear of the new one first.
    await new Promise<void>((resolve) => notifyManager.schedule(resolve));
    dropDraft(drafts, note.$id, note.combinedNote);
  };

  /** Sends the texts as they stand now. False when one could not be saved, which is then told. */
  const saveDrafts = async (failureText = 'Error saving notes'): Promise<boolean> => {
    const saved = await Promise.allSettled(Object.values(drafts.getState().notes).map(saveNote));
    const failure = saved.find((result) => result.status === 'rejected');
    if (!failure) return true;
    Logger.error(failure.reason);
    showAlert(failureText, 'error');
    return false;
  };

  const push = async () => {
    const failure = await pushDealNotes(ids).then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    await queryClient.invalidateQueries({ queryKey });
    const details = queryClient.getQueryState(queryKey);
    // The answer alone may have been lost, and the record have the notes.
    const hasArrived = details?.status === 'success' && !details.data?.data.isPushDue;
    if (!failure || (statusOf(failure.error) === undefined && hasArrived)) return setFailedPush(undefined);
    setFailedPush({ contactId: details?.data?.data.meeting.externalContactId });
    throw failure.error;
  };

  const request = useMutation({
    mutationFn: async ({ push: isPushed, success, severity = 'info' }: Request) => {
      if (!(await saveDrafts(isPushed ? 'Error updating notes' : undefined))) return;
      if (isPushed) await push();
      showAlert(success, severity);
    },
    onError: (error) => {
      Logger.error(error);
      showAlert(formatErrorMessage(error), 'error');
    },
  });

  const handleUpdateMeetingNotes = useOneAtATime((wish: Request) =>
    request.mutateAsync(wish).catch(() => {}),
  );

  return {
    saveDrafts,
    handleUpdateMeetingNotes,
    isSaving: request.isPending,
    /** Another object for each push from this page that failed, until one succeeds. */
    failedPush,
  };
}
