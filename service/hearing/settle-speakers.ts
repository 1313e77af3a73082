import type { Heard, HeardLine } from '../writing/hear-recording.ts';
import type { Spoken } from './find-speakers.ts';
import { tellApart, voicesOf } from './tell-apart.ts';
import { unpackVoices, type Voice } from './voices.ts';

/** A whole talk, and the voices in it: the first one belongs to the lines of speaker 1. */
export interface Talk {
  lines: HeardLine[];
  voices: Voice[];
}

/** Turns of a talk whose voices are sent along with each new piece. More would take longer the longer a talk is. */
const MOST_KNOWN = 200;

/** Voices by which new sound is parted: all that were heard, or some from everywhere in a long talk. */
export function knownVoices({ turns = [] }: Heard): string[] {
  const step = Math.ceil(turns.length / MOST_KNOWN);
  return turns.filter((_, index) => index % step === 0).map(({ voices }) => voices);
}

/**
 * Settles who says each line, now that all voices of the talk are known. `hearAgain` gets the turns in which two people
 * speak after all, with what each of them says in seconds from the turn's beginning.
 */
export async function settleSpeakers(
  { lines, turns = [] }: Heard,
  hearAgain: (from: number, to: number, spoken: Spoken[]) => Promise<HeardLine[] | undefined>,
): Promise<Talk> {
  const pieces = turns.map(({ voices }) => unpackVoices(voices));
  const all = pieces.flatMap((own, index) => {
    const from = turns[index]!.start / 1000;
    return own.map(({ start, end, voice }) => ({ start: from + start, end: from + end, voice }));
  });
  const persons = tellApart(all);
  if (!persons) return { lines, voices: [] };
  const settled: HeardLine[] = [];
  let [line, piece] = [0, 0];
  for (const [index, { start, end }] of turns.entries()) {
    while (lines[line] && lines[line]!.start < start) settled.push(lines[line++]!);
    const spoken = pieces[index]!.map((own) => ({
      start: own.start,
      end: own.end,
      person: persons[piece++]! + 1,
    }));
    const own: HeardLine[] = [];
    while (lines[line] && lines[line]!.start < end) own.push(lines[line++]!);
    const person = spoken[0]?.person;
    if (person === undefined) settled.push(...own);
    else if (spoken.every((one) => one.person === person)) {
      settled.push(...own.map((one) => ({ ...one, who: person })));
    } else settled.push(...((await hearAgain(start / 1000, end / 1000, spoken)) ?? own));
  }
  return { lines: [...settled, ...lines.slice(line)], voices: voicesOf(all, persons) };
}
