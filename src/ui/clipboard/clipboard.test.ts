// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { isHtml, sanitizeRichText } from './clipboard.ts';

test.each([
  ['<p>A</p><p>B</p>', 'A\nB'],
  ['<ul><li>x</li><li>y</li></ul>', '\n• x\n• y'],
  ['<p>P</p><ul><li><p>x</p><ul><li>y</li></ul></li></ul><p>Q</p>', 'P\n• x\n• y\nQ'],
  ['<ul><li>x</li></ul><em>Q</em>', '\n• x\nQ'],
  ['<ul><li>x</li></ul><p><strong>Pay</strong></p>', '\n• x\n\nPay'],
  [
    '<h2>Next</h2><ol start="3"><li><p>x</p><ol><li>y</li></ol></li><li><p>z</p></li></ol><p>Q</p>',
    '\nNext\n3. x\n1. y\n4. z\nQ',
  ],
  [
    '<p>See <a href="https://a.example?b=1&amp;c=2">one</a> and <a href="https://d.example">two</a>.</p>',
    'See one: https://a.example?b=1&c=2 and two: https://d.example.',
  ],
  ['<p><strong>Pay</strong></p><p>Fish &amp; Chips&nbsp;Ltd</p>', 'Pay\nFish & Chips Ltd'],
  ['<p>One<br>two</p>', 'One\ntwo'],
  ['a < b > c', 'a < b > c'],
  ['<p>A</p><h2 class="x">Title</h2><p><em>B</em></p>', 'A\nTitle\nB'],
  [
    '<table><tbody><tr><td>a</td><td>b</td></tr><tr><td>c</td><td>d</td></tr></tbody></table>',
    '\na\tb\nc\td\n',
  ],
  ['<table><tbody><tr><td></td><td>b</td></tr></tbody></table>', '\n\tb\n'],
  ['<p>&amp;lt;p&amp;gt; is a tag</p><script>alert(1)</script>', '&lt;p&gt; is a tag'],
])('plain twin of %s', (html, expected) => {
  expect(sanitizeRichText(html)).toBe(expected);
});

test('tells markup from plain text', () => {
  expect(['<b>x</b>', 'a < b > c', 'a < b', 'x'].map(isHtml)).toEqual([true, true, false, false]);
});
