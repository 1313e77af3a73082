import { expect, test } from 'vitest';
import { learnWithMemory, placesOfTraces } from './learn-with-memory.ts';
import { readWithMemory, type WordTrail } from './memory-network.ts';
import { makeRandom } from './random.ts';
import { wordsIn } from './word-vectors.ts';

/** Learns which series are meant, by what is put out for one of their texts. Then tells it of others. */
function learnFrom(make: (word: string) => WordTrail[], at: number, meant: string[], others: string[]) {
  const examples = Array.from({ length: 200 }, () => [...meant, ...others]).flatMap((words) =>
    words.map((word) => ({
      trails: make(word),
      errorsOf: (outputs: Float32Array) =>
        outputs.map((output, place) => (place === at ? output - (meant.includes(word) ? 1 : -1) : 0)),
    })),
  );
  const plan = { traces: 8, words: 16, memory: 16, outputs: 1, rounds: 15 };
  const versions = [learnWithMemory(examples, plan, makeRandom())];
  const network = { places: placesOfTraces(examples), versions };
  return (word: string) => readWithMemory(network, make(word))[at]!;
}

const toTrail = (text: string): WordTrail => ({ traces: [text], words: wordsIn(text) });

test.each([
  ['earlier', 3, (clue: string) => [clue, 'well', 'so', 'it']],
  ['later', 0, (clue: string) => ['it', 'well', 'so', clue]],
])('learns what a text means by what is said %s', (_, at, make) => {
  const tell = learnFrom((clue) => make(clue).map(toTrail), at, ['yes'], ['no']);
  expect(tell('yes')).toBeGreaterThan(0.5);
  expect(tell('no')).toBeLessThan(-0.5);
});

test('knows words that no example had, by others of a like meaning', () => {
  const money = ['salary', 'wage', 'pay', 'bonus', 'income'];
  const places = ['london', 'paris', 'city', 'town', 'village'];
  const tell = learnFrom((word) => [toTrail(word)], 0, money, places);
  expect(tell('earnings')).toBeGreaterThan(0.3);
  expect(tell('berlin')).toBeLessThan(-0.3);
});
