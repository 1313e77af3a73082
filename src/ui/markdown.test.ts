// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { markdownToHtml } from './markdown.ts';

test.each([
  ['- a\n- **b**', '<ul>\n<li>a</li>\n<li><strong>b</strong></li>\n</ul>'],
  ['one\ntwo', '<p>one\ntwo</p>'],
  ['|a|\n|:-:|\n|1|', /<th align="center">a<\/th>[\s\S]*<td align="center">1<\/td>/],
  [
    'See https://noterra.example/a?b=1',
    /<a href="https:\/\/noterra.example\/a\?b=1" target="_blank" rel="noopener noreferrer">/,
  ],
  ['[mail](mailto:a@b.example)', /href="mailto:a@b.example"/],
  ['<b>a</b>', '<p><b>a</b></p>'],
  ['<div>one line</div><div>another</div>', '<div>one line</div><div>another</div>'],
])('shows %j', (markdown, expected) => {
  const html = markdownToHtml(markdown).trim();
  if (typeof expected === 'string') expect(html).toBe(expected);
  else expect(html).toMatch(expected);
});

test('shows as it stands what nests too deeply', () => {
  const text = '1. '.repeat(3000);
  expect(markdownToHtml(text)).toBe(`<p>${text}</p>`);
});

test.each([
  '<script>run()</script>',
  '<img src="https://elsewhere.example/x.png" onerror="run()">',
  '![a](https://elsewhere.example/x.png)',
  '<p style="background: url(https://elsewhere.example/x.png)">a</p>',
  '<svg onload="run()"><image href="https://elsewhere.example/x.png"/></svg>',
  '<iframe src="https://elsewhere.example"></iframe>',
  '[a](javascript:run())',
  '<a href="  java&#10;script:run()">a</a>',
  '[a](data:text/html;base64,PHNjcmlwdD4=)',
  '[a](/app/elsewhere)',
  '<form action="https://elsewhere.example"><input name="a"></form>',
])('takes out what runs or loads: %s', (markdown) => {
  expect(markdownToHtml(markdown)).not.toMatch(/run|elsewhere|script|base64|<(?:img|svg|iframe|form|input)/);
});
