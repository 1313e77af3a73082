import { createVolumeReporter } from '../../audio/level-meter.ts';
import { createRecorder } from '../../audio/recorder.ts';
import {
  type AudioCapture,
  formatMicrophoneProblem,
  getAudioStream,
  NoSystemAudio,
} from '../../audio/streams.ts';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { isRefused } from '../../core/api/errors.ts';
import { desktopBridge } from '../../core/desktop-bridge.ts';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { queryClient } from '../../core/query-client.ts';
import { meetingStatusKey } from '../../meetings/meetings.ts';
import { Logger } from '../../ui/logger.ts';
import type { HeldMeeting } from './held-meeting.ts';
import { sourceLevel } from './held-state.ts';
import { holdRecorder, RecordedElsewhere } from './microphone/recorder-lock.ts';
import { PIECE_MS } from './microphone/recording-upload.ts';

const NO_SYSTEM_AUDIO =
  "Your computer's sound can't be recorded. Please allow Noterra to record the screen and system audio in your computer's settings, and try again.";
const NO_SOUND = "No sound is coming from your microphone. Please check that it isn't muted.";
const NOTHING_RECORDED =
  'Your browser records nothing of this meeting. Please end the recording and begin it again, or use another browser.';
const OTHER_MICROPHONE = 'Your microphone was disconnected. The recording goes on with another one.';

function formatStartError(error: unknown): string {
  if (error instanceof RecordedElsewhere) return 'This meeting is already being recorded in another tab.';
  if (error instanceof NoSystemAudio) return NO_SYSTEM_AUDIO;
  // The meeting has ended meanwhile, or is closed to the member.
  if (isRefused(error)) return formatErrorMessage(error);
  return formatMicrophoneProblem(error) ?? 'An unexpected error has occured. We could not start recording.';
}

function tellFailure({ showAlert }: HeldMeeting, error: unknown): void {
  Logger.error('The recording did not start:', error);
  showAlert(formatStartError(error), 'error');
}

/** Number of recorded pieces after which the page asks whether the meeting still goes on. */
const PIECES_PER_LOOK = 5;

const SILENT_MS = 60_000;

/** Calls back once for each long silence. Without a level, silence can't be told from speech. */
function watchForSilence(onSilent: () => void): () => void {
  const start = performance.now();
  let toldFor = -1;
  const timer = setInterval(() => {
    const { heard, reported } = sourceLevel.times;
    const silentSince = Math.max(heard, start);
    if (reported - silentSince < SILENT_MS || toldFor === silentSince) return;
    toldFor = silentSince;
    onSilent();
  }, 5000);
  return () => clearInterval(timer);
}

/**
 * Records the microphone, and in the desktop form the computer's sound, into the meeting's upload. Returns the function
 * that ends the recording and settles once its last piece is kept.
 */
function startRecorder(held: HeldMeeting, capture: AudioCapture): () => Promise<void> {
  const { upload, showAlert } = held;
  const tellNothing = () => showAlert(NOTHING_RECORDED, 'error');
  const keep = upload.addRun();
  let pieces = 0;
  const takePiece = (piece: Blob) => {
    pieces++;
    // Nobody is to talk on after a colleague has ended the meeting. Pieces come on time in a hidden window, too.
    if (pieces % PIECES_PER_LOOK === 0) {
      void queryClient.invalidateQueries({ queryKey: meetingStatusKey(held) }, { cancelRefetch: false });
    }
    return keep(piece);
  };
  const recorder = createRecorder(capture.recording, PIECE_MS, takePiece, capture.release, tellNothing);
  recorder.start();
  // The window stays open and awake meanwhile, and the desktop's tray offers to stop.
  const endWork = beginWorkHere();
  desktopBridge?.onRecordingStatus('in-progress');
  const meter = createVolumeReporter(capture.metering, sourceLevel.report);
  // The recording goes on without a level.
  meter.start().catch(() => {});
  const endWatch = watchForSilence(() => showAlert(NO_SOUND, 'warning'));
  const [microphone] = capture.metering.getAudioTracks();
  const goOnWithAnother = async () => {
    if (await connectMicrophone(held)) showAlert(OTHER_MICROPHONE, 'warning');
  };
  microphone?.addEventListener('ended', goOnWithAnother);
  return async () => {
    endWatch();
    microphone?.removeEventListener('ended', goOnWithAnother);
    await recorder.finish().catch(Logger.error);
    meter.finish();
    desktopBridge?.onRecordingStatus('idle');
    endWork();
    void upload.keepSending();
  };
}

/** Returns whether the microphone is recorded now; a failure is told to the member. */
async function connectMicrophone(held: HeldMeeting): Promise<boolean> {
  try {
    await held.connect('local', async ({ isGivenUp, onConnected }) => {
      const capture = await getAudioStream();
      let letGo = () => {};
      try {
        // The browser may have asked for the microphone until after the member gave up and tried again.
        if (!isGivenUp()) letGo = await holdRecorder(held.meetingId);
        if (isGivenUp()) throw new Error('The member has given up.');
        const end = startRecorder(held, capture);
        onConnected();
        return () => end().finally(letGo);
      } catch (error) {
        capture.release();
        letGo();
        throw error;
      }
    });
  } catch (error) {
    tellFailure(held, error);
  }
  return held.isRecorded;
}

/** Records the microphone into a meeting, in place of what feeds it. A failure is told to the member. */
export async function recordMeeting(held: HeldMeeting): Promise<void> {
  if (!(await connectMicrophone(held))) return;
  try {
    // The service is asked only once sound is recorded, so that nobody waits for it. Its refusal ends the recording.
    await held.upload.open();
  } catch (error) {
    if (!held.isRecorded) return;
    void held.disconnect();
    tellFailure(held, error);
    // A colleague may have ended the meeting just now.
    void queryClient.invalidateQueries({ queryKey: meetingStatusKey(held) });
  }
}
