import { expect, test } from 'vitest';
import { cutAtTerm, findMatches, formatStart, mapSeconds, toText } from './transcript.ts';

const say = (text: string, start = 0, end = 0) => ({ speaker: 'Ada', text, start, end });

test('each second belongs to the latest segment that is heard in it', () => {
  const seconds = mapSeconds([say('a', 10_200, 12_400), say('b', 12_800, 15_000), say('no end', 20_000)]);
  expect([9, 11, 12, 15, 16, 20].map((second) => seconds.get(second))).toEqual([
    undefined,
    0,
    1,
    1,
    undefined,
    undefined,
  ]);
});

test.each([
  [5_000, '0:05'],
  [65_900, '1:05'],
  [3_910_000, '1:05:10'],
])('%d ms is labelled %s', (ms, label) => expect(formatStart(ms)).toBe(label));

test('a term is found and marked as literal text, whatever its case', () => {
  const text = 'C++ (or c++?) at 1.5x';
  expect(findMatches([say(text), say('C')], 'c++ (')).toEqual([0]);
  expect(cutAtTerm(text, 'c++')).toEqual(['', 'C++', ' (or ', 'c++', '?) at 1.5x']);
  expect(cutAtTerm(text, '')).toEqual([text]);
});

test('the text form names the meeting and its time', () => {
  const meeting = { description: 'Screening', startTime: new Date(2025, 2, 5, 15, 7).toISOString() };
  expect(toText(meeting, [say('Hi'), { ...say('Buy'), isUnclear: true }])).toBe(
    'Screening: March 5, 2025 at 3:07 PM\nAda: Hi\nAda: Buy (unclear)',
  );
  expect(toText(meeting, [])).toMatch(/PM\n$/);
});
