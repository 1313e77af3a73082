import { useAccountContext } from '../../core/account.tsx';
import type { Account } from '../../core/records.ts';
import { botNameOf } from '../../meetings/bot-name.ts';
import { useCaptureEvent, withTracking } from '../../meetings/track-events.ts';
import type { CallerIdNumber } from '../../telephony/caller-ids.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { callPhone, connectInService } from './connect-source.ts';
import { type HeldMeeting, heldMeeting } from './held-meeting.ts';
import { attachMeetingBot, connectConferenceCall } from './meeting-sources.ts';
import { recordMeeting } from './record-meeting.ts';
import { whileSignedIn } from './send-rest.ts';
import { uploadRecording } from './upload-recording.ts';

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
    uploadSource: (file: File, signal: AbortSignal, onProgress?: (share: number) => void) =>
      whileSignedIn(() => uploadRecording(held, file, signal, onProgress)),
  };
}
