import { useMemo } from 'react';
import { askForMicrophone, NoSystemAudio } from '../../audio/streams.ts';
import { useAccountContext } from '../../core/account.tsx';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { queryClient } from '../../core/query-client.ts';
import type { Account } from '../../core/records.ts';
import { disconnectActiveSource } from '../../meetings/meetings.ts';
import { useCaptureEvent, withTracking } from '../../meetings/track-events.ts';
import { readPreference } from '../../preferences/member-preferences.ts';
import { type CallerIdNumber, refreshCallerIds } from '../../telephony/caller-ids.ts';
import { formatCallProblem } from '../../telephony/calls.ts';
import { type CallEvents, followCall, placeCall } from '../../telephony/phone-calls.ts';
import { type ShowAlert, useAlertContext } from '../../ui/alerts.tsx';
import { Logger } from '../../ui/logger.ts';
import { formatPhoneNumber } from '../../ui/phone-numbers.ts';
import { type Attempt, adopt, connect, disconnect, useActiveCallSource } from './active-source.ts';
import {
  attachMeetingBot,
  type CallSource,
  connectConferenceCall,
  getUploadSourceUrl,
} from './meeting-sources.ts';
import { storeFile } from './microphone/blob-storage.ts';
import { holdRecorder, RecordedElsewhere, startLocalRecording } from './microphone/local-recording.ts';
import { formatEndError, formatUploadError, isFileRefused, uploadOf } from './microphone/recording-upload.ts';
import { sourceLevel } from './source-level.ts';

const NO_PERMISSION = 'Microphone permissions have not been allowed';
const NO_SYSTEM_AUDIO =
  "Your computer's sound can't be recorded. Please allow Noterra to record the screen and system audio in your computer's settings, and try again.";

/** Whether a number is called with the member's own number or one that the service sold. */
const getCallType = ({ type }: CallerIdNumber) => (type === 'native' ? 'voip_number' : 'caller_id');

const callEvents = ({ setStatus, onEnded }: Attempt): CallEvents => ({
  onConnected: () => setStatus('connected'),
  onEnded,
  onLevel: sourceLevel.report,
});

/** Why the microphone can't be recorded, in words for people. */
function formatStartError(error: unknown): string {
  if (error instanceof RecordedElsewhere) return 'This meeting is already being recorded in another tab.';
  if (error instanceof NoSystemAudio) return NO_SYSTEM_AUDIO;
  const name = error instanceof Error ? error.name : '';
  if (name === 'NotAllowedError') return NO_PERMISSION;
  return 'An unexpected error has occured. We could not start recording.';
}

/** Records from the first moment. What the service says to it comes later, and may end it. */
async function recordHere(
  teamId: string,
  meetingId: string,
  showAlert: ShowAlert,
  isGoingOn = false,
): Promise<boolean> {
  const tellFailure = (error: unknown) => {
    Logger.error('The recording did not start:', error);
    showAlert(formatStartError(error), 'error');
  };
  const goOnWithAnother = async () => {
    if (!(await recordHere(teamId, meetingId, showAlert, true))) return;
    showAlert('Your microphone was disconnected. The recording goes on with another one.', 'warning');
  };
  try {
    await connect('local', teamId, meetingId, async ({ isGivenUp, setStatus }) => {
      const release = await holdRecorder(meetingId);
      try {
        const upload = uploadOf(teamId, meetingId);
        upload.tellBy(showAlert);
        const end = await startLocalRecording(upload, isGivenUp, {
          onLost: goOnWithAnother,
          onSilent: () =>
            showAlert(
              "No sound is coming from your microphone. Please check that it isn't muted.",
              'warning',
            ),
        });
        setStatus('connected');
        if (!isGoingOn && !isGivenUp()) {
          upload.open().catch((error) => {
            if (isGivenUp()) return;
            void disconnect();
            tellFailure(error);
            // Others may have ended the meeting just now.
            void queryClient.invalidateQueries({ queryKey: ['meeting-status', teamId, meetingId] });
          });
        }
        return () => end().finally(release);
      } catch (error) {
        release();
        throw error;
      }
    });
    return true;
  } catch (error) {
    tellFailure(error);
    return false;
  }
}

/** Connects sources to a meeting and reports what fails; one source at a time for the whole application. */
export function useCallSources(teamId: string, meetingId: string) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const capture = useCaptureEvent();
  const active = useActiveCallSource();
  const isOurs = active.meetingId === meetingId;

  const actions = useMemo(() => {
    const detach = () => disconnectActiveSource(teamId, meetingId);

    /** Has the service connect a source that goes on without this window. */
    const connectInService = async (source: CallSource, attach: () => Promise<unknown>) => {
      try {
        await connect(source, teamId, meetingId, async ({ setStatus }) => {
          await attach();
          setStatus('connected');
          return detach;
        });
      } catch (error) {
        Logger.error(error);
        showAlert((error as Error).message, 'error');
      }
    };

    /** Tells whether it came to a call. */
    const connectPhone = async (
      callerId: CallerIdNumber,
      phoneNumber: string,
      calledMeetingId: string,
      _hasLinkedContact: boolean,
    ): Promise<boolean> => {
      if (!account) return false;
      if (!(await askForMicrophone())) {
        showAlert(NO_PERMISSION, 'error');
        return false;
      }
      const accountId = account.$id;
      try {
        await connect('phone', teamId, calledMeetingId, async (attempt) => {
          const setting = await readPreference(queryClient, 'recordFromStart', { teamId, accountId }).catch(
            () => undefined,
          );
          const recordFromStart = setting === true;
          const events = callEvents(attempt);
          return placeCall(
            { accountId, teamId, meetingId: calledMeetingId, callerId, phoneNumber, recordFromStart },
            {
              ...events,
              onEnded: (how) => {
                events.onEnded(how);
                if (how === 'unanswered') {
                  showAlert(`${formatPhoneNumber(phoneNumber)} did not answer.`, 'info');
                }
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
    };

    return {
      disconnect,
      /** Records the microphone into the meeting. */
      connectLocal: () => recordHere(teamId, meetingId, showAlert),
      connectBot: ({ name }: Pick<Account, 'name'>, joinUrl: string, finishOnTermination: boolean) =>
        connectInService('bots', () =>
          attachMeetingBot(teamId, meetingId, {
            joinUrl,
            botName: `${name}'s Duzorodud`,
            finishOnTermination,
          }),
        ),
      connectConference: (phoneNumberId: string) =>
        connectInService('conference', () => connectConferenceCall(teamId, meetingId, phoneNumberId)),
      connectPhone: withTracking(connectPhone, capture, {
        event: 'voip_call_initiated',
        getProps: (callerId, _number, _meetingId, hasLinkedContact) => ({
          teamId,
          callType: getCallType(callerId),
          hasLinkedContact,
        }),
      }),
      /** Takes over what was feeding the meeting before this screen opened. */
      setRecoveredConnectedCall: (source: CallSource) =>
        adopt(source, teamId, meetingId, (attempt) => {
          const hangUp = source === 'phone' ? followCall(meetingId, callEvents(attempt)) : undefined;
          return async () => {
            await hangUp?.().catch(Logger.error);
            await detach();
          };
        }),
      /**
       * Stores a file as the meeting's recording. Fails, once the member was told, when it isn't stored; a file
       * that the service refuses and an upload that was given up are left to the caller.
       */
      uploadSource: async (file: File, signal: AbortSignal, onProgress?: (share: number) => void) => {
        let address: string;
        try {
          address = await getUploadSourceUrl(teamId, meetingId, 'upload', false, file.type);
        } catch (error) {
          Logger.error(error);
          if (!isFileRefused(error)) {
            showAlert('An unexpected error has occured. We could not upload your data.', 'error');
          }
          throw error;
        }
        const endWork = beginWorkHere();
        try {
          signal.throwIfAborted();
          await storeFile(address, file, signal, onProgress);
        } catch (error) {
          if (signal.aborted || isFileRefused(error)) throw error;
          Logger.error(error);
          showAlert(formatUploadError(error), 'error');
          throw error;
        } finally {
          endWork();
        }
      },
      /** Sends the rest with as many tries as it takes, unless the service refuses it. */
      keepSending: () => uploadOf(teamId, meetingId).keepSending(),
      /** Settles once all that was recorded is in storage. Fails, once the member was told, when it can't be now. */
      finishUpload: async () => {
        try {
          await uploadOf(teamId, meetingId).finish();
        } catch (error) {
          Logger.error(error);
          showAlert(formatEndError(error), 'error');
          throw error;
        }
      },
    };
  }, [teamId, meetingId, account, showAlert, capture]);

  return {
    ...actions,
    callStatus: isOurs ? active.status : ('inactive' as const),
    callSource: isOurs ? active.source : undefined,
  };
}
