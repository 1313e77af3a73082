import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useMemo, useState } from 'react';
import { useParams } from 'react-router';
import { promptsQuery } from '../chat/chat.ts';
import { useAccountContext } from '../core/account.tsx';
import { isFinal, type ServiceError } from '../core/api/errors.ts';
import { SLOWLY_MS } from '../core/api/list-refresh.ts';
import { NoPermissionFallback } from '../core/no-permission-fallback.tsx';
import { Page } from '../core/page.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { fieldSuggestionsKey } from '../meetings/linked-record.ts';
import type { MeetingIds, MeetingStatus } from '../meetings/meeting.ts';
import { type MeetingDetails, useMeetingDetails } from '../meetings/meeting-details.ts';
import { useMeetingRights } from '../meetings/meeting-rights.ts';
import { PROCESSING_STATUSES } from '../meetings/meeting-states.ts';
import { NoteDrafts, useHasDrafts } from '../notes/note-drafts.ts';
import { UnsavedNotes } from '../notes/unsaved-notes.tsx';
import { useSaveNotes } from '../notes/use-save-notes.ts';
import { formatNewIds } from '../ui/ids.ts';
import { useIsTextHeld } from '../ui/typed-text/held-text.ts';
import { useNeededPage } from '../ui/typed-text/page-guard.ts';
import { ErrorRetryBanner } from './error-retry-banner.tsx';
import { MeetingFailed, MeetingNotFound, MeetingProcessing, MeetingUnreadable } from './meeting-notices.tsx';
import { MeetingReview } from './meeting-review.tsx';
import { RestoreMeetingHeader } from './restore-meeting-header.tsx';
import { ReviewSkeleton } from './review-skeleton.tsx';

const REREAD_MS = 10_000;
/** Pause between reads while a snippet is cut or a note is written, which takes seconds. */
const WRITING_REREAD_MS = 2500;

const isProcessing = (status?: MeetingStatus) => status !== undefined && PROCESSING_STATUSES.includes(status);

/** Reloads suggested field values and prompts once the service has written the texts that they come from. */
function useReadingAfterwards(ids: MeetingIds, areTextsDue = false): void {
  const queryClient = useQueryClient();
  const { teamId, meetingId } = ids;
  useEffect(() => {
    if (!areTextsDue) return;
    return () => {
      const meeting = { teamId, meetingId };
      for (const queryKey of [fieldSuggestionsKey(meeting), promptsQuery(meeting).queryKey]) {
        void queryClient.invalidateQueries({ queryKey });
      }
    };
  }, [areTextsDue, queryClient, teamId, meetingId]);
}

/** The page of a meeting after it was held. */
export function MeetingHistory() {
  const { teamId = '', meetingId = '' } = useParams();
  const ids = { teamId: formatNewIds(teamId), meetingId: formatNewIds(meetingId) };
  return <MeetingPage key={ids.meetingId} {...ids} />;
}

function MeetingPage(ids: MeetingIds) {
  const { isLoading: isLoadingPermissions } = usePermissions();
  const isTextHeld = useIsTextHeld();
  const {
    data: details,
    error,
    refetch,
  } = useMeetingDetails(ids.teamId, ids.meetingId, {
    refetchOnMount: 'always',
    refetchInterval: ({ state }) => {
      if (isFinal(state.error)) return false;
      const details = state.data?.data;
      const isCutting = details?.meeting.recordingSnippets.some(({ status }) => status === 'processing');
      const isRenewing = details?.renewal && !details.renewal.failure;
      if (isCutting || details?.areTextsDue || isRenewing) return WRITING_REREAD_MS;
      // Notes that a disconnected system has missed are sent once it is connected again.
      const isPushWaiting = details?.isPushDue && details.meeting.statusNotesPush === 'failed';
      const isChanging = isProcessing(details?.meeting.status) || state.error || isPushWaiting;
      // Colleagues change a finished meeting too, or make it private.
      return isChanging ? REREAD_MS : SLOWLY_MS;
    },
  });

  useReadingAfterwards(ids, details?.areTextsDue);

  // An open dialog stays, so that the words in it can still be copied.
  const isGone = isFinal(error) && !isTextHeld;
  if (details && !isGone && !isLoadingPermissions) return <MeetingViews ids={ids} details={details} />;
  return (
    <Page title="Meeting History">
      {!error && <ReviewSkeleton />}
      {error && !isFinal(error) && <MeetingUnreadable error={error} onRetry={refetch} />}
      {isFinal(error) &&
        ((error as ServiceError).status === 403 ? <NoPermissionFallback /> : <MeetingNotFound />)}
      {isFinal(error) && <UnsavedNotes {...ids} />}
    </Page>
  );
}

function MeetingViews({ ids, details }: { ids: MeetingIds; details: MeetingDetails }) {
  const { meeting } = details;
  const { account } = useAccountContext();
  const readOnly = !useMeetingRights(meeting.accountId).edit;
  const { teamId, meetingId } = ids;
  const drafts = useMemo(
    () => new NoteDrafts(account?.$id ?? '', { teamId, meetingId }, 'combinedNote'),
    [account?.$id, teamId, meetingId],
  );
  useNeededPage(useHasDrafts(drafts), drafts.dropAll);
  const saving = useSaveNotes(ids, drafts);

  // The latest failed push to the current record: one from this page or else one of the service's own.
  const recordId = meeting.externalContactId;
  const failedPush =
    saving.failedPush?.contactId === recordId
      ? saving.failedPush
      : meeting.statusNotesPush === 'failed' && recordId;
  const [closedFailure, setClosedFailure] = useState<typeof failedPush>();

  const isReady = !isProcessing(meeting.status) && !meeting.deletionId && meeting.status !== 'failed';
  // A dialog stays with the words in it when a colleague deletes the meeting or has it analysed again.
  const isTextHeld = useIsTextHeld();
  const [wasShown, setWasShown] = useState(isReady);
  const isShown = isReady || (wasShown && isTextHeld);
  if (isShown !== wasShown) setWasShown(isShown);

  const view = () => {
    if (isShown) {
      return <MeetingReview details={details} drafts={drafts} saving={saving} readOnly={readOnly} />;
    }
    if (isProcessing(meeting.status)) return <MeetingProcessing details={details} />;
    if (meeting.deletionId) return <RestoreMeetingHeader {...ids} meeting={meeting} />;
    return <MeetingFailed details={details} />;
  };

  return (
    <Page title={meeting.description || 'Meeting History'}>
      {view()}
      {details.isPushDue !== false && failedPush && failedPush !== closedFailure && (
        <ErrorRetryBanner
          readOnly={readOnly}
          isRecordGone={saving.failedPush?.isRecordGone ?? false}
          isRetrying={saving.isSaving}
          onRetry={() =>
            saving.handleUpdateMeetingNotes({
              push: true,
              success: 'Notes pushed to ATS successfully',
              severity: 'success',
            })
          }
          onClose={() => setClosedFailure(failedPush)}
        />
      )}
    </Page>
  );
}
