import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';
import { AudioLevel } from './level.ts';
import { createVolumeReporter } from './level-meter.ts';
import { createRecorder } from './recorder.ts';
import { findMicrophoneProblem, getAudioStream, OUTPUT_DEVICE_KEY } from './streams.ts';

interface TestState {
  stage: 'idle' | 'recording' | 'playing';
  secondsLeft: number;
}

const IDLE: TestState = { stage: 'idle', secondsLeft: 0 };

/** Plays a recording through the chosen speaker, or through the default one if that fails. */
async function play(recorded: Blob): Promise<HTMLAudioElement> {
  const audio = new Audio(URL.createObjectURL(recorded));
  const speaker = getLocalStorage(OUTPUT_DEVICE_KEY, 'default');
  await audio.setSinkId?.(speaker === 'default' ? '' : speaker).catch(Logger.warn);
  await audio.play();
  return audio;
}

/** Test that records the member for some seconds and plays it back. */
export class MicrophoneTest {
  static readonly SECONDS = 15;

  readonly level = new AudioLevel();
  state = IDLE;
  /** Ends the recording of the running test and gives what was recorded. */
  #endRecording?: () => Promise<Blob>;
  #playback?: HTMLAudioElement;
  /** Identity of the running test, so that late steps of an earlier one change nothing. */
  #mark?: object;
  #listeners = new Set<() => void>();
  #report: (text: string) => void;

  /** `report` shows the member why a test did not start. */
  constructor(report: (text: string) => void) {
    this.#report = report;
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  };

  #change(state: TestState): void {
    this.state = state;
    for (const listener of this.#listeners) listener();
  }

  start = async (): Promise<void> => {
    if (this.#mark) return;
    const mark = {};
    this.#mark = mark;
    try {
      const problem = await findMicrophoneProblem();
      if (problem) {
        this.#mark = undefined;
        return this.#report(problem);
      }
      const endRecording = await this.#record();
      if (this.#mark !== mark) return void endRecording();
      this.#endRecording = endRecording;
      this.#change({ stage: 'recording', secondsLeft: MicrophoneTest.SECONDS });
    } catch (error) {
      Logger.error(error);
      this.#mark = undefined;
      this.#report('Error during microphone testing. Please try again.');
    }
  };

  async #record(): Promise<() => Promise<Blob>> {
    const capture = await getAudioStream();
    const pieces: Blob[] = [];
    const recorder = createRecorder(
      capture.recording,
      MicrophoneTest.SECONDS * 1000,
      async (piece) => pieces.push(piece),
      capture.release,
    );
    const meter = createVolumeReporter(capture.metering, this.level.report);
    try {
      recorder.start();
      await meter.start();
    } catch (error) {
      capture.release();
      throw error;
    }
    const countdown = setInterval(() => {
      const secondsLeft = this.state.secondsLeft - 1;
      if (secondsLeft < 1) void this.finishRecording();
      else this.#change({ stage: 'recording', secondsLeft });
    }, 1000);
    return async () => {
      clearInterval(countdown);
      await recorder.finish();
      meter.finish();
      return new Blob(pieces, { type: pieces[0]?.type });
    };
  }

  /** Ends the recording and plays it back. */
  finishRecording = async (): Promise<void> => {
    const mark = this.#mark;
    const endRecording = this.#endRecording;
    if (!endRecording) return;
    this.#endRecording = undefined;
    try {
      const recorded = await endRecording();
      if (this.#mark !== mark) return;
      this.#change({ stage: 'playing', secondsLeft: 0 });
      const playback = await play(recorded);
      if (this.#mark !== mark) return playback.pause();
      this.#playback = playback;
      playback.addEventListener('ended', this.cancel);
    } catch (error) {
      Logger.error('Error stopping recorder:', error);
      this.cancel();
    }
  };

  /** Ends the test at any stage, without further sounds or messages. */
  cancel = (): void => {
    this.#mark = undefined;
    void this.#endRecording?.().catch((error) => Logger.error('Error stopping recorder:', error));
    this.#endRecording = undefined;
    if (this.#playback) {
      this.#playback.pause();
      URL.revokeObjectURL(this.#playback.src);
      this.#playback = undefined;
    }
    if (this.state !== IDLE) this.#change(IDLE);
  };
}
