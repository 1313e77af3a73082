import type { Spoken } from './find-speakers.ts';
import type { Stretch } from './find-speech.ts';
import { isAfterPause } from './voices.ts';

/** Stretches in which one person speaks, from pause to pause. */
function joinPieces(pieces: Spoken[]): Spoken[] {
  const stretches: Spoken[] = [];
  for (const { start, end, person } of pieces) {
    const last = stretches.at(-1);
    if (last && last.person === person && !isAfterPause({ start }, last)) last.end = end;
    else stretches.push({ start, end, person });
  }
  return stretches;
}

/** Seconds of speech that are heard at once. The model understands words better beside others. */
const LONGEST_TURN = 10;

/** Seconds of silence within them. */
export const LONGEST_SILENCE = 1.5;

/** Number of stretches up to the longest pause behind which the rest can be heard at once. Sentences rather end there. */
function findBreak(stretches: Stretch[]): number {
  const { end } = stretches.at(-1)!;
  const pauseBefore = (index: number) => stretches[index]!.start - stretches[index - 1]!.end;
  let found = stretches.length - 1;
  for (let index = found - 1; index > 0 && end - stretches[index]!.start <= LONGEST_TURN; index--) {
    if (pauseBefore(index) > pauseBefore(found)) found = index;
  }
  return found;
}

/** Joins pieces of speech to stretches, and those that are heard at once: nearby ones of one person. */
export function joinStretches(pieces: Spoken[]): Spoken[][] {
  const turns: Spoken[][] = [];
  for (const stretch of joinPieces(pieces)) {
    const turn = turns.at(-1);
    const isNear =
      turn !== undefined &&
      stretch.person === turn[0]!.person &&
      stretch.start - turn.at(-1)!.end <= LONGEST_SILENCE;
    if (!isNear) {
      turns.push([stretch]);
      continue;
    }
    turn.push(stretch);
    if (stretch.end - turn[0]!.start > LONGEST_TURN) turns.push(turn.splice(findBreak(turn)));
  }
  return turns;
}
