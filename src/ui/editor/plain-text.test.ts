import { getSchema } from '@tiptap/core';
import { TextSelection } from '@tiptap/pm/state';
import { expect, test } from 'vitest';
import { makeExtensions } from './extensions.ts';
import { renderJSONContent, renderSelection } from './plain-text.ts';

const text = (value: string) => ({ type: 'text', text: value });
const paragraph = (value: string) => ({ type: 'paragraph', content: [text(value)] });
const item = (...content: object[]) => ({ type: 'listItem', content });
const list = (type: string, ...items: object[]) => ({ type, content: items });
const row = (...cells: object[]) => ({
  type: 'tableRow',
  content: cells.map((cell) => ({ type: 'tableCell', content: [cell] })),
});

test.each([
  ['paragraphs', [paragraph('A'), paragraph('B')], 'A\n\nB'],
  [
    'a bullet list between paragraphs',
    [paragraph('P'), list('bulletList', item(paragraph('x')), item(paragraph('y'))), paragraph('Q')],
    'P\n• x\n• y\n\nQ',
  ],
  [
    'a heading and a numbered list that starts later',
    [
      { type: 'heading', attrs: { level: 2 }, content: [text('Next steps')] },
      { ...list('orderedList', item(paragraph('Call')), item(paragraph('Write'))), attrs: { start: 3 } },
    ],
    'Next steps\n3. Call\n4. Write',
  ],
  [
    'a list within a list',
    [list('bulletList', item(paragraph('x'), list('orderedList', item(paragraph('y')))))],
    '• x\n1. y',
  ],
  [
    'a table, one line for each row',
    [
      paragraph('T'),
      { type: 'table', content: [row(paragraph('a'), paragraph('b')), row(paragraph('c'), paragraph('d'))] },
    ],
    'T\n\na\tb\nc\td',
  ],
  [
    'line breaks, with empty paragraphs around',
    [
      { type: 'paragraph' },
      { type: 'paragraph', content: [text('A'), { type: 'hardBreak' }, text('B')] },
      { type: 'paragraph' },
    ],
    'A\nB',
  ],
])('renders %s as plain text', (_, content, expected) => {
  expect(renderJSONContent({ type: 'doc', content })).toBe(expected);
});

test.each([
  ['delta', 'delta', 'delta'],
  ['two', 'gamma', '2. two\n3. gamma'],
  ['delta', 'End', '3. delta\n• inner\n\nEnd'],
  ['inner', 'inner', 'inner'],
  ['delta', 'inner', 'delta\n• inner'],
])('copies from "%s" to "%s" with the numbers of whole items only', (first, last, expected) => {
  const items = [
    item(paragraph('alpha one')),
    item(paragraph('beta two')),
    item(paragraph('gamma delta'), list('bulletList', item(paragraph('inner')))),
  ];
  const content = [list('orderedList', ...items), paragraph('End')];
  const doc = getSchema(makeExtensions({})).nodeFromJSON({ type: 'doc', content });
  const positionOf = (word: string) => {
    let position = -1;
    doc.descendants((node, start) => {
      if (node.text?.includes(word)) position = start + node.text.indexOf(word);
    });
    return position;
  };
  const selection = TextSelection.create(doc, positionOf(first), positionOf(last) + last.length);
  expect(renderSelection(selection.content(), selection.$from)).toBe(expected);
});
