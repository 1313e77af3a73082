import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';
import { AudioLevel } from './level.ts';
import { createVolumeReporter } from './level-meter.ts';
import { createRecorder } from './recorder.ts';
import { getMicStream, INPUT_DEVICE_KEY } from './streams.ts';

/**
 * Records the microphone alone, without the computer's sound even in the desktop form. The returned function ends
 * that, releases the microphone and gives the whole recording as one file.
 */
export async function recordMicrophone(
  reportLevel: (level: number) => void = () => {},
): Promise<() => Promise<Blob>> {
  const microphone = await getMicStream(getLocalStorage(INPUT_DEVICE_KEY, 'default'));
  const pieces: Blob[] = [];
  const recorder = createRecorder(microphone, 1000, async (piece) => pieces.push(piece));
  const meter = createVolumeReporter(microphone, reportLevel);
  recorder.start();
  // A recording is as good without its level.
  void meter.start().catch(() => {});
  return async () => {
    await recorder.finish();
    meter.finish();
    return new Blob(pieces, { type: pieces[0]?.type });
  };
}

/** Recording of the microphone, one at a time, for a screen that can be left at any moment. */
export class MicrophoneRecording {
  readonly level = new AudioLevel();
  #opening?: ReturnType<typeof recordMicrophone>;

  start = async (): Promise<void> => {
    this.#opening = recordMicrophone(this.level.report);
    await this.#opening;
  };

  /** Ends the recording and gives it; undefined when it has ended already. */
  finish = async (): Promise<Blob | undefined> => {
    const opening = this.#opening;
    this.#opening = undefined;
    const end = await opening;
    return end?.();
  };

  cancel = (): void => void this.finish().catch(Logger.error);
}
