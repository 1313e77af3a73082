import { expect, test } from 'vitest';
import { BULLETS, PARAGRAPH, plainText, restyle, rewrite } from './note-styles.ts';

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
])('%j becomes bullets', (html, expected) => expect(restyle(html, BULLETS)).toBe(expected));

test('lists, also nested ones, become sentences; tables stay', () => {
  const table = '<table><tbody><tr><td><p>a</p></td></tr></tbody></table>';
  const list = '<ul><li><p>Python</p><ul><li><p>Spark!</p></li></ul></li><li><p>SQL</p></li></ul>';
  expect(restyle(list + table, PARAGRAPH)).toBe(`<p>Python. Spark! SQL.</p>${table}`);
  expect(restyle(list, -1)).toBe(list);
});

test.each([
  [
    'Replace "Dan" with "Daniel & Co"',
    '<p>Dan asks for <b>more</b>. Dan waits.</p>',
    '<p>Daniel &amp; Co asks for <b>more</b>. Daniel &amp; Co waits.</p>',
  ],
  ['change b to strong.', '<p><b>b</b></p>', '<p><b>strong</b></p>'],
  ['Make it shorter', '<p>One. Two.</p>', '<p>One.</p>'],
  ['as bullets please', '<p>One</p>', '<ul><li><p>One</p></li></ul>'],
])('%s', (prompt, html, expected) => expect(rewrite(html, prompt)).toBe(expected));

test('says when an instruction is beyond it', () => {
  expect(rewrite('<p>Hello</p>', 'Sing it')).toBeUndefined();
});

test('mails have the words as they were written, without markup', () => {
  const html =
    '<p>Wants <strong>170k</strong>, <em>not</em> less.</p><ul><li><p>Four&nbsp;weeks</p></li><li><p>R&amp;D</p></li></ul>';
  const table = '<table><tbody><tr><th><p>Pay</p></th><td>170k</td></tr></tbody></table>';
  expect(plainText(html + table)).toBe('Wants 170k, not less.\n• Four weeks\n• R&D\nPay\n170k');
});
