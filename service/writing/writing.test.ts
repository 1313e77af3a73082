import { expect, test } from 'vitest';
import { plainText } from './html.ts';
import { BULLETS, PARAGRAPH, restyle } from './restyle.ts';
import { rewrite } from './rewrite.ts';

test.each([
  ['<p>Knows Python. Leads four.</p>', '<ul><li><p>Knows Python.</p></li><li><p>Leads four.</p></li></ul>'],
  ['<p>One</p><p></p><p>Two</p>', '<ul><li><p>One</p></li><li><p>Two</p></li></ul>'],
  [
    '<p><strong>Notice. Four</strong> weeks</p>',
    '<ul><li><p><strong>Notice. Four</strong> weeks</p></li></ul>',
  ],
  ['<h2>Pay</h2><ul><li><p>170k</p></li></ul>', '<h2>Pay</h2><ul><li><p>170k</p></li></ul>'],
  ['typed without markup', '<ul><li><p>typed without markup</p></li></ul>'],
  ['', ''],
])('%j becomes bullets', async (html, expected) => expect(await restyle(html, BULLETS)).toBe(expected));

test('lists, also nested ones, become sentences; tables stay', async () => {
  const table = '<table><tbody><tr><td><p>a</p></td></tr></tbody></table>';
  const list = '<ul><li><p>Python</p><ul><li><p>Spark!</p></li></ul></li><li><p>SQL</p></li></ul>';
  expect(await restyle(list + table, PARAGRAPH)).toBe(`<p>Python. Spark! SQL.</p>${table}`);
  expect(await restyle(list, -1)).toBe(list);
});

test.each([
  [
    'Replace "Dan" with "Daniel & Co"',
    '<p>Dan asks for <b>more</b>. Dan waits.</p>',
    '<p>Daniel &amp; Co asks for <b>more</b>. Daniel &amp; Co waits.</p>',
  ],
  ['change b to strong.', '<p><b>b</b></p>', '<p><b>strong</b></p>'],
  ['remove an', '<p>Dan has an offer</p>', '<p>Dan has  offer</p>'],
  ['Make it shorter', '<p>One. Two.</p>', '<p>One.</p>'],
  ['as bullets please', '<p>One</p>', '<ul><li><p>One</p></li></ul>'],
])('%s', async (prompt, html, expected) => expect(await rewrite(html, prompt)).toBe(expected));

test.each(['Sing it', 'Replace "Dan" with "Daniel"', 'as a paragraph'])(
  'says when it can do nothing: %s',
  async (prompt) => expect(await rewrite('<p>Hello</p>', prompt)).toBeUndefined(),
);

test('mails have the words as they were written, without markup', () => {
  const html =
    '<p>Wants <strong>170k</strong>, <em>not</em> less.</p><ul><li><p>Four&nbsp;weeks</p></li><li><p>R&amp;D</p></li></ul>';
  const table = '<table><tbody><tr><th><p>Pay</p></th><td>170k</td></tr></tbody></table>';
  expect(plainText(html + table)).toBe('Wants 170k, not less.\n• Four weeks\n• R&D\nPay\n170k');
});
