import { openSides } from '../../audio/open-sides.ts';
import { createRecorder } from '../../audio/recorder.ts';
import { getStoredEnvironment } from '../../core/environments.ts';

/** Length of a piece of the recording. A window that is closed during a call loses no more than this. */
const PIECE_MS = 1000;

/**
 * Other side of a call, played in the same window: its voice speaks once, when the call begins. It also records both sides,
 * as a calling network does.
 */
export class FarEnd {
  readonly #context = new AudioContext();
  readonly #spoken = this.#context.createMediaStreamDestination();
  /** Records both sides, which are silent while it is paused. */
  readonly #recorded = openSides(this.#context);
  readonly #voice = this.#load('/line/voice', this.#spoken, this.#recorded.others);
  #announcement?: HTMLAudioElement;
  readonly #keep: (piece: Blob) => Promise<void>;
  #recorder?: ReturnType<typeof createRecorder>;
  #isClosed = false;

  constructor(keep: (piece: Blob) => Promise<void>) {
    this.#keep = keep;
    // The announcement is loaded first.
    this.#voice.preload = 'none';
    void this.#context.resume();
  }

  get voice(): MediaStream {
    return this.#spoken.stream;
  }

  #load(path: string, ...outputs: AudioNode[]): HTMLAudioElement {
    const audio = new Audio();
    audio.crossOrigin = 'anonymous';
    audio.src = `${getStoredEnvironment().baseUrl}${path}`;
    const source = this.#context.createMediaElementSource(audio);
    for (const output of outputs) source.connect(output);
    return audio;
  }

  /** Lets the voice speak, or go on. */
  readonly #speak = () => {
    if (this.#isClosed || this.#voice.ended) return;
    // An announcement interrupts it.
    this.#voice.play().catch((error) => error.name === 'AbortError' || console.error(error));
  };

  /** Hears the member's microphone itself, without the announcement that the member's window may add to it. */
  hear(microphone: MediaStream): void {
    this.#context.createMediaStreamSource(microphone).connect(this.#recorded.member);
  }

  /** Goes on with another run once the browser has ended one. */
  readonly #recordAnew = () => {
    if (this.#isClosed) return;
    this.#recorder?.stop();
    this.#recorder?.start();
  };

  /** Records from now on, or pauses. The announcement is heard on this side alone, and nobody speaks here meanwhile. */
  record(isRecorded: boolean, announcement?: string): void {
    const { member, others, stream } = this.#recorded;
    for (const side of [member, others]) side.gain.value = isRecorded ? 1 : 0;
    if (isRecorded && !this.#recorder) {
      this.#recorder = createRecorder(stream, PIECE_MS, this.#keep, undefined, this.#recordAnew);
      this.#recorder.start();
    }
    if (!isRecorded || !announcement) {
      this.#speak();
      return;
    }
    this.#voice.pause();
    this.#announcement?.pause();
    this.#announcement = this.#load(announcement, others);
    for (const end of ['ended', 'error'])
      this.#announcement.addEventListener(end, this.#speak, { once: true });
    this.#announcement.addEventListener('playing', () => {
      this.#voice.preload = 'auto';
    });
    this.#announcement.play().catch(console.error);
  }

  /** Settles once the last piece of the recording has been kept. */
  async close(): Promise<void> {
    this.#isClosed = true;
    this.#voice.pause();
    await this.#recorder?.finish();
    await this.#context.close();
  }
}
