import { extractText } from 'unpdf';
import { expect, it } from 'vitest';
import type { StoredBranding } from '../../src/branding/branding.ts';
import { completeBranding } from '../../src/branding/branding-form.ts';
import { brandingFonts } from '../../src/branding/branding-tables.ts';
import { fonts } from './fonts.ts';
import { makePdf } from './pdf.ts';

async function read(html: string, branding?: StoredBranding): Promise<string> {
  const { text } = await extractText(await makePdf('Profile', html, branding), { mergePages: true });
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
  const word = 'abcdefghij'.repeat(1500);
  expect((await read(`<p>${word}</p>`)).replaceAll(' ', '')).toBe(word);
});

it("carries the team's header, footer and fonts, and does without a picture that can't be drawn", async () => {
  const { header, footer, ...rest } = completeBranding(null);
  const shown = (value: string) => ({ isEnabled: true, value });
  const branding = {
    ...rest,
    header: {
      ...header,
      tagline: shown('Harbour'),
      logoImage: shown('data:image/svg+xml;base64,PHN2ZyB3aWR0aD0iOSIgaGVpZ2h0PSI5Ij48'),
    },
    footer: { ...footer, address: shown('Quay Street') },
    miscellaneous: { ...rest.miscellaneous, headingFont: 'Courier New', bodyFont: 'Times New Roman' },
  };
  const html = '<h1>Profile</h1><p>Words</p>';
  expect(await read(html, branding)).toBe('Harbour Profile Words Quay Street');
  expect(await read(html, { ...branding, isEnabled: false })).toBe('Profile Words');
  const pdf = Buffer.from(await makePdf('Profile', html, branding)).toString('latin1');
  expect(pdf).toMatch(/Cousine/);
  expect(pdf).toMatch(/Tinos/);
  expect(Object.keys(fonts)).toEqual(expect.arrayContaining(brandingFonts));
});
