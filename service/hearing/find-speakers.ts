import { SAMPLE_RATE } from './decode-sound.ts';
import { describeVoice } from './describe-voice.ts';
import type { Stretch } from './find-speech.ts';
import { tellApart, voicesOf } from './tell-apart.ts';
import { directionFrom, isAfterPause, likenessOf, meanVoice, type Voice, type VoicePiece } from './voices.ts';

/** Longest piece, in seconds, that is taken to be of one person. Longer ones miss short answers. */
const LONGEST_PIECE = 1.3;

/** Seconds before and after the border of two pieces in which the second person may begin, and of the silence there. */
const [MOST_OFF, SILENCE] = [0.65, 0.06];

/** Quiet moments that are compared, and shortest sound in seconds that has a voice. */
const [MOST_MOMENTS, SHORTEST_PIECE] = [6, 0.2];

/** Cuts each stretch of speech into equal pieces, none of them longer than so many seconds. */
export const cutStretches = (stretches: Stretch[], longest: number): Stretch[] =>
  stretches.flatMap(({ start, end }) => {
    const count = Math.ceil((end - start) / longest);
    const borders = Array.from({ length: count + 1 }, (_, index) => start + ((end - start) * index) / count);
    return borders.slice(1).map((to, index) => ({ start: borders[index]!, end: to }));
  });

/** Describes the voices in stretches of speech, piece by piece. */
export async function describeVoices(sound: Float32Array, stretches: Stretch[]): Promise<VoicePiece[]> {
  const pieces: VoicePiece[] = [];
  for (const { start, end } of cutStretches(stretches, LONGEST_PIECE)) {
    const voice = await describeVoice(sound.slice(start * SAMPLE_RATE, end * SAMPLE_RATE));
    pieces.push({ start, end, voice });
  }
  return pieces;
}

/** The quietest moments between two seconds, each at its middle. */
function findQuiet(sound: Float32Array, from: number, to: number): number[] {
  const size = Math.round(SILENCE * SAMPLE_RATE);
  const moments: { second: number; loudness: number }[] = [];
  for (let start = Math.round(from * SAMPLE_RATE); start + size <= to * SAMPLE_RATE; start += size / 4) {
    const loudness = sound.subarray(start, start + size).reduce((sum, sample) => sum + sample * sample, 0);
    moments.push({ second: (start + size / 2) / SAMPLE_RATE, loudness });
  }
  return moments
    .filter(({ loudness }, index) =>
      [moments[index - 1], moments[index + 1]].every((beside) => !beside || beside.loudness >= loudness),
    )
    .sort((one, other) => one.loudness - other.loudness)
    .slice(0, MOST_MOMENTS)
    .map(({ second }) => second);
}

/** Stretch in which one person speaks, counted from 1, as far as voices can be told apart. */
export interface Spoken extends Stretch {
  person?: number;
}

/** Second at which another person goes on: the quiet moment before which one voice is heard, and after which the other. */
async function findChange(
  sound: Float32Array,
  { start }: Stretch,
  { start: border, end }: Stretch,
  voices: [Voice, Voice],
): Promise<number> {
  const middle = meanVoice(voices);
  const way = directionFrom(...voices);
  const likenessToNext = async (from: number, to: number) => {
    const voice = await describeVoice(sound.slice(from * SAMPLE_RATE, to * SAMPLE_RATE));
    return (to - from) * likenessOf(directionFrom(middle, voice), way);
  };
  let best = { second: border, fit: Number.NEGATIVE_INFINITY };
  const from = Math.max(start + SHORTEST_PIECE, border - MOST_OFF);
  for (const second of findQuiet(sound, from, Math.min(end - SHORTEST_PIECE, border + MOST_OFF))) {
    const fit = (await likenessToNext(second, end)) - (await likenessToNext(start, second));
    if (fit > best.fit) best = { second, fit };
  }
  return best.second;
}

/** Moves the borders at which another person goes on without a pause to where the voice changes. */
export async function moveBorders<Piece extends Spoken>(
  sound: Float32Array,
  pieces: Piece[],
  voices: Voice[],
): Promise<Piece[]> {
  const moved = pieces.map((piece) => ({ ...piece }));
  for (const [index, piece] of moved.entries()) {
    const before = moved[index - 1];
    if (!before?.person || !piece.person || before.person === piece.person) continue;
    if (isAfterPause(piece, before)) continue;
    const both: [Voice, Voice] = [voices[before.person - 1]!, voices[piece.person - 1]!];
    before.end = piece.start = await findChange(sound, before, piece, both);
  }
  return moved;
}

/** Tells who speaks in the pieces of a new part of a talk, by all that is known of its voices. */
export async function findSpeakers(
  sound: Float32Array,
  pieces: VoicePiece[],
  known: VoicePiece[],
): Promise<(VoicePiece & Spoken)[]> {
  const all = [...known, ...pieces];
  const persons = tellApart(all);
  if (!persons) return pieces;
  const spoken = pieces.map((piece, index) => ({ ...piece, person: persons[known.length + index]! + 1 }));
  return moveBorders(sound, spoken, voicesOf(all, persons));
}
