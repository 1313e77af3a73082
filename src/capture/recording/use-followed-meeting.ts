import { useState } from 'react';
import { isMeetingGone, isOutsideTeam, isRefused } from '../../core/api/errors.ts';
import { useFailureAlert } from '../../core/failure-alert.ts';
import { useMeetingDetails } from '../../meetings/meeting-details.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { useGetMeetingStatus } from '../../meetings/meetings.ts';

const REREAD_MS = 10_000;

/** Reads the meeting's details, and again for what colleagues write and change while they hold it together. */
function useDetails(teamId: string, meetingId: string) {
  const {
    data: details,
    error,
    dataUpdatedAt,
  } = useMeetingDetails(teamId, meetingId, {
    refetchOnMount: 'always',
    refetchInterval: ({ state: { data, error } }) => {
      // A colleague may restore what was deleted while it is held.
      if (isRefused(error)) return data && isMeetingGone(error) ? REREAD_MS : false;
      return error ? 5000 : REREAD_MS;
    },
  });
  // While there is something to see, nobody in a conversation needs to know of every failed re-read.
  useFailureAlert(details || isRefused(error) ? null : error);
  return { details, error, dataUpdatedAt };
}

/**
 * Time without an answer after which the service may have taken this page for closed, and ended what it records. Somebody
 * who ends the meeting is heard of sooner.
 */
const TAKEN_FOR_CLOSED_MS = 3 * 60_000;

/** Follows what the service knows of a meeting while it is held, and what others do with it. */
export function useFollowedMeeting(teamId: string, meetingId: string) {
  const { details, error, dataUpdatedAt: detailsUpdatedAt } = useDetails(teamId, meetingId);
  const {
    data,
    dataUpdatedAt,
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
  const reads = [
    { status: data, at: dataUpdatedAt },
    // The details are read more often, but not in the background.
    { status: details?.meeting.status, at: detailsUpdatedAt },
  ];
  const end = reads.find(({ status }) => status && !isLive({ status }));
  const [lastLiveAt, setLastLiveAt] = useState(0);
  const [wasSilent, setWasSilent] = useState<boolean>();
  const liveAt = Math.max(...reads.map(({ status, at }) => (status && isLive({ status }) ? at : 0)));
  if (liveAt > lastLiveAt) setLastLiveAt(liveAt);
  if (end && wasSilent === undefined)
    setWasSilent(lastLiveAt > 0 && end.at - lastLiveAt > TAKEN_FOR_CLOSED_MS);
  return {
    details,
    detailsError: error,
    /** Status with which the meeting has ended. */
    endedAs: end?.status,
    /** Whether it has ended while this page was offline for long. */
    wasSilent: wasSilent ?? false,
    /** Whether the member's access to the team has ended. */
    hasLostAccess: details !== undefined && [error, statusError].some(isOutsideTeam),
  };
}
