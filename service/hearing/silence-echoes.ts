import { SAMPLE_RATE } from './decode-sound.ts';

// Echo suppression.

/** Samples whose loudness is compared. */
const FRAME = SAMPLE_RATE / 50;

/** Frames in which a microphone goes on hearing what a loudspeaker has played: 0.3 s for its way and the room's echo. */
const ECHO = 15;

/** Frames on each side that decide with one, since single ones are soft or loud by chance. */
const AROUND = 5;

/**
 * How loud an echo is at most, as a share of the other side, and what browsers leave of one, which can't be known again. How much
 * above its usual loudness it may rise.
 */
const [LOUDEST_ECHO, LOUDEST_REST, RISE] = [0.7, 0.05, 2.5];

/** Samples that are compared as one, those of a second by then, and seconds that are compared: the loudest ones. */
const [JOINED, SECOND, MOST_SECONDS] = [4, SAMPLE_RATE / 4, 10];

/** Latest begin of an echo, in samples that were joined: half a second. */
const LATEST = SECOND / 2;

/** Likeness from which on a sound holds another one. Two people's words had 0.04 at most, and echoes below loud words 0.13. */
const HOLDS = 0.08;

/** A sound's changes, in which echoes show more clearly. */
function changesOf(sound: Float32Array): Float32Array {
  const joined = Float32Array.from({ length: Math.floor(sound.length / JOINED) }, (_, index) =>
    sound.subarray(index * JOINED, (index + 1) * JOINED).reduce((sum, sample) => sum + sample, 0),
  );
  return joined.map((sample, index) => sample - (joined[index - 1] ?? 0));
}

/** Whether a microphone hears the other side, which then is in its sound a moment later. */
function hasEcho(sound: Float32Array, other: Float32Array): boolean {
  const [own, played] = [changesOf(sound), changesOf(other)];
  const seconds = Array.from({ length: Math.floor((own.length - LATEST) / SECOND) }, (_, index) => {
    const start = index * SECOND;
    const part = played.subarray(start, start + SECOND);
    return { start, part, loudness: product(part, part) };
  });
  const loudest = seconds.sort((a, b) => b.loudness - a.loudness).slice(0, MOST_SECONDS);
  const likenessAt = (delay: number) =>
    loudest.reduce((sum, { start, part }) => sum + product(part, own.subarray(start + delay)), 0);
  const size = Math.sqrt(
    loudest.reduce((sum, { loudness }) => sum + loudness, 0) *
      loudest.reduce((sum, { start }) => {
        const part = own.subarray(start, start + SECOND);
        return sum + product(part, part);
      }, 0),
  );
  for (let delay = 0; delay < LATEST; delay++) if (Math.abs(likenessAt(delay)) > HOLDS * size) return true;
  return false;
}

function product(one: Float32Array, other: Float32Array): number {
  let sum = 0;
  for (let index = 0; index < one.length; index++) sum += one[index]! * other[index]!;
  return sum;
}

const meanOf = (numbers: number[]): number =>
  numbers.reduce((sum, number) => sum + number, 0) / numbers.length;

/** Loudness around each frame. */
function findLoudness(sound: Float32Array): number[] {
  const frames = Array.from({ length: Math.ceil(sound.length / FRAME) }, (_, index) =>
    meanOf(Array.from(sound.subarray(index * FRAME, (index + 1) * FRAME), (sample) => sample * sample)),
  );
  return frames.map((_, index) =>
    Math.sqrt(meanOf(frames.slice(Math.max(0, index - AROUND), index + AROUND + 1))),
  );
}

/** A side without what it hears of the other one, whose loudness in the moments before is `other`. */
function silence(sound: Float32Array, own: number[], other: number[], loudestEcho: number): Float32Array {
  const heard = other.map((_, index) => Math.max(...other.slice(Math.max(0, index - ECHO), index + 1)));
  const loudest = Math.max(...heard);
  // While the other side speaks, this one is mostly silent, so that its loudness is the echo's.
  const shares = own
    .flatMap((loudness, index) => (heard[index]! > loudest / 10 ? [loudness / heard[index]!] : []))
    .sort((a, b) => a - b);
  const most = Math.min(loudestEcho, RISE * (shares[Math.floor(shares.length / 2)] ?? 0));
  return sound.map((sample, index) => {
    const frame = Math.floor(index / FRAME);
    return own[frame]! < most * heard[frame]! ? 0 : sample;
  });
}

/** The sides of a call without each other's echo, as a microphone hears the loudspeakers beside it. */
export function silenceEchoes(member: Float32Array, guest: Float32Array): [Float32Array, Float32Array] {
  const [one, other] = [findLoudness(member), findLoudness(guest)];
  const loudestIn = (sound: Float32Array, from: Float32Array) =>
    hasEcho(sound, from) ? LOUDEST_ECHO : LOUDEST_REST;
  return [
    silence(member, one, other, loudestIn(member, guest)),
    silence(guest, other, one, loudestIn(guest, member)),
  ];
}
