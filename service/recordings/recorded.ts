import { closeSync, openSync, readSync } from 'node:fs';
import type { StoredFile } from '../server/files.ts';

/** Recorded bytes, in memory or on the disk. */
export type Recorded = Uint8Array | StoredFile;

/** Recorded bytes that are read in pieces, since there may be more of them than memory. */
export interface Pieces {
  size: number;
  read(start: number, end: number): Buffer;
}

function readFrom(place: string, start: number, end: number): Buffer {
  const bytes = Buffer.allocUnsafeSlow(end - start);
  const file = openSync(place, 'r');
  try {
    let size = 0;
    while (size < bytes.length) {
      const count = readSync(file, bytes, size, bytes.length - size, start + size);
      if (count === 0) break;
      size += count;
    }
    return bytes.subarray(0, size);
  } finally {
    closeSync(file);
  }
}

export function piecesOf(recorded: Recorded): Pieces {
  if (!(recorded instanceof Uint8Array)) {
    const { place, size } = recorded;
    return { size, read: (start, end) => readFrom(place, start, Math.min(end, size)) };
  }
  const bytes = Buffer.from(recorded.buffer, recorded.byteOffset, recorded.length);
  return { size: bytes.length, read: (start, end) => bytes.subarray(start, end) };
}

/** Pieces from one place to another. */
export const cutPieces = (whole: Pieces, from: number, to = whole.size): Pieces => ({
  size: to - from,
  read: (start, end) => whole.read(from + start, Math.min(from + end, to)),
});

/** Pieces one after the other. */
export function joinPieces(parts: Pieces[]): Pieces {
  const [only] = parts;
  if (only && parts.length === 1) return only;
  return {
    size: parts.reduce((sum, { size }) => sum + size, 0),
    read(start, end) {
      const found: Buffer[] = [];
      let from = 0;
      for (const part of parts) {
        const to = from + part.size;
        if (start < to && end > from)
          found.push(part.read(Math.max(start - from, 0), Math.min(end, to) - from));
        from = to;
      }
      return Buffer.concat(found);
    },
  };
}
