import tokenizer from 'llama-tokenizer-js';
import { expect, it } from 'vitest';
import { writeDecently } from './write-decently.ts';

const write = (text: string, unclear?: string) => {
  const tokens = tokenizer.encode(text, false, true);
  const isClear = (token: number) => !unclear?.includes(tokenizer.decode([token], false, false).trim());
  return writeDecently(tokens, tokens.map(isClear)).trim();
};

it.each([
  ["I've been fucking late for years.", "I've been … late for years."],
  ['What a load of bullshit, mate.', 'What a load of …, mate.'],
  ['Scunthorpe has a classic cocktail bar.', 'Scunthorpe has a classic cocktail bar.'],
])('writes obscene words only if they are clear: %s', (said, decent) => {
  expect(write(said)).toBe(said);
  expect(write(said, said)).toBe(decent);
  expect(write(said, 'years mate')).toBe(said);
});

it('writes "today" as people do now', () =>
  expect(write('To-day or to-morrow, in the day-to-day work.')).toBe(
    'Today or tomorrow, in the day-to-day work.',
  ));

it('begins each sentence with a capital', () =>
  expect(write('Great! so when could you leave ACME Inc. for us? at 4 p.m. or later.')).toBe(
    'Great! So when could you leave ACME Inc. for us? At 4 p.m. or later.',
  ));

it.each([
  ['My base is 100 and 80,000.', 'My base is 180,000.'],
  ['Between 90 and 100 and 5000.', 'Between 90 and 105,000.'],
  ['Between 100 and 5000 people.', 'Between 100 and 5000 people.'],
  ['I’d want 58.000 hour.', 'I’d want 58 an hour.'],
])('writes numbers as they were said: %s', (heard, written) => expect(write(heard)).toBe(written));

it('parts the ends of a range', () =>
  expect(write('It’s between $95,110,000, and we sold 95,110,000.')).toBe(
    'It’s between $95,000 and 110,000, and we sold 95,110,000.',
  ));
