import { cutPieces, joinPieces, type Pieces } from './recorded.ts';

/** Beginnings of recorders' files: WebM with its version 1, MP4 with its brand. */
const BEGINNING = /^(?:.E\xdf\xa3.{1,8}B\x86\x81.B\xf7\x81|.{4}ftyp(?:iso|mp4|M4A))/s;

/** Bytes by which one is known. */
const KNOWN_BY = 24;

/** Marks that stand in them, and their places there. */
const MARKS = [
  ['\x1aE\xdf\xa3', 0],
  ['ftyp', 4],
] as const;

/** Bytes of a long recording that are looked through at once. */
const AT_ONCE = 8 * 1024 * 1024;

/** Places at which recorders' files begin. To look for the few marks first is much faster in a long recording. */
function findBeginnings(appended: Pieces): number[] {
  const starts: number[] = [];
  for (let from = 0; from < appended.size; from += AT_ONCE) {
    const piece = appended.read(from, from + AT_ONCE + KNOWN_BY);
    for (const [mark, place] of MARKS) {
      for (let at = piece.indexOf(mark, 0, 'latin1'); at >= 0; at = piece.indexOf(mark, at + 1, 'latin1')) {
        const start = at - place;
        const isWithin = start >= 0 && start < AT_ONCE;
        if (isWithin && BEGINNING.test(piece.toString('latin1', start, start + KNOWN_BY)))
          starts.push(from + start);
      }
    }
  }
  return starts.sort((a, b) => a - b);
}

/** Mark of a WebM cluster, which holds sound. */
export const FIRST_SOUND = '\x1fC\xb6u';

/** Most bytes before a recorder's first sound. */
const LONGEST_BEGINNING = 1024 * 1024;

/** Beginning of a recorder's file, up to its first sound. */
export function beginningOf(file: Pieces): Buffer {
  const start = file.read(0, Math.min(LONGEST_BEGINNING, file.size));
  return start.subarray(0, Math.max(start.indexOf(FIRST_SOUND, 0, 'latin1'), start.indexOf('moof') - 4, 0));
}

/** Most lengths that descriptions have in one recording. Those of real recorders hardly differ. */
const MOST_LENGTHS = 100;

/** Whether a recorder's beginning is like no other. Those of MP4 are all alike. */
const isOwn = (description: Buffer) => description.toString('latin1').startsWith(MARKS[0][0]);

/**
 * Splits appended sound into the recorders' files. An interrupted recording consists of several files; pieces of
 * two devices that recorded at once alternate. Each piece begins with its device's description. Only a device's first
 * piece continues with a whole cluster; the others go on wherever the one before them broke off.
 */
export function splitRecording(appended: Pieces): Pieces[] {
  const starts = findBeginnings(appended);
  // A file of another kind, such as a message that was left in Ogg.
  if (starts.length === 0 && appended.size > 0) return [appended];
  const recorders: Pieces[][] = [];
  // By their descriptions, and these by their lengths: of a part, it isn't known where its description ends.
  const known = new Map<number, Map<string, Pieces[]>>();
  for (const [count, start] of starts.entries()) {
    const part = cutPieces(appended, start, starts[count + 1]);
    const beginning = part.read(0, Math.min(Math.max(0, ...known.keys()), part.size)).toString('latin1');
    const length = [...known.keys()].find((one) => known.get(one)?.has(beginning.slice(0, one)));
    if (length !== undefined) {
      known.get(length)?.get(beginning.slice(0, length))?.push(cutPieces(part, length));
      continue;
    }
    const parts = [part];
    recorders.push(parts);
    const description = beginningOf(part);
    const ofLength = known.get(description.length) ?? new Map<string, Pieces[]>();
    if (!isOwn(description) || (ofLength.size === 0 && known.size === MOST_LENGTHS)) continue;
    known.set(description.length, ofLength.set(description.toString('latin1'), parts));
  }
  return recorders.map(joinPieces);
}
