import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ServiceError } from '../core/api/errors.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { fieldSuggestionsKey, meetingDetailsQuery } from '../meetings/meeting-details.ts';
import { type AlertSeverity, useAlertContext } from '../ui/alerts.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { Logger } from '../ui/logger.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import type { NoteDrafts } from './note-drafts.ts';
import { saveDraft } from './note-saving.ts';
import { pushDealNotes } from './notes.ts';

const statusOf = (error: unknown) => (error instanceof ServiceError ? error.status : undefined);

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
  const [failedPush, setFailedPush] = useState<{ contactId?: string | null; isRecordGone: boolean }>();

  /** Sends the texts as they stand now. False when one could not be saved, which is then told. */
  const saveDrafts = async (failureText = 'Error saving notes'): Promise<boolean> => {
    const saved = await Promise.allSettled(
      Object.values(drafts.getState().notes).map((draft) => saveDraft(ids, drafts, draft, 'combinedNote')),
    );
    const failure = saved.find((result) => result.status === 'rejected');
    if (!failure) {
      // The record's fields are proposed what the notes say.
      if (saved.length > 0) void queryClient.invalidateQueries({ queryKey: fieldSuggestionsKey(ids) });
      return true;
    }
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
    const hasArrived = details?.status === 'success' && details.data?.data.isPushDue === false;
    if (!failure || (statusOf(failure.error) === undefined && hasArrived)) return setFailedPush(undefined);
    setFailedPush({
      contactId: details?.data?.data.meeting.externalContactId,
      isRecordGone: (failure.error as Error).message === 'contact_not_found',
    });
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
