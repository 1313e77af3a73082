/** Beginnings of recorders' files: WebM with its version 1, MP4 with its brand. */
const BEGINNINGS = /.E\xdf\xa3.{1,8}B\x86\x81.B\xf7\x81|.{4}ftyp(?:iso|mp4|M4A)/gs;

/** Mark of a WebM cluster, which holds sound. */
export const FIRST_SOUND = '\x1fC\xb6u';

/**
 * Splits appended sound into the recorders' files. An interrupted recording consists of several files; pieces of
 * two devices that recorded at once alternate. Each piece begins with its device's description. Only a device's first
 * piece continues with a whole cluster; the others go on wherever the one before them broke off.
 */
export function splitRecording(appended: Buffer): Buffer[] {
  const starts = [...appended.toString('latin1').matchAll(BEGINNINGS)].map(({ index }) => index);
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
