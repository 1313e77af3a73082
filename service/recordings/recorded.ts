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
  let size = 0;
  const starts = parts.map((part) => {
    size += part.size;
    return size - part.size;
  });
  /** Last part that begins before a place, or there. */
  const findPart = (place: number) => {
    let [first, last] = [0, parts.length - 1];
    while (first < last) {
      const middle = Math.ceil((first + last) / 2);
      if (starts[middle]! <= place) first = middle;
      else last = middle - 1;
    }
    return first;
  };
  return {
    size,
    read(start, end) {
      const found: Buffer[] = [];
      for (let index = findPart(start); index < parts.length && starts[index]! < end; index++) {
        const [part, from] = [parts[index]!, starts[index]!];
        if (start < from + part.size)
          found.push(part.read(Math.max(start - from, 0), Math.min(end - from, part.size)));
      }
      return Buffer.concat(found);
    },
  };
}
