import { notifyManager, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { updateMeetingNote } from '../capture/note-saving.ts';
import { type AlertSeverity, useAlertContext } from '../core/alerts.tsx';
import type { ApiResponse } from '../core/api/client.ts';
import { formatErrorMessage } from '../core/api/errors.ts';
import { type MeetingDetails, type MeetingNote, meetingDetailsQuery } from '../dashboard/meeting-details.ts';
import { Logger } from '../ui/logger.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { markPushed, markSaved, type NoteDrafts } from './note-drafts.ts';
import { type MeetingIds, pushDealNotes } from './notes.ts';

function withNote({ data }: ApiResponse<MeetingDetails>, changed: MeetingNote): ApiResponse<MeetingDetails> {
  const meetingNotes = data.meetingNotes?.map((note) => (note.$id === changed.$id ? changed : note)) ?? null;
  return { data: { ...data, meetingNotes } };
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
  const [pushFailed, setPushFailed] = useState(false);

  const saveNote = async (note: MeetingNote, combinedNote: string) => {
    await updateMeetingNote({ ...ids, meetingNoteId: note.$id, combinedNote });
    // A read that began earlier would bring the old text back.
    await queryClient.cancelQueries({ queryKey });
    queryClient.setQueryData(queryKey, (before) => before && withNote(before, { ...note, combinedNote }));
    // Without its draft the editor shows the stored text, so the page has to hear of the new one first.
    await new Promise<void>((resolve) => notifyManager.schedule(resolve));
    markSaved(drafts, note.$id, combinedNote);
  };

  /** Sends the texts as they stand now. False when one could not be saved, which is then told. */
  const saveDrafts = async (failureText = 'Error saving notes'): Promise<boolean> => {
    const notes = queryClient.getQueryData(queryKey)?.data.meetingNotes ?? [];
    const { texts } = drafts.getState();
    const saved = await Promise.allSettled(
      notes.flatMap((note) => {
        const text = texts[note.$id];
        return text === undefined ? [] : [saveNote(note, text)];
      }),
    );
    const failure = saved.find((result) => result.status === 'rejected');
    if (!failure) return true;
    Logger.error(failure.reason);
    showAlert(failureText, 'error');
    return false;
  };

  const push = async () => {
    try {
      await pushDealNotes(ids);
      setPushFailed(false);
    } catch (error) {
      setPushFailed(true);
      throw error;
    } finally {
      await queryClient.invalidateQueries({ queryKey });
    }
  };

  const request = useMutation({
    mutationFn: async ({ push: isPushed, success, severity = 'info' }: Request) => {
      if (!(await saveDrafts(isPushed ? 'Error updating notes' : undefined))) return;
      if (isPushed) {
        markPushed(drafts);
        await push();
      }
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
    /** The last push from this page failed. */
    pushFailed,
  };
}
