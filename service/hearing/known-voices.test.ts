/*
 * Places made-up voices and members' samples by one number each, lets compareVoices match them,
 * and checks who is known and who counts as absent.
 */
import { expect, it } from 'vitest';
import { compareVoices } from './known-voices.ts';

/** A voice that lies so far from others of its kind. */
const voiceAt = (distance: number) => Float32Array.of(distance, ...new Array<number>(39).fill(0));

it.each<
  [string, voices: number[], samples: [name: string, at: number, isExpected?: boolean][], string[], string[]]
>([
  ['knows a near voice, also a lone one', [0], [['Ann', 3]], ['1 Ann'], []],
  [
    'knows several',
    [0, 20],
    [
      ['Ann', 3],
      ['Ben', 18],
    ],
    ['1 Ann', '2 Ben'],
    [],
  ],
  ['takes nobody silent for one of others', [0, 40], [['Ann', 20]], [], ['Ann']],
  ['is unsure between two voices', [0, 4], [['Ann', 2]], [], []],
  [
    'is unsure between two members',
    [0],
    [
      ['Ann', 2],
      ['Ben', -3],
    ],
    [],
    [],
  ],
  [
    'knows a colleague who wasn’t expected only by a voice that is nearer',
    [0, 30],
    [
      ['Ann', 4.9, false],
      ['Ben', 32, false],
    ],
    ['2 Ben'],
    [],
  ],
])('%s', (_, voices, samples, known, absent) => {
  // Voices are numbered from 1 by their place in the list, so in the second case '2 Ben' means the
  // voice at 20.
  const found = compareVoices(
    new Map(voices.map((at, index) => [index + 1, voiceAt(at)])),
    samples.map(([name, at, isExpected = true]) => ({ name, voice: voiceAt(at), isExpected })),
  );
  // Sorting makes the order in which pairs were found irrelevant, while absent members must come
  // in the order of the samples.
  expect([...found.known].map((one) => one.join(' ')).sort()).toEqual(known);
  expect(found.absent).toEqual(absent);
});
