import { createRecorder } from '../../audio/recorder.ts';
import { getStoredEnvironment } from '../../core/environments.ts';

/** Length of a piece of the recording. A window that is closed during a call loses no more than this. */
const PIECE_MS = 1000;

/**
 * Other side of a call, played in the same window: its voice talks as long as the call lasts. It also records what both
 * sides hear, as a calling network does.
 */
export class FarEnd {
  readonly #context = new AudioContext();
  readonly #voice: HTMLAudioElement;
  readonly #spoken = this.#context.createMediaStreamDestination();
  readonly #recorded = this.#context.createMediaStreamDestination();
  /** Lets sound into the recording, which is silent while it is paused. */
  readonly #gate = this.#context.createGain();
  /** Chromium gives a call's sound to other readers only while an element plays it. */
  readonly #listener = new Audio();
  readonly #keep: (piece: Blob) => Promise<void>;
  #recorder?: ReturnType<typeof createRecorder>;
  #isClosed = false;

  constructor(keep: (piece: Blob) => Promise<void>) {
    this.#keep = keep;
    this.#gate.connect(this.#recorded);
    this.#voice = this.#play('/line/voice', this.#spoken, this.#gate);
    this.#voice.loop = true;
    this.#listener.muted = true;
    void this.#context.resume();
  }

  get voice(): MediaStream {
    return this.#spoken.stream;
  }

  #play(path: string, ...outputs: AudioNode[]): HTMLAudioElement {
    const audio = new Audio();
    audio.crossOrigin = 'anonymous';
    audio.src = `${getStoredEnvironment().baseUrl}${path}`;
    const source = this.#context.createMediaElementSource(audio);
    for (const output of outputs) source.connect(output);
    // An announcement interrupts the voice.
    audio.play().catch((error) => error.name === 'AbortError' || console.error(error));
    return audio;
  }

  hear(track: MediaStreamTrack): void {
    const stream = new MediaStream([track]);
    this.#listener.srcObject = stream;
    this.#listener.play().catch(console.error);
    this.#context.createMediaStreamSource(stream).connect(this.#gate);
  }

  /** Records from now on, or pauses. The announcement is heard on this side alone. */
  record(isRecorded: boolean, announcement?: string): void {
    this.#gate.gain.value = isRecorded ? 1 : 0;
    if (!isRecorded) return;
    if (!this.#recorder) {
      this.#recorder = createRecorder(this.#recorded.stream, PIECE_MS, this.#keep);
      this.#recorder.start();
    }
    if (!announcement) return;
    // Nobody talks while it is played.
    this.#voice.pause();
    const goOn = () => void (this.#isClosed || this.#voice.play().catch(console.error));
    const audio = this.#play(announcement, this.#gate);
    for (const end of ['ended', 'error']) audio.addEventListener(end, goOn, { once: true });
  }

  /** Settles once the last piece of the recording has been kept. */
  async close(): Promise<void> {
    this.#isClosed = true;
    this.#voice.pause();
    await this.#recorder?.finish();
    this.#listener.srcObject = null;
    await this.#context.close();
  }
}
