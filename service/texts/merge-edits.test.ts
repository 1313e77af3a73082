/*
 * Feeds the merge a basis and two texts grown from it, and compares the joined HTML or the dispute
 * flag with what is expected. Results are compared as exact strings, so the helpers write the same
 * tags that the merge gives back. Where both sides add something at one place, the merge puts
 * theirs before mine, and the expected texts rely on that order. Later cases repeat merges turn by
 * turn, choose among several bases, and use texts too large to be compared word by word.
 */
import { expect, it } from 'vitest';
import { mergeEdits, mergeWithStored } from './merge-edits.ts';

const list = (...items: string[]) => `<ul>${items.map((item) => `<li><p>${item}</p></li>`).join('')}</ul>`;
const lines = (...texts: string[]) => texts.map((text) => `<p>${text}</p>`).join('');
/**
 * Each level is written out because the merge goes down through table, tbody, tr and td one by
 * one.
 */
const table = (...rows: string[][]) =>
  `<table><tbody>${rows.map((cells) => `<tr>${cells.map((cell) => `<td><p>${cell}</p></td>`).join('')}</tr>`).join('')}</tbody></table>`;

// Each row holds a title, the basis, mine, theirs and the result. In the row with the corrected
// last word, mine turns "90" into "95" while theirs keeps "90" and adds " from May". Theirs still
// begins with the basis there, so `addBeside` puts the addition behind the changed word: "95 from
// May".
it.each([
  ['first words of both', '', lines('a'), lines('b'), lines('b', 'a')],
  [
    'lines added in different places',
    lines('1', '2'),
    lines('0', '1', '2'),
    lines('1', '2', '3'),
    lines('0', '1', '2', '3'),
  ],
  ['items added to one list', list('1'), list('1', 'a'), list('1', 'b'), list('1', 'b', 'a')],
  ['first items of both', lines(''), list('a'), list('b'), list('b', 'a')],
  [
    'other words of one line',
    lines('Pay 90 from May'),
    lines('Pay 95 from May'),
    lines('Pay 90 from June'),
    lines('Pay 95 from June'),
  ],
  [
    'other marked words, each mark as it was',
    '<p><strong>Pay 90 from May</strong> or <em>later</em></p>',
    '<p><strong>Pay 95 from May</strong> or <em>later</em></p>',
    '<p><strong>Pay 90 from June</strong> or later</p>',
    '<p><strong>Pay 95 from June</strong> or later</p>',
  ],
  [
    'a corrected last word with what was added behind it',
    lines('Wants to earn 90'),
    lines('Wants to earn 95'),
    lines('Wants to earn 90 from May', 'Remote'),
    lines('Wants to earn 95 from May', 'Remote'),
  ],
  [
    'the same words',
    list('Pay 90'),
    list('Pay 95'),
    list('Pay 85'),
    '<ul><li><p>Pay 85</p><p>Pay 95</p></li></ul>',
  ],
  [
    'a line deleted, another changed',
    lines('1', '2', '3'),
    lines('1', '3'),
    lines('1', '2', '3 b'),
    lines('1', '3 b'),
  ],
  [
    'a line deleted that the other changed',
    lines('1', '2'),
    lines('1'),
    lines('1', '2 b'),
    lines('1', '2 b'),
  ],
  ['what the other has already', lines('a'), lines('a', 'b'), lines('a', 'b', 'c'), lines('a', 'b', 'c')],
  [
    'another form of the same words',
    lines('One.', 'Two.'),
    lines('One.', 'Two, three.'),
    list('One.', 'Two.'),
    lines('One.', 'Two, three.'),
  ],
  [
    'words added to either form',
    lines('One. Two.'),
    lines('One. Two. Three.'),
    list('One', 'Two', 'Four'),
    list('Four') + lines('One. Two. Three.'),
  ],
  [
    'one changed line with a whole new text',
    lines('One.', 'Two.', 'Three.'),
    lines('One.', 'Two b.', 'Three.'),
    lines('All said anew.'),
    lines('All said anew.', 'Two b.'),
  ],
  [
    'bold text that would be torn',
    '<p><b>a b</b> c</p>',
    '<p><b>a</b> b c</p>',
    '<p>a b c</p>',
    '<p><b>a</b> b c</p>',
  ],
  [
    'lines of which one gets a further one',
    list('1', '2', '3'),
    list('1 a', '2', '3 a', '4 a'),
    list('1', '2 b', '3'),
    list('1 a', '2 b', '3 a', '4 a'),
  ],
  [
    'cells of one table',
    table(['Pay', '90'], ['Start', '']),
    table(['Pay', '95'], ['Start', '']),
    table(['Pay', '90'], ['Start', 'May']),
    table(['Pay', '95'], ['Start', 'May']),
  ],
  ['loose text', 'one two', '1 two', 'one 2', '<p>1 2</p>'],
])('joins %s', (_, basis, mine, theirs, expected) => {
  expect(mergeEdits(basis, mine, theirs).text).toBe(expected);
});

it('loses no letter of two who type into one note at the same time', () => {
  let stored = lines('Start');
  const writers = ['first', 'second'].map((name) => ({ name, basis: stored, typed: 0 }));
  for (let turn = 0; turn < 60; turn++) {
    // Uneven turns, three for the first writer and then four for the second, let one text grow
    // while the other rests. In 60 turns the first types 27 letters and the second 33.
    const writer = writers[turn % 7 < 3 ? 0 : 1]!;
    writer.typed++;
    // Each goes on with the own text, the words of the other not seen yet.
    const mine = lines('Start', `${writer.name} ${'x'.repeat(writer.typed)}`);
    const merged = mergeEdits(writer.basis, mine, stored);
    expect(merged.isDisputed).toBe(false);
    stored = merged.text;
    // The next basis is the writer's own text, not the merged one. With the merged one, the
    // other's line would be in the basis but not in `mine`, and would count as deleted.
    writer.basis = mine;
  }
  const [first, second] = writers.map(({ name, typed }) => `<p>${name} ${'x'.repeat(typed)}</p>`);
  // Either order of the two lines will do, but each must stand there once, with all its letters.
  expect([first! + second!, second! + first!].map((both) => `<p>Start</p>${both}`)).toContain(stored);
});

// A dispute needs both to change the same place differently. "Pays 90" and "Pay 95" touch
// different words with an unchanged blank between them, so both changes fit into one line.
it.each([
  ['the same words', 'Pay 95', 'Pay 85', true],
  ['the end of one line', 'Pay 90 gross', 'Pay 90 net', true],
  ['the same words in the same way', 'Pay 95', 'Pay 95', false],
  ['different words', 'Pays 90', 'Pay 95', false],
])('tells when both have changed %s', (_, mine, theirs, isDisputed) =>
  expect(mergeEdits(lines('Pay 90'), lines(mine), lines(theirs)).isDisputed).toBe(isDisputed),
);

it('keeps a line’s beginning once that two members continue at the same moment', () => {
  // Both add behind "Wants", and neither addition begins with the other, so `#joinAdded` puts a
  // semicolon between them.
  expect(mergeEdits(lines('Wants'), lines('Wants 65k'), lines('Wants a car')).text).toBe(
    lines('Wants a car; 65k'),
  );
  // Here " a" is how " a car" begins, so the longer addition stands alone.
  expect(mergeEdits(lines('Wants'), lines('Wants a'), lines('Wants a car')).text).toBe(lines('Wants a car'));
});

it('doubles no word of a text that had arrived without an answer', () => {
  const arrived = lines('1', 'a');
  const sinceThen = lines('1 b', 'a');
  // The stored text has "a", the word that the second basis brought, so that basis is taken. With
  // the first one, "a" and "a more" would both count as added, and both would stay.
  expect(mergeWithStored([lines('1'), arrived], lines('1', 'a more'), sinceThen).text).toBe(
    lines('1 b', 'a more'),
  );
  // Without "a" in the stored text, the second basis counts as not arrived, and the merge starts
  // from the first.
  expect(mergeWithStored([lines('1'), arrived], lines('1', 'a more'), lines('1 b')).text).toBe(
    lines('1 b', 'a more'),
  );
});

it('joins long texts that have hardly a word in common, or the same ones again and again', () => {
  const words = (seed: number) => Array.from({ length: 50_000 }, (_, at) => (at * seed) % 9973).join(' ');
  // The blanks alone make about 50,000 × 50,000 like pairs, far above `MOST_PAIRS`. The line is
  // therefore settled as a whole, and both versions stay.
  expect(mergeEdits(lines(words(3)), lines(words(5)), lines(words(7))).text).toBe(lines(words(7), words(5)));
  // The same dots come as one long word, as many short words and as many paragraphs, so that
  // repetition meets each level of the merge.
  for (const dots of ['.'.repeat(60_000), '. '.repeat(60_000), '<p>.</p>'.repeat(30_000)]) {
    const [mine, theirs] = ['a', 'b'].map((word) => `${word} ${dots} ${word} ${dots}`);
    const { text } = mergeEdits(lines(dots + dots), lines(mine!), lines(theirs!));
    expect(text).toMatch(/a .*b |b .*a /s);
  }
});
