/*
 * Runs findAlike on short sentences and compares the places it finds, written as the heard words
 * and the term with a colon between. The cases cover near spellings, matches to be left out, and a
 * long list of terms.
 */
import { expect, it } from 'vitest';
import { findAlike } from './find-alike.ts';

const TERMS = [
  'Tidewater Energy',
  'Kesselbrook Foods',
  'phlebotomist',
  'Björn Lindqvist',
  'C++',
  'Epic',
  'Kubernetes',
  '東京',
];

const alikeIn = (text: string, terms = TERMS) =>
  findAlike(text, terms).map(({ term, start, end }) => `${text.slice(start, end)}: ${term}`);

it.each([
  ["It's tied water energy's plan.", 'tied water energy: Tidewater Energy'],
  ["I've been with Kessel-brick since May.", 'Kessel-brick: Kesselbrook'],
  ['I trained as a flabbotomist.', 'flabbotomist: phlebotomist'],
  ['We run it on Cubernete’s, mostly.', 'Cubernete’s: Kubernetes'],
  ['Then Bjorn Lindquist called.', 'Bjorn Lindquist: Björn Lindqvist'],
])('finds what may have been a term: %s', (text, alike) => {
  expect(alikeIn(text)).toContain(alike);
});

it('takes no words that exist for a name with the same letters, and no name for another with the same sound', () => {
  expect(alikeIn('An epic talk with Björn Lindqvist.')).toEqual([]);
  // Both names sound the same but differ in their letters, so neither is offered. The next pair
  // differs only in capitals, and its first spelling wins.
  expect(alikeIn('Ask Mr Hofmahn.', ['Hoffmann', 'Hofmann'])).toEqual([]);
  expect(alikeIn('Ask no tera.', ['Noterra', 'noterra'])).toEqual(['no tera: Noterra']);
});

it('takes thousands of terms', () => {
  // Number 7 is 12 in base 5 and gives "Wateir", so thousands of names resemble "water".
  const many = Array.from(
    { length: 3000 },
    (_, number) => `Wat${number.toString(5).replace(/\d/g, (digit) => 'aeiou'[+digit]!)}r`,
  );
  const text = 'The client is tied water energy, and the water is wet. '.repeat(4);
  expect(alikeIn(text, [...many, ...TERMS])).toContain('tied water energy: Tidewater Energy');
});
