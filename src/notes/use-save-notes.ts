import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { BOTH_VERSIONS_STAND, formatErrorMessage } from '../core/api/error-texts.ts';
import { isContentTooLarge, ServiceError } from '../core/api/errors.ts';
import { fieldSuggestionsKey } from '../meetings/linked-record.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { meetingDetailsQuery } from '../meetings/meeting-details.ts';
import { type AlertSeverity, useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import type { NoteDrafts } from './note-drafts.ts';
import { pushDealNotes, tellWaiting } from './notes.ts';
import { NOTE_TOO_LONG } from './typed-notes.ts';

const statusOf = (error: unknown) => (error instanceof ServiceError ? error.status : undefined);

interface Request {
  /** Whether the saved notes are also sent to the linked record. */
  push: boolean;
  /** Text of the alert at the end, unless notes stay here. */
  success: string;
  severity?: AlertSeverity;
}

/** Saves a meeting's notes and pushes them to the linked record, one request at a time. */
export function useSaveNotes(ids: MeetingIds, drafts: NoteDrafts) {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const { queryKey } = meetingDetailsQuery(ids.teamId, ids.meetingId);
  const [failedPush, setFailedPush] = useState<{ contactId?: string | null; isRecordGone: boolean }>();

  /** Saves all texts as they stand. Returns false after an alert if one couldn't be saved, or now has both versions. */
  const saveDrafts = async (failureText = 'Error saving notes'): Promise<boolean> => {
    if (drafts.isEmpty) return true;
    try {
      await drafts.send();
    } catch (error) {
      Logger.error(error);
      const text = isContentTooLarge(error) ? NOTE_TOO_LONG : `${failureText}. ${formatErrorMessage(error)}`;
      showAlert(text, 'error');
      return false;
    }
    // The values suggested for the record's fields come from the notes.
    void queryClient.invalidateQueries({ queryKey: fieldSuggestionsKey(ids) });
    if (!drafts.takeDispute()) return true;
    showAlert(BOTH_VERSIONS_STAND, 'warning');
    return false;
  };

  const push = async () => {
    const failure = await pushDealNotes(ids).then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    await queryClient.invalidateQueries({ queryKey });
    const details = queryClient.getQueryState(queryKey);
    // Without an answer the notes may still have reached the record.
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
      const waiting = isPushed && tellWaiting(queryClient.getQueryData(queryKey)?.data.meetingNotes);
      if (waiting) showAlert(`Notes saved. ${waiting}`, 'info');
      else showAlert(success, severity);
    },
    onError: (error) => {
      Logger.error(error);
      showAlert(formatErrorMessage(error), 'error');
    },
  });

  const handleUpdateMeetingNotes = useOneAtATime((options: Request) =>
    request.mutateAsync(options).catch(() => {}),
  );

  return {
    saveDrafts,
    handleUpdateMeetingNotes,
    isSaving: request.isPending,
    /** The last push from this page if it failed; a new object for each failure. */
    failedPush,
  };
}
