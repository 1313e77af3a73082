/*
 * Builds talks out of made-up voices, for which it is known who speaks in each piece, and holds
 * the answer of `tellApart` against that. The same list of turns yields both the pieces and the
 * truth, so the two line up index by index. The random numbers start afresh for each talk, so
 * every run sees the same voices.
 */
import { expect, it } from 'vitest';
import { tellApart } from './tell-apart.ts';
import type { VoicePiece } from './voices.ts';

/** Numbers that look random, and are the same each time. */
function makeRandom() {
  let state = 1;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647 - 0.5;
  };
}

/** A talk of turns, each of so many pieces of one person, whose voice differs from piece to piece. */
function makeTalk(turns: [person: number, pieces: number][]): VoicePiece[] {
  const random = makeRandom();
  // All four voices are drawn before any piece, so a person sounds the same whichever turns
  // follow.
  const people = Array.from({ length: 4 }, () => Array.from({ length: 40 }, () => 3 * random()));
  const pieces: VoicePiece[] = [];
  let second = 0;
  for (const [person, count] of turns) {
    second += 0.5;
    for (let piece = 0; piece < count; piece++) {
      const voice = Float32Array.from(people[person]!, (number) => 10 + number + 3 * random());
      pieces.push({ start: second, end: second + 1.2, voice });
      second += 1.2;
    }
  }
  return pieces;
}

const personsOf = (turns: [person: number, pieces: number][]) =>
  turns.flatMap(([person, pieces]) => Array<number>(pieces).fill(person));

it.each<[string, [person: number, pieces: number][]]>([
  [
    'two people',
    [
      [0, 6],
      [1, 9],
      [0, 5],
      [1, 4],
      [0, 8],
      [1, 1],
      [0, 4],
    ],
  ],
  [
    'three people',
    [
      [0, 6],
      [1, 9],
      [2, 5],
      [1, 4],
      [0, 8],
      [2, 6],
      [1, 5],
      [0, 5],
      [2, 7],
    ],
  ],
  ['an hour', Array.from({ length: 300 }, (_, turn) => [turn % 2, 4 + (turn % 13)])],
])('tells %s apart', (_, turns) => {
  // Persons can be compared by number since new ones join the turns as 0, 1, 2, which is how
  // `tellApart` counts them.
  const truth = personsOf(turns);
  const persons = tellApart(makeTalk(turns));
  const right = truth.filter((person, index) => person === persons?.[index]).length;
  // Of the 37 pieces of two people one may be wrong (36/37 is 0.973), but not two (0.946).
  expect(right / truth.length).toBeGreaterThan(0.95);
});

// The short talk has 13 pieces of 1.2 s, so its 15.6 s stay under `LEAST_SPEECH`; one person's
// 68.4 s don't, and the voices themselves must decide.
it.each<[string, [person: number, pieces: number][]]>([
  [
    'one person',
    [
      [0, 12],
      [0, 10],
      [0, 15],
      [0, 20],
    ],
  ],
  [
    'a short talk',
    [
      [0, 6],
      [1, 7],
    ],
  ],
])('names nobody in %s', (_, turns) => {
  expect(tellApart(makeTalk(turns))).toBeUndefined();
});
