import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { isRefused } from '../../core/api/errors.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { useFailureAlert } from '../../core/failure-alert.ts';
import { beginWork } from '../../core/ongoing-work.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import type { MeetingStatus } from '../../meetings/meeting.ts';
import {
  type MeetingDetails,
  meetingDetailsQuery,
  useMeetingDetails,
} from '../../meetings/meeting-details.ts';
import { isLive } from '../../meetings/meeting-states.ts';
import { refreshMeetingLists, useFinishMeeting, useGetMeetingStatus } from '../../meetings/meetings.ts';
import { finishNotes, NOTES_NOT_SAVED } from '../../notes/typed-notes.ts';
import { useCalls } from '../../telephony/calls.ts';
import { isCallOf } from '../../telephony/phone-calls.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { Logger } from '../../ui/logger.ts';
import { useIsShown } from '../../ui/use-is-shown.ts';
import { useActiveCallSource } from './active-source.ts';
import {
  CALL_SOURCES,
  getActiveSource,
  type RecordingState,
  useGetActiveSource,
  useUpdateMeetingBotStatus,
} from './meeting-sources.ts';
import { getPreferLocalRecording } from './prefer-local-recording.ts';
import { useCallSources } from './use-call-sources.ts';

const REREAD_MS = 10_000;

/** Reads the meeting's details, and again for what colleagues write and change while they hold it together. */
function useDetails(teamId: string, meetingId: string) {
  const { data: details, error } = useMeetingDetails(teamId, meetingId, {
    refetchOnMount: 'always',
    refetchInterval: ({ state }) => (isRefused(state.error) ? false : state.error ? 5000 : REREAD_MS),
  });
  // While there is something to see, whoever is in a conversation isn't told of every failed re-read.
  useFailureAlert(details || isRefused(error) ? null : error);
  return { details, error };
}

/** Replaces the live page once the meeting has ended: by the page that says so, or by what is left of it. */
function useLeave(teamId: string, meetingId: string, details: MeetingDetails | undefined) {
  const navigate = useNavigate();
  const isShown = useIsShown();
  return (status?: MeetingStatus) => {
    // Sending the rest takes its time; whoever went elsewhere meanwhile stays there.
    if (!isShown()) return;
    const hasFailed = status === 'failed' || status === 'cancelled';
    const next = hasFailed ? appRoutes.meetingHistory : appRoutes.meetingCompleted;
    navigate(next(teamId, meetingId), {
      replace: true,
      state: hasFailed ? undefined : { meetingName: details?.meeting.description },
    });
  };
}

type CallSources = ReturnType<typeof useCallSources>;

/** A conversation doesn't wait for a slow network. */
const LONGEST_START_MS = 500;

const wait = (milliseconds: number) =>
  new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds, undefined));

/**
 * Takes over what feeds the meeting already. When nothing does, starts recording where the member wants that
 * by itself, once for each opening of the page. Leaving the page ends a recording of this computer.
 */
function useSourceOnOpening(teamId: string, meetingId: string, sources: CallSources, isOver: () => boolean) {
  const isOpened = useRef(false);
  const isShown = useIsShown();
  const navigate = useNavigate();
  const { showAlert } = useAlertContext();

  const open = useEffectEvent(async () => {
    if (isOpened.current) return;
    isOpened.current = true;
    const { autoStartRecording } = store.getState().desktopPreferences;
    const isWanted = autoStartRecording || getPreferLocalRecording();
    const reading = getActiveSource(teamId, meetingId).catch(() => null);
    const running = await (isWanted ? Promise.race([reading, wait(LONGEST_START_MS)]) : reading);
    if (!isShown() || isOver()) return;
    const type = running?.sourceId ? (running.type ?? 'phone') : undefined;
    const calls = useCalls.getState();
    const source = calls.some(isCallOf(meetingId)) ? 'phone' : type && CALL_SOURCES[type];
    if (source) return sources.setRecoveredConnectedCall(source);
    // The microphone isn't taken from somebody on the phone.
    const isFree = useActiveCallSource.getState().meetingId !== meetingId && calls.length === 0;
    if (isFree && isWanted) await sources.connectLocal();
  });
  const close = useEffectEvent(() => {
    const { source, meetingId: fedMeetingId } = useActiveCallSource.getState();
    if (source !== 'local' || fedMeetingId !== meetingId) return;
    void sources.disconnect();
    showAlert('The recording has ended, since you left the meeting.', 'info', undefined, {
      label: 'Go Back',
      onClick: () => navigate(appRoutes.meeting(teamId, meetingId)),
    });
  });

  useEffect(() => {
    // React opens and closes a page once for a trial during development; nothing may start in that time.
    const timer = setTimeout(open);
    return () => {
      clearTimeout(timer);
      close();
    };
  }, []);
}

function useBot(teamId: string, meetingId: string, { callSource, callStatus }: CallSources) {
  const { showAlert } = useAlertContext();
  const { data: activeSource } = useGetActiveSource(teamId, meetingId, {
    enabled: callSource === 'bots' && callStatus === 'connected',
    refetchInterval: 10_000,
  });
  const { mutateAsync, isPending } = useUpdateMeetingBotStatus(teamId, meetingId);
  // Told also when the member has left the page before the answer.
  const control = async (action: 'pause' | 'resume') => {
    try {
      await mutateAsync(action);
      showAlert(`Meeting bot recording ${action}d successfully`, 'info');
    } catch (error) {
      Logger.error(error);
      showAlert(`Could not ${action} meeting bot recording`, 'error');
    }
  };
  return {
    botStatus: activeSource?.options?.status,
    isBotStatusChanging: isPending,
    handlePauseBotRecording: () => control('pause'),
    handleResumeBotRecording: () => control('resume'),
  };
}

/** The state of one meeting while it is held. */
export function useMeetingCall(teamId: string, meetingId: string) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const queryClient = useQueryClient();
  const sources = useCallSources(teamId, meetingId);
  const { callSource, callStatus } = sources;
  const { details, error: detailsError } = useDetails(teamId, meetingId);
  const leave = useLeave(teamId, meetingId, details);
  const bot = useBot(teamId, meetingId, sources);
  const { mutateAsync: finishMeeting } = useFinishMeeting();
  const [isFinishing, showFinishing] = useState(false);
  const isOver = useRef(false);
  const setIsFinishing = (isSo: boolean) => {
    isOver.current = isSo;
    showFinishing(isSo);
  };
  const endFinishing = useRef<() => void>(undefined);
  useEffect(() => () => endFinishing.current?.(), []);
  const isPhoneRecorded = useCalls((calls) => calls.find(isCallOf(meetingId))?.recording ?? true);
  useSourceOnOpening(teamId, meetingId, sources, () => isOver.current);

  const { data: status } = useGetMeetingStatus(
    { teamId, meetingId },
    {
      refetchInterval: 30_000,
      refetchIntervalInBackground: true,
      refetchOnMount: 'always',
      refetchOnReconnect: 'always',
      gcTime: 0,
    },
  );
  // The details are read more often, but not in the background.
  const endedAs = [status, details?.meeting.status].find((read) => read && !isLive({ status: read }));
  const hasEnded = endedAs !== undefined;
  /** Another member has ended the meeting. What was recorded and typed here until now belongs to it. */
  const leaveEnded = useEffectEvent(async () => {
    setIsFinishing(true);
    try {
      // A phone call goes on: people are still talking.
      if (callSource === 'local') await disconnectAudioSource();
      await sources.keepSending();
      await bringRest();
      leave(endedAs);
    } catch (error) {
      // The member was told, and "End Recording" tries it again.
      Logger.error('The meeting has ended, but something of it is still here:', error);
    } finally {
      setIsFinishing(false);
    }
  });
  useEffect(() => {
    if (hasEnded) void leaveEnded();
  }, [hasEnded]);

  // A bot that is still on its way or waits to be let in hears nothing yet.
  const isPaused =
    callStatus === 'connecting' ||
    (callSource === 'bots' && bot.botStatus !== 'recording') ||
    (callSource === 'phone' && !isPhoneRecorded);
  let recordingState: RecordingState = isPaused ? 'paused' : 'recording';
  if (callStatus === 'inactive' || isFinishing) recordingState = 'inactive';

  const disconnectAudioSource = async () => {
    store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
    await sources.disconnect();
  };

  /** Settles once all that was said and typed here has arrived. Fails, once the member was told. */
  const bringRest = async () => {
    await sources.finishUpload();
    await finishNotes(meetingId).catch((error) => {
      showAlert(NOTES_NOT_SAVED, 'error');
      throw error;
    });
  };

  /** Ends the meeting once nothing of it is left here. Fails, once the member was told. */
  const handleFinishMeeting = async () => {
    setIsFinishing(true);
    // A session that has ended doesn't take the page away before the meeting is finished, or left by the member.
    endFinishing.current ??= beginWork();
    try {
      await disconnectAudioSource();
      await bringRest();
      await finishMeeting({ teamId, meetingId });
    } finally {
      setIsFinishing(false);
    }
    void queryClient.invalidateQueries({ queryKey: meetingDetailsQuery(teamId, meetingId).queryKey });
    refreshMeetingLists(queryClient, teamId);
    leave();
  };

  return {
    ...bot,
    details,
    detailsError,
    callSource,
    callStatus,
    recordingState,
    /** The meeting is being ended; nothing can be connected to it any more. */
    isFinishing,
    disconnectAudioSource,
    handleFinishMeeting,
    handleConnectLocal: sources.connectLocal,
    handleConnectBot: (joinUrl: string, finishOnTermination: boolean) => {
      if (account) void sources.connectBot(account, joinUrl, finishOnTermination);
    },
    handleConnectPhone: (callerId: Parameters<CallSources['connectPhone']>[0], phoneNumber: string) =>
      sources.connectPhone(callerId, phoneNumber, meetingId, Boolean(details?.meeting.externalContactId)),
    handleConnectConference: sources.connectConference,
    uploadSource: sources.uploadSource,
  };
}

export type MeetingCallState = ReturnType<typeof useMeetingCall>;
