import { expect, test } from 'vitest';
import { plainText } from './html.ts';
import { readDocument } from './read-document.ts';
import { templateFromDocument } from './template-from-document.ts';
import { writeScript } from './write-script.ts';
import { writeTemplate } from './write-template.ts';

const headingsOf = (html = '') => [...html.matchAll(/<h\d>(.*?)<\/h\d>/g)].map(([, heading]) => heading);

/** No model is set. */
const RULES = { settings: {} };

test('a script asks what the prompt’s conversation is about', async () => {
  const script = await writeScript(RULES, 'A script for a software engineer interview with headings');
  expect(headingsOf(script)).toEqual([
    'Welcome',
    'Background',
    'Skills',
    'Motivation',
    'Salary and Notice',
    'Next Steps',
  ]);
  expect(script).toContain('the software engineer position');
  expect(script).toContain('languages and tools');

  const nurses = await writeScript(RULES, 'A phone screen for nurses covering night shifts and certificates');
  expect(nurses).toContain('the nurse position');
  expect(headingsOf(nurses)).toEqual(expect.arrayContaining(['Night shifts', 'Certificates']));
  const short = plainText(
    (await writeScript(RULES, 'Five questions for a reference check, without headings'))!,
  );
  expect(short.split('\n')).toHaveLength(5);
  expect(short).not.toContain('position');
});

test('a template has what was asked for by name', async () => {
  const template = await writeTemplate(RULES, 'Candidate submittal including languages & <hobbies>');
  expect(headingsOf(template)).toEqual(expect.arrayContaining(['Languages', '&lt;hobbies&gt;']));
  expect(template).toContain('[Languages]');
});

const fromText = async (text: string) => {
  const found = await readDocument(new TextEncoder().encode(text));
  return 'lines' in found ? templateFromDocument(RULES, found.lines) : found.problem;
};

test.each([
  [
    'Dear Ada,\n\nit was good to meet you and Adam, Ada. [My impression] You ask for $120,000.\n\nKind regards,\nOlivia Hart',
    '<p>Dear [First name],</p><p>it was good to meet you and Adam, [First name]. [My impression] You ask for [Amount].</p><p>Kind regards,</p><p>[My name]</p>',
  ],
  [
    'Ada Byron\nLocation: London\n\nExperience\n- Python\n- SQL',
    '<h2>[Name]</h2><p>Location: [Location]</p><h3>Experience</h3><p>[Experience]</p>',
  ],
  ['Bread, milk', undefined],
  ['', 'unknown'],
  ['a'.repeat(100_001), 'long'],
  // None of the patterns may take much longer for a text that almost fits.
  ['a1,'.repeat(33_000), undefined],
  ['1 @'.repeat(33_000), undefined],
  ['['.repeat(99_999), undefined],
])('document %# becomes a template, if it can', async (text, template) =>
  expect(await fromText(text)).toBe(template),
);
