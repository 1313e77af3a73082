import { expect, test } from 'vitest';
import { Learner, read, type Trail } from './network.ts';

/** Texts of which the middle one's meaning lies in another: before, after, in its question, earlier or later. */
const SERIES: [name: string, make: (clue: string) => Trail[]][] = [
  ['before', (clue) => [clue, 'x', 'y'].map((trace) => ({ traces: [trace] }))],
  ['after', (clue) => ['y', 'x', clue].map((trace) => ({ traces: [trace] }))],
  [
    'its question',
    (clue) =>
      [clue, 'y', 'y', 'y', 'x'].map((trace, place) => ({
        traces: [trace],
        question: place > 0 ? 0 : undefined,
      })),
  ],
  ['earlier', (clue) => [clue, 'y', 'y', 'x'].map((trace) => ({ traces: [trace] }))],
  ['later', (clue) => ['x', 'y', 'y', clue].map((trace) => ({ traces: [trace] }))],
];

test.each(SERIES)('learns what a text means by what stands there: %s', (_, make) => {
  let last = 7;
  const random = () => {
    last = (last * 16807) % 2147483647;
    return last / 2147483647;
  };
  const learner = new Learner(['yes', 'no', 'x', 'y'], 8, 1, random);
  const series = ['yes', 'no'].map((clue) => ({ trails: make(clue), wanted: clue === 'yes' ? 1 : -1 }));
  const at = series[0]!.trails.findIndex(({ traces }) => traces.includes('x'));
  for (let round = 0; round < 200; round++)
    for (const { trails, wanted } of series)
      learner.learn(
        trails,
        (outputs) => outputs.map((output, place) => (place === at ? output - wanted : 0)),
        0.05,
        () => false,
      );
  for (const { trails, wanted } of series) expect(read(learner.learned, trails)[at]).toBeCloseTo(wanted, 1);
});
