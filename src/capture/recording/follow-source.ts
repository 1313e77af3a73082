import { useEffect, useEffectEvent, useRef } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { isSignedIn } from '../../core/session.ts';
import { useCalls } from '../../telephony/calls.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { Logger } from '../../ui/logger.ts';
import { showNotice } from '../../ui/notices.ts';
import { useIsShown } from '../../ui/use-is-shown.ts';
import { release, useActiveCallSource } from './active-source.ts';
import { takeOver } from './connect-source.ts';
import { endWithPage, findSource, recordsByItself } from './first-source.ts';
import {
  type HeldMeeting,
  runningSource,
  useGetActiveSource,
  useUpdateMeetingBotStatus,
} from './meeting-sources.ts';
import { isUnended, keepEnding } from './unended-meeting.ts';

/** Closes the notice that a recording has ended with its page, once a meeting's page is open again. */
let closeEndNotice = () => {};

/**
 * Finds the meeting's first source once for each opening of the page, and ends a recording of this computer with it.
 * `runningId` is the id of the source that the service runs now.
 */
export function useSourceOfPage(meeting: HeldMeeting, runningId: string | undefined) {
  const isOpened = useRef(false);
  const isShown = useIsShown();
  const navigate = useNavigate();

  const open = useEffectEvent(() => {
    if (isOpened.current) return;
    isOpened.current = true;
    closeEndNotice();
    // The page was loaded anew before its meeting could be ended.
    const isEnding = isUnended(meeting.meetingId);
    if (isEnding) keepEnding(meeting);
    void findSource(meeting, isShown, recordsByItself() && !isEnding);
  });
  // Colleagues connect sources too, and bots come by themselves.
  const takeOverNew = useEffectEvent(() => void findSource(meeting, isShown, false));
  useEffect(() => {
    if (runningId) takeOverNew();
  }, [runningId]);
  const close = useEffectEvent(() => {
    const { teamId, meetingId } = meeting;
    // After a logout there is no way back.
    if (!endWithPage(meetingId) || !isSignedIn()) return;
    closeEndNotice = showNotice({
      message: 'The recording has ended, since you left the meeting.',
      severity: 'info',
      action: { label: 'Go Back', onClick: () => navigate(appRoutes.meeting(teamId, meetingId)) },
    });
  });

  // The window knows its own calls before the service has answered, and of two calls in a meeting one may be left.
  const isFed = useActiveCallSource((active) => active.meetingId === meeting.meetingId);
  const isOnCall = useCalls((calls) => callOf(meeting.meetingId)(calls) !== undefined);
  const takeOverCall = useEffectEvent(() => void takeOver('phone', meeting));
  useEffect(() => {
    if (isFed || !isOnCall) return;
    // A call that has just been hung up is gone by then.
    const timer = setTimeout(takeOverCall);
    return () => clearTimeout(timer);
  }, [isFed, isOnCall]);

  useEffect(() => {
    // React opens and closes a page once for a trial during development; nothing may start in that time.
    const timer = setTimeout(open);
    return () => {
      clearTimeout(timer);
      close();
    };
  }, []);
}

const ENDINGS = {
  bots: 'The meeting bot has left the call, so it records no longer.',
  phone: 'The phone call has ended, so it is recorded no longer.',
  conference: 'The conference call has ended, so it is recorded no longer.',
};

/** Follows a source that runs outside this window, until it has ended there. A bot can be controlled. */
export function useSourceElsewhere(meeting: HeldMeeting, source: keyof typeof ENDINGS | undefined) {
  const { teamId, meetingId, showAlert } = meeting;
  const isConnected = source !== undefined;
  const { data: activeSource, isFetching } = useGetActiveSource(teamId, meetingId, {
    enabled: isConnected,
    refetchInterval: 10_000,
    // An answer from before the bot was sent would say that there is none.
    staleTime: 0,
  });
  const isRead = isConnected && !isFetching && activeSource !== undefined;
  const running = isRead ? runningSource(activeSource) : source;
  const follow = useEffectEvent(() => {
    release();
    // A colleague may have connected another one instead.
    if (running) void takeOver(running, meeting);
    else if (source) showAlert(ENDINGS[source], 'warning');
  });
  useEffect(() => {
    if (running !== source) follow();
  }, [running, source]);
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
    sourceStatus: activeSource?.options?.status,
    isBotStatusChanging: isPending,
    handlePauseBotRecording: () => control('pause'),
    handleResumeBotRecording: () => control('resume'),
  };
}
