import { createVolumeReporter } from '../../../audio/level-meter.ts';
import { createRecorder } from '../../../audio/recorder.ts';
import { getAudioStream } from '../../../audio/streams.ts';
import { Logger } from '../../../ui/logger.ts';
import { sourceLevel } from '../source-level.ts';
import { PIECE_MS, type RecordingUpload } from './recording-upload.ts';

const SILENT_MS = 60_000;

interface MicrophoneEvents {
  /** Called when the microphone is disconnected. */
  onLost: () => void;
  /** Called after a minute without any sound, as from a microphone that is switched off. */
  onSilent: () => void;
  /** Called when the browser records nothing, whatever is said. */
  onNothing: () => void;
}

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

export class RecordedElsewhere extends Error {}

/** Tries for the lock, since a reloaded page or the microphone before this one may need a moment to let go. */
const TRIES = 6;
const PAUSE_MS = 200;

/** Returns the function that releases the lock; none while another tab holds it. */
const tryToHold = (meetingId: string) =>
  new Promise<(() => void) | undefined>((resolve, reject) => {
    const hold = (lock: Lock | null) =>
      lock ? new Promise<void>((release) => resolve(release)) : resolve(undefined);
    navigator.locks.request(`record ${meetingId}`, { ifAvailable: true }, hold).catch(reject);
  });

/** Lets one tab at a time record a meeting. Returns the function that lets go; rejects while another tab records. */
export async function holdRecorder(meetingId: string): Promise<() => void> {
  // The browser says whether the lock is free. A time limit would fail on a busy computer.
  for (let tries = 0; tries < TRIES; tries++) {
    if (tries > 0) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    const release = await tryToHold(meetingId);
    if (release) return release;
  }
  throw new RecordedElsewhere();
}

/**
 * Records the microphone, and in the desktop form the computer's sound, into a meeting's upload. Returns the function
 * that ends the recording and settles once its last piece is kept. Nothing is recorded if the member gave up while
 * the microphone was being opened.
 */
export async function startLocalRecording(
  upload: RecordingUpload,
  isGivenUp: () => boolean,
  { onLost, onSilent, onNothing }: MicrophoneEvents,
): Promise<() => Promise<void>> {
  const capture = await getAudioStream();
  if (isGivenUp()) {
    capture.release();
    return async () => {};
  }
  const meter = createVolumeReporter(capture.metering, sourceLevel.report);
  const recorder = createRecorder(capture.recording, PIECE_MS, upload.addRun(), capture.release, onNothing);
  try {
    recorder.start();
  } catch (error) {
    capture.release();
    throw error;
  }
  // The recording goes on without a level.
  meter.start().catch(() => {});

  const endWatch = watchForSilence(onSilent);
  const [microphone] = capture.metering.getAudioTracks();
  microphone?.addEventListener('ended', onLost);
  return async () => {
    endWatch();
    microphone?.removeEventListener('ended', onLost);
    await recorder.finish().catch(Logger.error);
    meter.finish();
    void upload.keepSending();
  };
}
