import { SAMPLE_RATE } from './decode-sound.ts';
import { describeVoice } from './describe-voice.ts';
import type { Stretch } from './find-speech.ts';
import { tellApart } from './tell-apart.ts';
import { isAfterPause, type VoicePiece } from './voices.ts';

/** Longest piece, in seconds, that is taken to be of one person. Longer ones miss short answers. */
const LONGEST_PIECE = 1.3;

/** Seconds before and after the border of two pieces in which the second person may begin, and of the silence there. */
const [MOST_OFF, SILENCE] = [0.5, 0.06];

/** Describes the voices in stretches of speech, piece by piece. */
export async function describeVoices(sound: Float32Array, stretches: Stretch[]): Promise<VoicePiece[]> {
  const pieces: VoicePiece[] = [];
  for (const { start, end } of stretches) {
    const count = Math.ceil((end - start) / LONGEST_PIECE);
    const borders = Array.from({ length: count + 1 }, (_, index) => start + ((end - start) * index) / count);
    for (const [index, from] of borders.slice(0, -1).entries()) {
      const to = borders[index + 1]!;
      const voice = await describeVoice(sound.slice(from * SAMPLE_RATE, to * SAMPLE_RATE));
      pieces.push({ start: from, end: to, voice });
    }
  }
  return pieces;
}

/** Middle of the quietest moment between two seconds. */
function findQuietest(sound: Float32Array, from: number, to: number): number {
  const size = Math.round(SILENCE * SAMPLE_RATE);
  let quietest = { second: (from + to) / 2, loudness: Number.POSITIVE_INFINITY };
  for (let start = Math.round(from * SAMPLE_RATE); start + size <= to * SAMPLE_RATE; start += size / 4) {
    const loudness = sound.subarray(start, start + size).reduce((sum, sample) => sum + sample * sample, 0);
    if (loudness < quietest.loudness) quietest = { second: (start + size / 2) / SAMPLE_RATE, loudness };
  }
  return quietest.second;
}

/** Stretch in which one person speaks, as far as voices can be told apart. */
export interface Spoken extends Stretch {
  person?: number;
}

/** Moves the borders at which another person goes on without a pause to the quietest moment nearby. */
export function moveBorders<Piece extends Spoken>(sound: Float32Array, pieces: Piece[]): Piece[] {
  const moved = pieces.map((piece) => ({ ...piece }));
  for (const [index, piece] of moved.entries()) {
    const before = moved[index - 1];
    if (!before || before.person === piece.person || isAfterPause(piece, before)) continue;
    const from = Math.max(before.start, piece.start - MOST_OFF);
    const to = Math.min(piece.end, piece.start + MOST_OFF);
    before.end = piece.start = findQuietest(sound, from, to);
  }
  return moved;
}

/** Tells who speaks in the pieces of a new part of a talk, by all that is known of its voices. */
export function findSpeakers(pieces: VoicePiece[], known: VoicePiece[]): (VoicePiece & Spoken)[] {
  const persons = tellApart([...known, ...pieces])?.slice(known.length);
  return pieces.map((piece, index) => ({ ...piece, person: persons?.[index] }));
}
