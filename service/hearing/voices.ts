import { readFileSync } from 'node:fs';

/** Numbers that are alike wherever the same person speaks, whatever is said. */
export type Voice = Float32Array;

/** How many they are. */
export const SIZE = 40;

/** Rows of so many numbers from a file that was learned. */
export function readNumbers(name: string, width: number): Float32Array[] {
  const file = readFileSync(new URL(`./voice-matrix/${name}`, import.meta.url));
  const numbers = Float32Array.from(new Float16Array(new Uint8Array(file).buffer));
  return Array.from({ length: numbers.length / width }, (_, row) =>
    numbers.subarray(row * width, (row + 1) * width),
  );
}

/** Piece of speech with the voice that is heard in it, in seconds from the talk's beginning. */
export interface VoicePiece {
  start: number;
  end: number;
  voice: Voice;
}

export const lengthOf = ({ start, end }: { start: number; end: number }): number => end - start;

/** Whether nobody spoke just before a stretch. */
export const isAfterPause = ({ start }: { start: number }, before?: { end: number }): boolean =>
  before === undefined || Math.abs(start - before.end) > 0.01;

export const likenessOf = (one: Voice, other: Voice): number => {
  let sum = 0;
  for (let index = 0; index < one.length; index++) sum += one[index]! * other[index]!;
  return sum;
};

/** How little two voices are alike: one person's lie 3 to 7.5 apart, those of two people mostly more than 10. */
export const distanceBetween = (one: Voice, other: Voice): number =>
  Math.sqrt(one.reduce((sum, number, index) => sum + (number - other[index]!) ** 2, 0));

export const addVoice = (sum: Voice, voice: Voice, weight: number): void => {
  for (let index = 0; index < sum.length; index++) sum[index]! += voice[index]! * weight;
};

/** Direction in which a voice lies from the middle of others, as a vector of length 1. */
export function directionFrom(middle: Voice, voice: Voice): Voice {
  const direction = new Float32Array(voice.length);
  let squares = 0;
  for (let index = 0; index < voice.length; index++) {
    const difference = voice[index]! - middle[index]!;
    direction[index] = difference;
    squares += difference * difference;
  }
  const length = Math.sqrt(squares) || 1;
  for (let index = 0; index < voice.length; index++) direction[index]! /= length;
  return direction;
}

export const unit = (voice: Voice): Voice => directionFrom(new Float32Array(voice.length), voice);

/** Mean of some voices, of which each counts as much as its weight. */
export function meanVoice(voices: Voice[], weights: number[] = voices.map(() => 1)): Voice {
  const mean = new Float32Array(voices[0]?.length ?? 0);
  const sum = weights.reduce((all, weight) => all + weight, 0);
  for (const [index, voice] of voices.entries()) addVoice(mean, voice, weights[index]! / sum);
  return mean;
}

/** Numbers that are kept of a piece: its start and end, and its voice. */
const PACKED = 42;

/** Pieces of a turn as a short text, with their times from `start` on. */
export function packVoices(pieces: VoicePiece[], start: number): string {
  const rows = pieces.flatMap((piece) => [piece.start - start, piece.end - start, ...piece.voice]);
  return Buffer.from(new Float16Array(rows).buffer).toString('base64');
}

export function unpackVoices(packed: string): VoicePiece[] {
  const numbers = Float32Array.from(new Float16Array(new Uint8Array(Buffer.from(packed, 'base64')).buffer));
  return Array.from({ length: numbers.length / PACKED }, (_, index) => {
    const [start, end, ...voice] = numbers.subarray(index * PACKED, (index + 1) * PACKED);
    return { start: start!, end: end!, voice: Float32Array.from(voice) };
  });
}
