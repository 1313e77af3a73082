import { readMemoryNetwork } from '../learning/learned-file.ts';
import { readWithMemory } from '../learning/memory-network.ts';
import { toProbability } from '../sorting/sort-talk.ts';
import { OF_SIDES, SIDES, type Side } from '../sorting/subjects.ts';
import { type Talk, toLines, toStretches } from './stretches.ts';
import { type Title, trailsOfPick } from './trails.ts';

/** What was learned from the marked talks by `learn-picks.ts`. */
export const PICKS_FILE = new URL('./picks.bin', import.meta.url);

/** Whose talk it is, by the subjects of what is said. */
export function sideOf({ sorted }: Talk): Side {
  const sizes = OF_SIDES.map((own) =>
    sorted.reduce((sum, { shares }) => own.reduce((all, subject) => all + shares[subject]!, sum), 0),
  );
  return SIDES[sizes.indexOf(Math.max(...sizes))]!;
}

/** How probable it is of each sentence that a note with some title should hold it. */
export const chancesOf = (talk: Talk, title: Title): number[] =>
  [
    ...readWithMemory(
      readMemoryNetwork(PICKS_FILE),
      trailsOfPick(talk.sentences, talk.sorted, title, sideOf(talk)),
    ),
  ].map(toProbability);

/** Places of the sentences that a note with some title should hold, by the lines in which they are quoted. */
export const pickPlaces = (talk: Talk, title: Title): number[][] =>
  toStretches(chancesOf(talk, title), talk).flatMap((places) => toLines(places, talk));
