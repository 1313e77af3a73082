import { useEffect } from 'react';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import {
  isForbidden,
  isMeetingGone,
  isOfOwnerAlone,
  isOutsideTeam,
  isRefused,
} from '../../core/api/errors.ts';
import { useFailureAlert } from '../../core/failure-alert.ts';
import { useMeetingDetails } from '../../meetings/meeting-details.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { useGetMeetingStatus } from '../../meetings/meetings.ts';
import { useMayHoldMeeting } from './use-may-hold-meeting.ts';

const REREAD_MS = 10_000;

const NO_ACCESS = 'You no longer have access to this team.';
const NO_ROLE = "Your role doesn't allow editing this meeting any more.";

/** Reads the meeting's details, and again for what colleagues write and change while they hold it together. */
function useDetails(teamId: string, meetingId: string) {
  const {
    data: details,
    error,
    refetch,
  } = useMeetingDetails(teamId, meetingId, {
    refetchOnMount: 'always',
    refetchInterval: ({ state: { data, error } }) => {
      // A colleague may restore what was deleted while it is held, or open it again.
      if (isRefused(error)) return data && (isMeetingGone(error) || isForbidden(error)) ? REREAD_MS : false;
      return error ? 5000 : REREAD_MS;
    },
  });
  // While there is something to see, nobody in a conversation needs to know of every failed re-read.
  useFailureAlert(details || isRefused(error) ? null : error);
  return { details, error, refetch };
}

/** Follows what the service knows of a meeting while it is held, and what others do with it. */
export function useFollowedMeeting(teamId: string, meetingId: string) {
  const { details, error, refetch } = useDetails(teamId, meetingId);
  const {
    data: status,
    dataUpdatedAt: readAt,
    error: statusError,
  } = useGetMeetingStatus(
    { teamId, meetingId },
    {
      refetchInterval: 30_000,
      refetchIntervalInBackground: true,
      refetchOnMount: 'always',
      refetchOnReconnect: 'always',
      gcTime: 0,
    },
  );
  // The status is read in the background, too. The details tell how the meeting has ended.
  const isNews =
    status !== undefined && !isLive({ status }) && details !== undefined && isLive(details.meeting);
  useEffect(() => {
    if (isNews && readAt) void refetch();
  }, [isNews, readAt, refetch]);
  const refusal = details && [error, statusError].find((one) => isOutsideTeam(one) || isForbidden(one));
  const hasLostAccess = isOutsideTeam(refusal);
  const { mayHold, hasLostRole } = useMayHoldMeeting(teamId, details?.meeting);
  const formatRefusal = (error: Error) => {
    // Only its owner can have made it private.
    if (isOfOwnerAlone(error) && details)
      return `${details.meeting.hostName} has made this meeting private, so only they can open it.`;
    return hasLostAccess ? NO_ACCESS : formatErrorMessage(error);
  };
  const refusalReason = refusal && formatRefusal(refusal);
  const privacy = [error, statusError].find(isOfOwnerAlone);
  return {
    details,
    detailsError: error,
    /** The meeting once it has ended. */
    ended: details && !isLive(details.meeting) ? details.meeting : undefined,
    talking: details?.talking ?? [],
    /** Whether the member's access to the team has ended. */
    hasLostAccess,
    mayHold,
    /** Why the meeting is closed to a member who was in it, as since its owner has made it private. */
    shutReason: refusalReason ?? (hasLostRole ? NO_ROLE : undefined),
    /** Why it's closed if its owner has made it private, also to a page that was loaded anew since. */
    privacyReason: privacy ? formatRefusal(privacy) : undefined,
  };
}
