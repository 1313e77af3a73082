import { Logger } from '../ui/logger.ts';
import { hasSides } from './open-sides.ts';
import { markSides } from './sides.ts';

interface Recorder {
  start(): void;
  /** Ends the current run; its last piece follows later. Another start begins a new file. */
  stop(): void;
  /** Ends the run, its stream and the capture. Settles once the last piece has been handed over. */
  finish(): Promise<void>;
}

const FORMATS = ['audio/webm', 'audio/mp4'];

/** Bits per second: more than speech needs, and two hours are only 58 MB. */
const BITS_PER_SECOND = 64_000;

/**
 * Seconds for which a recorder may hand over nothing, as right after its start. They are counted rather than measured:
 * after a computer's sleep, or while it's busy, the pieces come later than the clock says.
 */
const LONGEST_NOTHING = 10;

/** First piece of a stream's recording, which says whether there are two sides. */
async function markBeginning(beginning: Blob, stream: MediaStream): Promise<Blob> {
  if (!hasSides(stream)) return beginning;
  const bytes = new Uint8Array(await beginning.arrayBuffer());
  markSides(bytes);
  return new Blob([bytes], { type: beginning.type });
}

/**
 * Records a stream in pieces, one every `chunkTime` milliseconds. The pieces of one run, joined in their
 * order, are one file; only the first begins it.
 */
export function createRecorder(
  stream: MediaStream,
  chunkTime: number,
  onDataAvailable: (piece: Blob) => Promise<unknown>,
  onDestroy?: () => void,
  /** Called when the browser's recorder has failed, ended by itself, or handed over nothing for some seconds. */
  onFailure?: () => void,
): Recorder {
  let run: MediaRecorder | undefined;
  let handedOver: Promise<unknown> = Promise.resolve();
  // Settles with the "stop" event of the last run, until which its last piece is still on its way.
  let ended: Promise<unknown> = Promise.resolve();

  const stop = () => {
    if (run?.state !== 'inactive') run?.stop();
    run = undefined;
  };

  return {
    start() {
      if (run && run.state !== 'inactive') return;
      const mimeType = FORMATS.find((format) => MediaRecorder.isTypeSupported(format)) ?? FORMATS[0];
      const started = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: BITS_PER_SECOND });
      let piece: Promise<Blob> | undefined;
      let secondsOfNothing = 0;
      const fail = () => {
        clearInterval(watch);
        if (run === started) onFailure?.();
      };
      started.addEventListener('dataavailable', ({ data }) => {
        if (data.size === 0) return;
        secondsOfNothing = 0;
        piece = piece ? piece.then(() => data) : markBeginning(data, stream);
        handedOver = Promise.all([handedOver, piece.then(onDataAvailable).catch(Logger.error)]);
      });
      const previous = ended;
      ended = new Promise((resolve) => {
        for (const end of ['error', 'stop']) {
          started.addEventListener(end, () => {
            fail();
            resolve(Promise.all([previous, handedOver]));
          });
        }
      });
      // The browser itself cuts the pieces; a timer of the page would be held back in a hidden window.
      started.start(chunkTime);
      run = started;
      const watch = setInterval(() => {
        if (++secondsOfNothing === LONGEST_NOTHING) fail();
      }, 1000);
    },
    stop,
    async finish() {
      stop();
      await ended;
      for (const track of stream.getTracks()) track.stop();
      onDestroy?.();
    },
  };
}
