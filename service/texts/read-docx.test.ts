/*
 * Packs small DOCX files in memory and checks the lines that readDocument makes of them. Helpers
 * build the markup of paragraphs and rows, docx zips it, and read turns the answer into plain
 * strings, so that a case is just markup and the lines expected from it.
 */
import { strToU8, zipSync } from 'fflate';
import { expect, test } from 'vitest';
import { readDocument } from './read-document.ts';

const docx = (body: string, name = 'word/document.xml') =>
  zipSync({
    'other.xml': strToU8('<a/>'),
    [name]: strToU8(`<w:document><w:body>${body}</w:body></w:document>`),
  });

const p = (text: string, style = '') => `<w:p><w:pPr>${style}</w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`;
const row = (...cells: string[]) => `<w:tr>${cells.map((cell) => `<w:tc>${cell}</w:tc>`).join('')}</w:tr>`;

const read = async (content: Uint8Array) => {
  const found = await readDocument(content);
  if ('problem' in found) return found.problem;
  return found.lines.map(({ text, isItem, isHeading }) => (isHeading ? '# ' : isItem ? '- ' : '') + text);
};

// In the table's second row one cell has two lines, so its cells aren't joined by a bar as
// "Notice" and "4 weeks" are.
test.each([
  [
    'headings and lists',
    p('Skills', '<w:pStyle w:val="Heading1"/>') + p('Go &amp; C', '<w:numPr/>') + p('SQL', '<w:numPr/>'),
    ['# Skills', '- Go & C', '- SQL'],
  ],
  [
    'bold lines as headings',
    `<w:p><w:r><w:rPr><w:b/></w:rPr><w:t>Driving</w:t></w:r></w:p>${p('You drive.')}`,
    ['# Driving', 'You drive.'],
  ],
  [
    'words in pieces, without what was deleted',
    '<w:p><w:r><w:t>Ada</w:t><w:tab/><w:delText>Bob</w:delText></w:r><w:r><w:t>Byron</w:t></w:r></w:p>',
    ['Ada Byron'],
  ],
  [
    'a table line by line, and columns one after the other',
    `<w:tbl>${row(p('Notice'), p('4 weeks'))}${row(p('a') + p('b'), p('c'))}</w:tbl>`,
    ['Notice | 4 weeks', 'a', 'b', 'c'],
  ],
  [
    'a box once, though it is repeated for older programs',
    `<w:p><mc:Choice>${p('In a box')}</mc:Choice><mc:Fallback>${p('In a box')}</mc:Fallback></w:p>`,
    ['In a box'],
  ],
])('reads %s', async (_, body, lines) => expect(await read(docx(body))).toEqual(lines));

test('reads what was written in a browser', async () =>
  expect(await read(docx(p('Hello'), 'word/document22.xml'))).toEqual(['Hello']));

test('files that are broken, too large or something else give no text', async () => {
  const whole = docx(p('Hello'));
  expect(await read(whole.slice(0, -30))).toBe('unknown');
  expect(await read(docx(p('1'), 'xl/workbook.xml'))).toBe('unknown');
  // These are 15,000,000 bytes, fewer than the limit of 20,000,000, so it is the depth of open
  // elements that stops the reading.
  expect(await read(docx('<w:p>'.repeat(3_000_000)))).toBe('unknown');
  const large = Buffer.from(docx(p('a'.repeat(30_000_000))));
  expect(large.length).toBeLessThan(100_000);
  expect(await read(large)).toBe('long');
  // No more is unpacked than the size that a file tells, even where that isn't true.
  large.writeUInt32LE(60_000, large.lastIndexOf('PK\x01\x02') + 24);
  // The opening tags take 50 of the 60,000 bytes, so at most 59,950 letters are left. The closing
  // tags are cut off, and the parser ends the open paragraph itself.
  expect(await read(large)).toEqual([expect.stringMatching(/^a{59000,60000}$/)]);
});
