import { findMicrophoneProblem } from '../../audio/streams.ts';
import { useAccountContext } from '../../core/account.tsx';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { queryClient } from '../../core/query-client.ts';
import type { Account } from '../../core/records.ts';
import { botNameOf } from '../../meetings/bot-name.ts';
import { disconnectActiveSource } from '../../meetings/meetings.ts';
import { useCaptureEvent, withTracking } from '../../meetings/track-events.ts';
import { readPreference } from '../../preferences/member-preferences.ts';
import { type CallerIdNumber, refreshCallerIds } from '../../telephony/caller-ids.ts';
import { formatCallProblem, type OutboundCall, useCalls } from '../../telephony/calls.ts';
import { type CallEvents, followCall, placeCall } from '../../telephony/phone-calls.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { Logger } from '../../ui/logger.ts';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import { type Attempt, type HeldMeeting, heldMeeting } from './held-meeting.ts';
import { sourceLevel } from './held-state.ts';
import { attachMeetingBot, type CallSource, connectConferenceCall } from './meeting-sources.ts';
import { recordMeeting } from './record-meeting.ts';
import { endWithFile } from './upload-recording.ts';

/** Connects a source that the service runs, so that it goes on without this window. */
async function connectInService(
  source: CallSource,
  held: HeldMeeting,
  attach: () => Promise<void>,
): Promise<void> {
  try {
    await held.connect(source, async ({ onConnected }) => {
      await attach();
      onConnected(true);
      return (interrupts) => disconnectActiveSource(held.teamId, held.meetingId, { interrupts });
    });
  } catch (error) {
    Logger.error(error);
    held.showAlert(formatErrorMessage(error, (error as Error).message), 'error');
  }
}

const callEvents = ({ isGivenUp, onConnected, onEnded }: Attempt): CallEvents => ({
  onConnected: () => onConnected(),
  onEnded,
  onLevel: (level) => {
    if (!isGivenUp()) sourceLevel.report(level);
  },
});

/** Places a phone call into a meeting. Returns whether it came to a call; a failure is told to the member. */
async function callPhone(
  held: HeldMeeting,
  call: Pick<OutboundCall, 'accountId' | 'callerId' | 'phoneNumber'>,
): Promise<boolean> {
  const { teamId, meetingId, showAlert } = held;
  const { accountId, phoneNumber } = call;
  const problem = await findMicrophoneProblem();
  if (problem) {
    showAlert(problem, 'error');
    return false;
  }
  try {
    await held.connect('phone', async (attempt) => {
      const events = callEvents(attempt);
      const setting = await readPreference(queryClient, 'recordFromStart', { teamId, accountId }).catch(
        () => undefined,
      );
      return placeCall(
        { ...call, teamId, meetingId, recordFromStart: setting === true },
        {
          ...events,
          onEnded: (how) => {
            events.onEnded(how);
            if (how === 'unanswered')
              showAlert(`${formatPhoneNumber(phoneNumber)} could not be reached.`, 'info');
          },
        },
      );
    });
    return true;
  } catch (error) {
    Logger.error(error);
    showAlert(formatCallProblem(error), 'error');
    // The number may have been taken back meanwhile.
    void refreshCallerIds(queryClient, teamId);
    return false;
  }
}

/** Takes over a source that runs already, unless the meeting has one. */
export async function takeOver(source: CallSource, held: HeldMeeting): Promise<void> {
  const { teamId, meetingId } = held;
  if (!held.isFree) return;
  await held.connect(source, async (attempt) => {
    const follow = () => (source === 'phone' ? followCall(meetingId, callEvents(attempt)) : undefined);
    let hangUp = follow();
    attempt.onConnected(!hangUp);
    // The window learns the meeting of an accepted call only after some seconds.
    const unsubscribe = useCalls.subscribe(() => {
      if (!attempt.isGivenUp()) hangUp ??= follow();
      if (attempt.isGivenUp() || hangUp) unsubscribe();
    });
    return (interrupts) => hangUp?.() ?? disconnectActiveSource(teamId, meetingId, { interrupts });
  });
}

/** Analytics name of the caller's number: sold by the service, or the member's own. */
const getCallType = ({ type }: CallerIdNumber) => (type === 'native' ? 'voip_number' : 'caller_id');

type PhoneCall = [
  callerId: CallerIdNumber,
  phoneNumber: string,
  meetingId: string,
  hasLinkedContact: boolean,
];

/** Function that calls a number into a meeting, which may be newer than the screen. Returns whether it came to a call. */
export function useConnectPhone(teamId: string) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const capture = useCaptureEvent();
  return withTracking<PhoneCall, Promise<boolean>>(
    async (callerId, phoneNumber, meetingId) => {
      if (!account) return false;
      const call = { accountId: account.$id, callerId, phoneNumber };
      return callPhone(heldMeeting({ teamId, meetingId }, showAlert), call);
    },
    capture,
    {
      event: 'voip_call_initiated',
      getProps: (callerId, _number, _meetingId, hasLinkedContact) => ({
        teamId,
        callType: getCallType(callerId),
        hasLinkedContact,
      }),
    },
  );
}

/** The sources of a meeting, for a screen that connects them: one at a time for the whole application. */
export function useCallSources(held: HeldMeeting) {
  const { teamId, meetingId } = held;
  return {
    connectLocal: () => recordMeeting(held),
    connectBot: (owner: Pick<Account, 'name'>, joinUrl: string, finishOnTermination: boolean) =>
      connectInService('bots', held, () =>
        attachMeetingBot(teamId, meetingId, { joinUrl, botName: botNameOf(owner), finishOnTermination }),
      ),
    connectConference: (phoneNumberId: string) =>
      connectInService('conference', held, () => connectConferenceCall(teamId, meetingId, phoneNumberId)),
    connectPhone: useConnectPhone(teamId),
    uploadSource: (file: File, interrupts: string[]) => endWithFile(held, file, interrupts),
  };
}
