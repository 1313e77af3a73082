import { promisify } from 'node:util';
import { constants, zstdCompress, zstdDecompress } from 'node:zlib';

const compress = promisify(zstdCompress);
const decompress = promisify(zstdDecompress);

/** Bytes that are compared at once. */
const PIECE = 2 ** 20;

/** Bytes of the other file, before and after those that are like a piece, in which it may find more. */
const AROUND = 2 ** 18;

/** A piece with all that it is compared with lies within one window, and each place in that has its own entry. */
const SETTINGS = {
  [constants.ZSTD_c_windowLog]: 21,
  [constants.ZSTD_c_hashLog]: 20,
  [constants.ZSTD_c_chainLog]: 20,
};

/** Pieces of a file, each by what another file has from a place to another, and by what it hasn't. */
export type Difference = { from: number; to: number; rest: string }[];

/** Bytes by which a place is found, and how many of a piece's places are looked for. */
const [MARK, MARKS] = [16, 16];

/** Place in the other file at which most of a piece begins, near the one at which it should. */
function locate(piece: Buffer, other: Buffer, expected: number): number {
  const start = Math.max(0, expected - 2 * PIECE);
  const around = other.subarray(start, expected + 3 * PIECE);
  for (let place = 0; place < piece.length; place += PIECE / MARKS) {
    const found = around.indexOf(piece.subarray(place, place + MARK));
    if (found >= 0) return start + found - place;
  }
  return expected;
}

/**
 * Tells a file by another one that holds the same sound and pictures in nearly the same order, from `expected` on. Little is
 * left then. Undefined where more than a quarter is.
 */
export async function findDifference(
  file: Buffer,
  other: Buffer,
  expected: number,
): Promise<Difference | undefined> {
  const difference: Difference = [];
  let [place, size] = [expected, 0];
  for (let start = 0; start < file.length; start += PIECE) {
    const piece = file.subarray(start, start + PIECE);
    place = locate(piece, other, place);
    const from = Math.max(0, Math.min(place, other.length) - AROUND);
    const to = Math.min(other.length, Math.max(0, place) + piece.length + AROUND);
    const rest = await compress(piece, { dictionary: other.subarray(from, to), params: SETTINGS });
    difference.push({ from, to, rest: rest.toString('base64') });
    size += rest.length;
    if (size > file.length / 4) return undefined;
    place += piece.length;
  }
  return difference;
}

/** Makes the file again, piece by piece. */
export async function* addDifference(other: Buffer, difference: Difference): AsyncGenerator<Buffer> {
  for (const { from, to, rest } of difference) {
    yield await decompress(Buffer.from(rest, 'base64'), { dictionary: other.subarray(from, to) });
  }
}
