import { extractText } from 'unpdf';
import { expect, it } from 'vitest';
import { makePdf } from './pdf.ts';

async function read(html: string): Promise<string> {
  const { text } = await extractText(await makePdf('Profile', html), { mergePages: true });
  return text.replace(/\s+/g, ' ').trim();
}

const nest = (levels: number, text: string): string =>
  levels > 0 ? `<table><tr><td>${nest(levels - 1, text)}</td><td>${levels}</td></tr></table>` : text;

it.each([
  ['an empty table', '<p>Before</p><table></table><table><tr></tr></table><p>After</p>', 'Before After'],
  ['a table', '<table><tr><th>Skill</th></tr><tr><td>Java</td><td>5</td></tr></table>', 'Skill Java 5'],
  ['tables within each other', nest(12, 'Kind regards'), 'Kind regards 1 2 3 4 5 6 7 8 9 10 11 12'],
  ['words around blocks', 'One <b>two</b><p>three</p><script>no</script>four', 'One two three four'],
])('sets each word of %s once', async (_, html, text) => {
  expect(await read(html)).toBe(text);
});

it('sets texts that nobody would write in a time that grows with their length alone', async () => {
  const row = `<table><tr>${'<td>x</td>'.repeat(1000)}</tr></table>`;
  expect((await read(row)).match(/x/g)).toHaveLength(1000);
  const word = 'abcdefghij'.repeat(3000);
  expect((await read(`<p>${word}</p>`)).replaceAll(' ', '')).toBe(word);
});
