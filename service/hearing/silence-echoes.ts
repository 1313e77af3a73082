import { SAMPLE_RATE } from './decode-sound.ts';

/** Samples whose loudness is compared. */
const FRAME = SAMPLE_RATE / 50;

/** Frames in which a microphone goes on hearing what a loudspeaker has played: 0.3 s for its way and the room's echo. */
const ECHO = 15;

/** Frames on each side that decide with one, since single ones are soft or loud by chance. */
const AROUND = 5;

/** How loud an echo is at most, as a share of the other side, and how much above its usual loudness it may rise. */
const [LOUDEST_ECHO, RISE] = [0.7, 2.5];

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
function silence(sound: Float32Array, own: number[], other: number[]): Float32Array {
  const heard = other.map((_, index) => Math.max(...other.slice(Math.max(0, index - ECHO), index + 1)));
  const loudest = Math.max(...heard);
  // While the other side speaks, this one is mostly silent, so that its loudness is the echo's.
  const shares = own
    .flatMap((loudness, index) => (heard[index]! > loudest / 10 ? [loudness / heard[index]!] : []))
    .sort((a, b) => a - b);
  const most = Math.min(LOUDEST_ECHO, RISE * (shares[Math.floor(shares.length / 2)] ?? 0));
  return sound.map((sample, index) => {
    const frame = Math.floor(index / FRAME);
    return own[frame]! < most * heard[frame]! ? 0 : sample;
  });
}

/** The sides of a call without each other's echo, as a microphone hears the loudspeakers beside it. */
export function silenceEchoes(member: Float32Array, guest: Float32Array): [Float32Array, Float32Array] {
  const [one, other] = [findLoudness(member), findLoudness(guest)];
  return [silence(member, one, other), silence(guest, other, one)];
}
