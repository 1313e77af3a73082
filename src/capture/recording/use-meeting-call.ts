import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import type { MeetingDetails } from '../../meetings/meeting-details.ts';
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
import { useFollowedMeeting } from './use-followed-meeting.ts';

/**
 * Replaces the live page once the meeting has ended: by the page that says so, or by what is left of the meeting. `ended` is
 * absent after the member's own press.
 */
function useLeave(teamId: string, meetingId: string, details: MeetingDetails | undefined) {
  const navigate = useNavigate();
  const isShown = useIsShown();
  return (ended?: Meeting) => {
    // Sending the rest takes its time; a member who went elsewhere meanwhile stays there.
    if (!isShown()) return;
    const hasFailed = ended?.status === 'failed' || ended?.status === 'cancelled';
    const next = hasFailed ? appRoutes.meetingHistory : appRoutes.meetingCompleted;
    navigate(next(teamId, meetingId), {
      replace: true,
      state: hasFailed
        ? undefined
        : {
            meetingName: details?.meeting.description,
            hasEndedItself: ended !== undefined && !ended.endedBy,
          },
    });
  };
}

/** Tells by whom or why a meeting has ended, other than by a press on this page. */
function formatEnd({ endedBy, wasLeft }: Meeting, accountId: string | undefined): string {
  if (endedBy)
    return `${endedBy.accountId === accountId ? 'You have' : `${endedBy.name} has`} ended the meeting`;
  // It has ended by itself for those alone who may go on with it.
  return wasLeft === false ? 'You may not go on with this meeting any more' : 'The meeting has ended';
}

interface Source {
  callStatus: HeldStatus;
  callSource?: CallSource;
  /** Whether the microphone isn't recorded now, although it is to be. */
  isPaused: boolean;
  sourceStatus?: string;
  isPhoneRecorded: boolean;
}

function getRecordingState({
  callStatus,
  callSource,
  isPaused,
  sourceStatus,
  isPhoneRecorded,
}: Source): RecordingState {
  if (callStatus === 'connecting') return 'paused';
  if (callStatus !== 'connected') return 'inactive';
  // A bot that is still on its way or waits to be let in hears nothing yet.
  const isDeaf =
    (callSource === 'bots' && sourceStatus !== 'recording') || (callSource === 'phone' && !isPhoneRecorded);
  return isPaused || isDeaf ? 'paused' : 'recording';
}

/** The state of one meeting while it is held. */
export function useMeetingCall(teamId: string, meetingId: string) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const held = heldMeeting({ teamId, meetingId }, showAlert);
  const callStatus = useHeldMeetings(() => held.state.status);
  const callSource = useHeldMeetings(() => held.state.source);
  const sources = useCallSources(held);
  useNeededPageOf(held);
  const { ended, ...followed } = useFollowedMeeting(teamId, meetingId);
  const { details } = followed;
  const leave = useLeave(teamId, meetingId, details);
  const call = useCalls(callOf(meetingId));
  const elsewhere = useSourceElsewhere(held);
  const isPhoneRecorded = call?.recording ?? elsewhere.sourceStatus !== 'paused';
  useSourceOfPage(held, details?.meeting.activeSource?.sourceId);

  // Only people end what is being recorded. The rest joins a meeting that has ended by itself.
  const isStillRecorded = useHeldMeetings(() => held.isRecorded) && !ended?.endedBy;
  // An upload joins the ended meeting, too, and would be lost with this page.
  const isUploading = useHeldMeetings(() => held.state.file !== undefined);
  const hasEnded = ended !== undefined && !isStillRecorded && !isUploading;
  const leaveEnded = useEffectEvent(async () => {
    if (!ended || !(await held.followEnd(formatEnd(ended, account?.$id)))) return;
    // A dialog stays with the words in it when a colleague ends the meeting.
    await whenTextIsLetGo();
    leave(ended);
  });
  useEffect(() => {
    if (hasEnded) void leaveEnded();
  }, [hasEnded]);

  // Whatever else the service refuses, people talk on. What was recorded until then is still sent. A phone call of this window
  // is ended by the service, together with its member's right to it.
  const isElsewhere = useHeldMeetings(() => held.state.isElsewhere);
  const stopReason = callSource === 'phone' && !isElsewhere ? undefined : followed.privacyReason;
  useEffect(() => {
    if (stopReason) void held.shut(stopReason);
  }, [stopReason, held]);

  return {
    ...elsewhere,
    ...followed,
    hasEnded: ended !== undefined,
    /** How the meeting has ended while a file is still being uploaded to it. */
    endDuringUpload: ended && isUploading ? formatEnd(ended, account?.$id) : undefined,
    callSource,
    callStatus,
    /** Whether this window feeds the meeting, and not only shows what does. */
    isFedHere: ['connecting', 'connected'].includes(callStatus) && !isElsewhere,
    recordingState: getRecordingState({
      callSource,
      callStatus,
      isPaused: useHeldMeetings(() => held.state.pause !== undefined),
      sourceStatus: elsewhere.sourceStatus,
      isPhoneRecorded,
    }),
    disconnectAudioSource: () => held.disconnect('a press'),
    endInSilence: (reason: string) => held.endAndTell('long silence', reason),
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
    uploadSource: async (file: File, interrupts: string[]) => {
      const hasEnded = await sources.uploadSource(file, interrupts);
      if (hasEnded) leave();
      return hasEnded;
    },
  };
}

export type MeetingCallState = ReturnType<typeof useMeetingCall>;
