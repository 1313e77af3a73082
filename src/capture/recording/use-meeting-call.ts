import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { isMeetingGone, isOutsideTeam, isRefused } from '../../core/api/errors.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { useFailureAlert } from '../../core/failure-alert.ts';
import type { MeetingStatus } from '../../meetings/meeting.ts';
import { type MeetingDetails, useMeetingDetails } from '../../meetings/meeting-details.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { useGetMeetingStatus } from '../../meetings/meetings.ts';
import type { CallerIdNumber } from '../../telephony/caller-ids.ts';
import { useCalls } from '../../telephony/calls.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { whenTextIsLetGo } from '../../ui/typed-text/held-text.ts';
import { useIsShown } from '../../ui/use-is-shown.ts';
import { useNeededPageOf, useSourceElsewhere, useSourceOfPage } from './follow-source.ts';
import { heldMeeting } from './held-meeting.ts';
import { type HeldStatus, useHeldMeetings } from './held-state.ts';
import type { CallSource, RecordingState } from './meeting-sources.ts';
import { useCallSources } from './use-call-sources.ts';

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

/** Replaces the live page once the meeting has ended: by the page that says so, or by what is left of the meeting. */
function useLeave(teamId: string, meetingId: string, details: MeetingDetails | undefined) {
  const navigate = useNavigate();
  const isShown = useIsShown();
  return (status?: MeetingStatus) => {
    // Sending the rest takes its time; a member who went elsewhere meanwhile stays there.
    if (!isShown()) return;
    const hasFailed = status === 'failed' || status === 'cancelled';
    const next = hasFailed ? appRoutes.meetingHistory : appRoutes.meetingCompleted;
    navigate(next(teamId, meetingId), {
      replace: true,
      state: hasFailed ? undefined : { meetingName: details?.meeting.description },
    });
  };
}

/**
 * Time without an answer after which the service may have taken this page for closed, and ended what it records. Somebody
 * who ends the meeting is heard of sooner.
 */
const TAKEN_FOR_CLOSED_MS = 3 * 60_000;

/** Whether the meeting goes on without this member: it has ended as `endedAs`, or their access to the team has. */
function useEnd(teamId: string, meetingId: string, reading: ReturnType<typeof useDetails>) {
  const { details, error } = reading;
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
    { status: details?.meeting.status, at: reading.dataUpdatedAt },
  ];
  const end = reads.find(({ status }) => status && !isLive({ status }));
  const [lastLiveAt, setLastLiveAt] = useState(0);
  const [wasSilent, setWasSilent] = useState<boolean>();
  const liveAt = Math.max(...reads.map(({ status, at }) => (status && isLive({ status }) ? at : 0)));
  if (liveAt > lastLiveAt) setLastLiveAt(liveAt);
  if (end && wasSilent === undefined)
    setWasSilent(lastLiveAt > 0 && end.at - lastLiveAt > TAKEN_FOR_CLOSED_MS);
  return {
    endedAs: end?.status,
    /** Whether it has ended while this page was offline for long. */
    wasSilent: wasSilent ?? false,
    hasLostAccess: details !== undefined && [error, statusError].some(isOutsideTeam),
  };
}

interface Source {
  callStatus: HeldStatus;
  callSource?: CallSource;
  sourceStatus?: string;
  isPhoneRecorded: boolean;
}

function getRecordingState({
  callStatus,
  callSource,
  sourceStatus,
  isPhoneRecorded,
}: Source): RecordingState {
  if (callStatus === 'connecting') return 'paused';
  if (callStatus !== 'connected') return 'inactive';
  // A bot that is still on its way or waits to be let in hears nothing yet.
  const isPaused =
    (callSource === 'bots' && sourceStatus !== 'recording') || (callSource === 'phone' && !isPhoneRecorded);
  return isPaused ? 'paused' : 'recording';
}

/** The state of one meeting while it is held. */
export function useMeetingCall(teamId: string, meetingId: string) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const held = heldMeeting({ teamId, meetingId }, showAlert);
  const { status: callStatus, source: callSource } = useHeldMeetings(() => held.state);
  const sources = useCallSources(held);
  useNeededPageOf(held);
  const reading = useDetails(teamId, meetingId);
  const { details, error: detailsError } = reading;
  const leave = useLeave(teamId, meetingId, details);
  const call = useCalls(callOf(meetingId));
  // A call of this window is off the list some time before its meeting is free.
  const [hadCall, setHadCall] = useState(false);
  const hasCall = callSource === 'phone' && (call !== undefined || hadCall);
  if (hasCall !== hadCall) setHadCall(hasCall);
  const elsewhere = useSourceElsewhere(
    held,
    callStatus === 'connected' && callSource !== 'local' && !hasCall ? callSource : undefined,
  );
  const isPhoneRecorded = call?.recording ?? elsewhere.sourceStatus !== 'paused';
  useSourceOfPage(held, details?.meeting.activeSource?.sourceId);

  const { endedAs, wasSilent, hasLostAccess } = useEnd(teamId, meetingId, reading);
  // People may still be talking after a long time offline. The rest joins what the service has ended meanwhile.
  const isStillRecorded = wasSilent && held.isRecorded;
  const hasEnded = endedAs !== undefined && !isStillRecorded;
  const leaveEnded = useEffectEvent(async () => {
    if (!(await held.followEnd())) return;
    // A dialog stays with the words in it when a colleague ends the meeting.
    await whenTextIsLetGo();
    leave(endedAs);
  });
  useEffect(() => {
    if (hasEnded) void leaveEnded();
  }, [hasEnded]);

  // What was recorded until then is still sent. A phone call goes on until somebody hangs up.
  const isStopped = hasLostAccess && callSource !== 'phone';
  useEffect(() => {
    if (isStopped) void held.disconnect();
  }, [isStopped, held]);

  return {
    ...elsewhere,
    details,
    detailsError,
    hasLostAccess,
    callSource,
    callStatus,
    recordingState: getRecordingState({
      callSource,
      callStatus,
      sourceStatus: elsewhere.sourceStatus,
      isPhoneRecorded,
    }),
    disconnectAudioSource: () => held.disconnect(),
    handleFinishMeeting: async () => {
      await held.end();
      leave();
    },
    handleConnectLocal: sources.connectLocal,
    handleConnectBot: (joinUrl: string, finishOnTermination: boolean) => {
      if (account) void sources.connectBot(account, joinUrl, finishOnTermination);
    },
    handleConnectPhone: (callerId: CallerIdNumber, phoneNumber: string) =>
      sources.connectPhone(callerId, phoneNumber, meetingId, Boolean(details?.meeting.externalContactId)),
    handleConnectConference: sources.connectConference,
    uploadSource: sources.uploadSource,
  };
}

export type MeetingCallState = ReturnType<typeof useMeetingCall>;
