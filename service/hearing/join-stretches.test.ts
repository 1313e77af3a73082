/*
 * Builds the pieces of a single speaker from flat lists of seconds, passes them through
 * joinStretches and compares only the start times within each turn.
 */
import { expect, it } from 'vitest';
import { joinStretches } from './join-stretches.ts';

it.each([
  ['all that is short enough', [0, 3, 3.2, 6], [[0, 3.2]]],
  [
    'what is too long up to its longest pause',
    [0, 3, 3.2, 6, 6.8, 9, 9.1, 12],
    [
      [0, 3.2],
      [6.8, 9.1],
    ],
  ],
  [
    'no more behind that pause than can be heard at once',
    [0, 1, 2, 5, 5.2, 9, 9.1, 13],
    [
      [0, 2],
      [5.2, 9.1],
    ],
  ],
  ['nothing over a long silence', [0, 3, 5, 6], [[0], [5]]],
])('hears at once %s', (_, times, turns) => {
  // Times alternate between start and end, so [0, 3, 5, 6] gives 0–3 and 5–6.
  const stretches = times.flatMap((start, index) =>
    index % 2 ? [] : [{ start, end: times[index + 1]!, person: 1 }],
  );
  expect(joinStretches(stretches).map((turn) => turn.map(({ start }) => start))).toEqual(turns);
});
