/*
 * Sends plain text through `readDocument` as bytes and checks which lines come out, and which of
 * them are items or headings. The texts have no signature of a PDF, DOCX or picture, so they take
 * the path for text files.
 */
import { expect, test } from 'vitest';
import { readDocument } from './read-document.ts';

const read = async (text: string) => {
  const found = await readDocument(new TextEncoder().encode(text));
  // A problem is returned as it is, so a failed test shows the reason.
  return 'lines' in found
    ? found.lines.map(({ text: line, isItem, isHeading }) => (isHeading ? '# ' : isItem ? '- ' : '') + line)
    : found;
};

// The first text is at most 44 characters wide, below `NARROWEST`, so nothing is joined. The
// second is 74 wide: 70 + 1 + 4 for "cook" is 75, so that word had no room above.
test.each([
  [
    'short lines stay what they are',
    `Cook wanted
we are a small bistro in Leeds with 40 seats
you cook lunch and dinner for our guests
you have worked as a cook for three years`,
    4,
  ],
  [
    'lines that only the width has broken are one',
    `We are a small bistro in Leeds with 40 seats, and we are looking for a
cook who likes to work with vegetables and isn’t afraid of a full house in
Leeds on a Saturday.`,
    1,
  ],
])('%s', async (_, text, lines) => expect(await read(text)).toHaveLength(lines));

// Only the first number is cut from "2. 3 years as a cook". That line also keeps "1. Good German"
// from passing as a chapter, since `NUMBERED` asks for no capital letter.
test('a numbered item may begin with a number, and its neighbours are no headings', async () =>
  expect(await read('Profile:\n1. Good German\n2. 3 years as a cook\n3. Own car')).toEqual([
    '# Profile',
    '- Good German',
    '- 3 years as a cook',
    '- Own car',
  ]));
