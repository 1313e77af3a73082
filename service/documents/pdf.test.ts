import { extractText, getDocumentProxy } from 'unpdf';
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

it.each(brandingFonts)('has the letters of all call languages in documents set in %s', async (font) => {
  const line = '面试张伟，五年经验。張偉𠮷ジョン・スミス「働く」김민수नमस्ते।Nguyễn Γιώργος Їжак→✓';
  const { header, footer, ...rest } = completeBranding(null);
  const shown = { isEnabled: true, value: line };
  const branding = {
    ...rest,
    header: { ...header, font, tagline: shown },
    footer: { ...footer, font, copyright: shown },
    miscellaneous: { ...rest.miscellaneous, headingFont: font, bodyFont: font },
  };
  const html = `<h1>${line}</h1><p>🚀${line}</p><table><tr><th>${line}</th></tr></table><ul><li><i>${line}</i></li></ul>`;
  expect((await read(html, branding)).replaceAll(' ', '')).toBe(line.replaceAll(' ', '').repeat(6));
});

it('keeps the chosen font for all letters that it has', async () => {
  const pdf = await makePdf('Profile', '<p>Interview with 张伟 today</p>');
  expect(Buffer.from(pdf).toString('latin1')).toMatch(/Roboto/);
  const page = await (await getDocumentProxy(pdf)).getPage(1);
  const { items } = await page.getTextContent();
  const fontOf = Object.fromEntries(
    items.flatMap((item) => ('str' in item ? [[item.str, item.fontName]] : [])),
  );
  expect(fontOf['Interview with']).toBe(fontOf.today);
  expect(fontOf.张伟).not.toBe(fontOf.today);
});
