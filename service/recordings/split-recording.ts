/** Beginnings of recorders' files: WebM with its version 1, MP4 with its brand. */
const BEGINNING = /^(?:.E\xdf\xa3.{1,8}B\x86\x81.B\xf7\x81|.{4}ftyp(?:iso|mp4|M4A))/s;

/** Marks that stand in them, and their places there. */
const MARKS = [
  ['\x1aE\xdf\xa3', 0],
  ['ftyp', 4],
] as const;

/** Places at which recorders' files begin. To look for the few marks first is much faster in a long recording. */
function findBeginnings(appended: Buffer): number[] {
  const starts: number[] = [];
  for (const [mark, place] of MARKS) {
    for (
      let at = appended.indexOf(mark, 0, 'latin1');
      at >= 0;
      at = appended.indexOf(mark, at + 1, 'latin1')
    ) {
      const start = at - place;
      if (start >= 0 && BEGINNING.test(appended.toString('latin1', start, start + 24))) starts.push(start);
    }
  }
  return starts.sort((a, b) => a - b);
}

/** Mark of a WebM cluster, which holds sound. */
export const FIRST_SOUND = '\x1fC\xb6u';

/** Beginning of a recorder's file, up to its sound. */
export function beginningOf(sound: Uint8Array): Buffer {
  const file = Buffer.from(sound.buffer, sound.byteOffset, sound.length);
  return file.subarray(0, Math.max(file.indexOf(FIRST_SOUND, 0, 'latin1'), file.indexOf('moof') - 4, 0));
}

/**
 * Splits appended sound into the recorders' files. An interrupted recording consists of several files; pieces of
 * two devices that recorded at once alternate. Each piece begins with its device's description. Only a device's first
 * piece continues with a whole cluster; the others go on wherever the one before them broke off.
 */
export function splitRecording(appended: Buffer): Buffer[] {
  const starts = findBeginnings(appended);
  // A file of another kind, such as a message that was left in Ogg.
  if (starts.length === 0 && appended.length > 0) return [appended];
  const recorders: { description: Buffer; parts: Buffer[] }[] = [];
  for (const [count, start] of starts.entries()) {
    const part = appended.subarray(start, starts[count + 1]);
    const known = recorders.find(
      ({ description: { length }, description }) =>
        length > 0 && part.subarray(0, length).equals(description),
    );
    if (known) known.parts.push(part.subarray(known.description.length));
    else {
      const soundStart = Math.max(part.indexOf(FIRST_SOUND, 0, 'latin1'), 0);
      recorders.push({ description: part.subarray(0, soundStart), parts: [part] });
    }
  }
  return recorders.map(({ parts }) => Buffer.concat(parts));
}
