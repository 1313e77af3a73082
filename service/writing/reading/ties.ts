import { readWeights } from '../learning/learned-file.ts';
import { tracesIn } from '../learning/traces.ts';
import { weigh } from '../learning/weights.ts';
import type { Sorted } from '../sorting/sort-talk.ts';
import { namesSubject, thingsIn } from './read-question.ts';

/** What was learned from marked talks by `learn-ties.ts`. */
export const TIES_FILE = new URL('./learned-ties.bin', import.meta.url);

/** Words of a length, and most lengths that are told apart. */
const [STEP, LONGEST] = [3, 6];

/** What tells whether a sentence can be understood without the one before: its own words, and whether it asks or answers. */
export function tracesOfTie(
  text: string,
  isQuestion: boolean,
  before?: { text: string; isQuestion: boolean },
): string[] {
  const kind = isQuestion ? 'asks' : 'tells';
  const length = `length ${Math.min(Math.ceil(text.split(' ').length / STEP), LONGEST)}`;
  const own = tracesIn(text);
  const words = own.filter((trace) => !trace.includes(' ') || trace.startsWith('^'));
  return [
    kind,
    `${kind} after ${before?.isQuestion ? 'question' : 'none'}`,
    length,
    `${kind}: ${length}`,
    `${kind}: names ${thingsIn(text).size > 0} ${namesSubject(text)}`,
    ...own,
    ...words.map((word) => `${kind}: ${word}`),
  ];
}

const tieOf = (...sentence: Parameters<typeof tracesOfTie>): number =>
  weigh(readWeights(TIES_FILE)[0]!, tracesOfTie(...sentence))[0]!;

/** How probable it is of each sentence of a talk that nobody understands it as it was meant without the one before. */
export const findTies = (sentences: { text: string }[], sorted: Pick<Sorted, 'isQuestion'>[]): number[] => {
  const all = sentences.map(({ text }, place) => ({ text, isQuestion: sorted[place]!.isQuestion }));
  return all.map(({ text, isQuestion }, place) =>
    place === 0 ? 0 : tieOf(text, isQuestion, all[place - 1]),
  );
};

/** Chance of a tie from which on a sentence stays with the one before. */
export const TIED = 0.2;

/** Whether a letter can hold what was told, without what was said before: "I'll send you the address", but not "I'll do that". */
export const isUnderstood = (text: string): boolean => tieOf(text, false) < 0.4;
