import { BufferTarget } from 'mediabunny';
import { beside, recordingThreads } from '../server/beside.ts';
import { copyStretch, DECODED } from './cut-recording.ts';
import { openFile } from './join-files.ts';

const { readGrowing } = beside<typeof import('./read-growing.ts')>(
  new URL('./read-growing.ts', import.meta.url),
  recordingThreads,
);

/** File to which sound is still added. */
interface GrowingFile {
  size(): Promise<number>;
  readPart(start: number, end: number): Promise<Uint8Array>;
}

/** Recording that still grows. Its seconds are those that it will have in the finished file. */
export class GrowingRecording {
  /** Place from which on it is read: bytes and seconds before it, and the beginning of the recorder's file. */
  #start = { bytes: 0, seconds: 0, head: new Uint8Array() };
  /** Bytes that had arrived when it was read last. */
  size = 0;

  /** Reads what has arrived. Undefined when nothing has come since the last time, unless that was all. */
  async read(file: GrowingFile, isWhole = false) {
    const size = await file.size();
    if (size <= this.size && !isWhole) return undefined;
    this.size = size;
    const parts = [this.#start.head, await file.readPart(this.#start.bytes, size)];
    const rest = await readGrowing(Buffer.concat(parts));
    if (!rest) return undefined;
    const { bytes, seconds, head } = this.#start;
    const { middle } = rest;
    return {
      duration: seconds + rest.duration,
      isGrowing: !isWhole,
      cut: async (from: number, to: number) => {
        const target = new BufferTarget();
        const stretch = { from: from - seconds, to: to - seconds, sides: rest.sides };
        const piece = await copyStretch(openFile(rest.file), stretch, () => target, DECODED);
        if (!piece) return undefined;
        const end = piece.to === stretch.to ? to : seconds + piece.to;
        return { ...piece, to: end, bytes: new Uint8Array(target.buffer!) };
      },
      /** Leaves out the next time what was heard up to a second. */
      leaveBehind: (second: number) => {
        if (seconds + middle.seconds > second) return;
        this.#start = {
          bytes: bytes - head.length + middle.bytes,
          seconds: seconds + middle.seconds,
          head: middle.head,
        };
      },
    };
  }
}
