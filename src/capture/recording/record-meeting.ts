import { formatMicrophoneProblem, NoSystemAudio } from '../../audio/streams.ts';
import { queryClient } from '../../core/query-client.ts';
import { meetingStatusKey } from '../../meetings/meetings.ts';
import { Logger } from '../../ui/logger.ts';
import { type Attempt, connect, disconnect } from './active-source.ts';
import type { HeldMeeting } from './meeting-sources.ts';
import { holdRecorder, RecordedElsewhere, startLocalRecording } from './microphone/local-recording.ts';
import { uploadOf } from './microphone/recording-upload.ts';

const NO_SYSTEM_AUDIO =
  "Your computer's sound can't be recorded. Please allow Noterra to record the screen and system audio in your computer's settings, and try again.";
const NO_SOUND = "No sound is coming from your microphone. Please check that it isn't muted.";
const NOTHING_RECORDED =
  'Your browser records nothing of this meeting. Please end the recording and begin it again, or use another browser.';
const OTHER_MICROPHONE = 'Your microphone was disconnected. The recording goes on with another one.';

function formatStartError(error: unknown): string {
  if (error instanceof RecordedElsewhere) return 'This meeting is already being recorded in another tab.';
  if (error instanceof NoSystemAudio) return NO_SYSTEM_AUDIO;
  return formatMicrophoneProblem(error) ?? 'An unexpected error has occured. We could not start recording.';
}

/**
 * Records the microphone into a meeting, in place of the active source. Returns whether the recording has begun; a
 * failure is told to the member.
 */
export async function recordMeeting({ teamId, meetingId, showAlert }: HeldMeeting): Promise<boolean> {
  const upload = uploadOf(teamId, meetingId);
  upload.tellBy(showAlert);
  const tellFailure = (error: unknown) => {
    Logger.error('The recording did not start:', error);
    showAlert(formatStartError(error), 'error');
  };

  /** Asks the service only once sound is recorded, so that nobody waits for it. Its refusal ends the recording. */
  const openUpload = ({ isGivenUp }: Attempt) =>
    upload.open().catch((error) => {
      if (isGivenUp()) return;
      void disconnect();
      tellFailure(error);
      // A colleague may have ended the meeting just now.
      void queryClient.invalidateQueries({ queryKey: meetingStatusKey({ teamId, meetingId }) });
    });

  const record = async ({ isGivenUp, setStatus }: Attempt) => {
    const letGo = await holdRecorder(meetingId);
    try {
      const end = await startLocalRecording(upload, isGivenUp, {
        onLost: goOnWithAnother,
        onSilent: () => showAlert(NO_SOUND, 'warning'),
        onNothing: () => showAlert(NOTHING_RECORDED, 'error'),
      });
      setStatus('connected');
      return () => end().finally(letGo);
    } catch (error) {
      letGo();
      throw error;
    }
  };

  const start = async (begin: typeof record) => {
    try {
      await connect('local', teamId, meetingId, begin);
      return true;
    } catch (error) {
      tellFailure(error);
      return false;
    }
  };
  const goOnWithAnother = async () => {
    if (await start(record)) showAlert(OTHER_MICROPHONE, 'warning');
  };

  return start(async (attempt) => {
    const end = await record(attempt);
    if (!attempt.isGivenUp()) void openUpload(attempt);
    return end;
  });
}
