import { useEffect, useEffectEvent } from 'react';
import { currentPath } from '../../core/desktop-form.ts';
import { beginWork } from '../../core/ongoing-work.ts';
import { queryClient } from '../../core/query-client.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { meetingDetailsQuery } from '../../meetings/meeting-details.ts';
import { useCalls } from '../../telephony/calls.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { Logger } from '../../ui/logger.ts';
import { useIsShown } from '../../ui/use-is-shown.ts';
import { forgetEnd, type HeldMeeting, SOURCE_NAMES } from './held-meeting.ts';
import { isPageOf, useHeldMeetings } from './held-state.ts';
import {
  type CallSource,
  getActiveSource,
  runningSource,
  useGetActiveSource,
  useUpdateMeetingBotStatus,
} from './meeting-sources.ts';
import { recordsByItself } from './prefer-local-recording.ts';
import { recordMeeting } from './record-meeting.ts';
import { takeOver } from './use-call-sources.ts';
import { findRecorders } from './use-question-beside-recording.tsx';

/** Longest wait for the service before recording begins by itself: a conversation doesn't wait for a slow network. */
const LONGEST_WAIT_MS = 500;

const wait = (milliseconds: number) =>
  new Promise<undefined>((resolve) => setTimeout(resolve, milliseconds, undefined));

/** Whether a colleague may be recording the talk already, as far as the service tells in time. */
async function isRecordedByOthers({ teamId, meetingId }: HeldMeeting): Promise<boolean> {
  const reading = queryClient.fetchQuery(meetingDetailsQuery(teamId, meetingId)).catch(() => undefined);
  const details = await Promise.race([reading, wait(LONGEST_WAIT_MS)]);
  return findRecorders(details?.data.talking ?? []).length > 0;
}

/**
 * Takes over what feeds a meeting already. If nothing does and `isWanted` is set, records the microphone, unless a colleague
 * records the talk, as the page then says. Does nothing once the page is gone, another source is connected or the meeting is
 * to end.
 */
async function findSource(held: HeldMeeting, isShown: () => boolean, isWanted: boolean): Promise<void> {
  const reading = getActiveSource(held.teamId, held.meetingId).catch(() => null);
  const [running, isRecorded] = await Promise.all([
    isWanted ? Promise.race([reading, wait(LONGEST_WAIT_MS)]) : reading,
    isWanted && isRecordedByOthers(held),
  ]);
  if (!isShown() || !held.isFree || held.state.status === 'unended') return;
  const source = runningSource(running);
  if (source) return takeOver(source, held);
  // The microphone isn't taken from somebody on the phone. An upload ends the meeting.
  if (!isWanted || held.state.file || useCalls.getState().length > 0) return;
  if (!isRecorded) return recordMeeting(held);
  // Nor is the next meeting recorded by itself instead of this one.
  store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
}

/** Keeps the page of a meeting as long as that is fed or being ended, also for a member whose session is over. */
export function useNeededPageOf(held: HeldMeeting) {
  const isNeeded = useHeldMeetings(() => !['inactive', 'cut-off'].includes(held.state.status));
  useEffect(() => (isNeeded ? beginWork() : undefined), [isNeeded]);
}

/** Id of the meeting whose page is open. When it's drawn anew, it wasn't opened again. */
let openId: string | undefined;

/** Finds the meeting's first source once for each opening of the page. `runningId` is the id of what the service runs now. */
export function useSourceOfPage(held: HeldMeeting, runningId: string | undefined) {
  const { meetingId } = held;
  const isShown = useIsShown();

  const open = useEffectEvent(() => {
    const isNew = openId !== meetingId;
    openId = meetingId;
    if (isNew) forgetEnd();
    void findSource(held, isShown, isNew && recordsByItself());
  });
  // Colleagues connect sources too, and bots come by themselves.
  const takeOverNew = useEffectEvent(() => void findSource(held, isShown, false));
  // One that came while the microphone was recorded shows afterwards.
  const isRecorded = useHeldMeetings(() => held.isRecorded);
  useEffect(() => {
    if (runningId && !isRecorded) takeOverNew();
  }, [runningId, isRecorded]);

  // The window knows its own calls before the service has answered, and of two calls in a meeting one may be left.
  const isFree = useHeldMeetings(() => held.isFree);
  const isOnCall = useCalls((calls) => callOf(meetingId)(calls) !== undefined);
  const takeOverCall = useEffectEvent(() => void takeOver('phone', held));
  useEffect(() => {
    if (!isFree || !isOnCall) return;
    // A call that has just been hung up is gone by then.
    const timer = setTimeout(takeOverCall);
    return () => clearTimeout(timer);
  }, [isFree, isOnCall]);

  useEffect(() => {
    // React opens and closes a page once for a trial during development; nothing may start in that time.
    const timer = setTimeout(open);
    return () => {
      clearTimeout(timer);
      if (!isPageOf({ meetingId }, currentPath())) openId = undefined;
    };
  }, [meetingId]);
}

const ENDINGS: Partial<Record<CallSource, string>> = {
  bots: 'The meeting bot has left the call, so it records no longer.',
  phone: 'The phone call has ended, so it is recorded no longer.',
  conference: 'The conference call has ended, so it is recorded no longer.',
};

/** Follows a source that runs outside this window, until it has ended there. A bot can be controlled. */
export function useSourceElsewhere(held: HeldMeeting) {
  const source = useHeldMeetings(() => (held.state.isElsewhere ? held.state.source : undefined));
  const { teamId, meetingId, showAlert } = held;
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
    held.release();
    // A colleague may have connected another one instead.
    if (running) void takeOver(running, held);
    else if (source && activeSource?.endedBy) {
      const message = `${activeSource.endedBy.name} has disconnected the ${SOURCE_NAMES[source]}, so nothing more is recorded.`;
      held.tellEnd(message);
    } else if (source) showAlert(ENDINGS[source], 'warning');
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
