/*
 * A recording of two sides has the member in its left channel and everybody else in the right one. Its file's head says that
 * there is one channel, to be played twice as loud: all players then join the sides, which halves them, and both are heard
 * with both ears and as loud as they were. The service knows the sides by this head, and reads them apart with another.
 */

/** Places in the head of Opus sound, from its first letter. */
export const [CHANNELS, GAIN] = [9, 16];

/** Gain that doubles the loudness, in 256ths of a decibel. */
export const TWICE_AS_LOUD = 1541;

const HEAD = Uint8Array.from('OpusHead', (letter) => letter.charCodeAt(0));

/** A WebM track's two channels. */
const TWO_CHANNELS = Uint8Array.of(0x9f, 0x81, 2);

const findBytes = (file: Uint8Array, wanted: Uint8Array) =>
  file.findIndex((_, start) => wanted.every((byte, index) => byte === file[start + index]));

/** Marks the beginning of a recorder's WebM file as that of a recording of two sides. */
export function markSides(file: Uint8Array<ArrayBuffer>): void {
  const [head, track] = [findBytes(file, HEAD), findBytes(file, TWO_CHANNELS)];
  if (head < 0 || track < 0) return;
  file[track + 2] = 1;
  file[head + CHANNELS] = 1;
  new DataView(file.buffer, file.byteOffset).setInt16(head + GAIN, TWICE_AS_LOUD, true);
}
