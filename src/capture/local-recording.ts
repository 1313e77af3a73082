import { Logger } from '../ui/logger.ts';
import { reportLevel } from './audio-level.ts';
import { getAudioStream } from './audio-streams.ts';
import { createVolumeReporter } from './level-meter.ts';
import { createRecorder } from './recorder.ts';
import { PIECE_MS, type RecordingUpload } from './recording-upload.ts';

/**
 * Records the microphone, in the desktop form with the computer's sound, into a meeting's upload. Gives the
 * function that ends it; that settles once the last piece is on its way.
 */
export async function startLocalRecording(
  upload: RecordingUpload,
  onMicrophoneLost: () => void,
): Promise<() => Promise<void>> {
  const capture = await getAudioStream();
  const meter = createVolumeReporter(capture.metering, reportLevel);
  const recorder = createRecorder(capture.recording, PIECE_MS, upload.addRun(), capture.release);
  try {
    recorder.start();
  } catch (error) {
    capture.release();
    throw error;
  }
  // Without a level the recording is still worth having.
  meter.start().catch(() => {});

  const [microphone] = capture.metering.getAudioTracks();
  microphone?.addEventListener('ended', onMicrophoneLost);
  return async () => {
    microphone?.removeEventListener('ended', onMicrophoneLost);
    await recorder.finish().catch(Logger.error);
    meter.finish();
  };
}
