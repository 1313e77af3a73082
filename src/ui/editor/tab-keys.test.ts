// @vitest-environment happy-dom
import { Editor } from '@tiptap/core';
import { afterEach, expect, it } from 'vitest';
import { makeExtensions } from './extensions.ts';

let editor: Editor;
afterEach(() => editor.destroy());

const LIST = '<ul><li><p>one</p></li><li><p>two</p><ul><li><p>inner</p></li></ul></li></ul>';
const INDENTED = '<ul><li><p>one</p><ul><li><p>two</p><ul><li><p>inner</p></li></ul></li></ul></li></ul>';
const OUTDENTED = '<ul><li><p>one</p></li><li><p>two</p></li><li><p>inner</p></li></ul>';
const TABLE = '<table><tbody><tr><td><p>first</p></td><td><p>last</p></td></tr></tbody></table>';

/** Opens a text with the cursor behind the given words. */
function open(html: string, words: string) {
  editor = new Editor({ element: document.body, extensions: makeExtensions({}), content: html });
  editor.state.doc.descendants((node, start) => {
    if (node.text === words) editor.commands.setTextSelection(start + words.length);
  });
}

/** Presses a key, and tells whether the focus would have moved on. */
const press = (key: string, shiftKey = false) =>
  editor.view.dom.dispatchEvent(
    new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true }),
  );

it.each([
  ['one', false],
  ['one', true],
  ['two', false],
  ['two', true],
  ['inner', true],
])('leaves a list as it is for somebody who passes by "%s" (back: %s)', (words, isBack) => {
  open(LIST, words);
  const before = editor.getHTML();
  expect(press('Tab', isBack)).toBe(true);
  expect(editor.getHTML()).toBe(before);
});

it.each([
  ['two', false, INDENTED, false],
  ['one', false, LIST, true],
  ['inner', true, OUTDENTED, false],
  ['two', true, LIST, true],
])(
  'indents for somebody who edits "%s" (back: %s), and leaves at the first level',
  (words, isBack, after, leaves) => {
    open(LIST, words);
    press('ArrowRight');
    expect(press('Tab', isBack)).toBe(leaves);
    editor.commands.setContent(editor.getHTML());
    const found = editor.getHTML();
    editor.commands.setContent(after);
    expect(found).toBe(editor.getHTML());
  },
);

it('goes from cell to cell of a table, and leaves it at both ends without another row', () => {
  open(TABLE, 'first');
  const before = editor.getHTML();
  expect(press('Tab')).toBe(false);
  expect(editor.state.selection.$from.parent.textContent).toBe('last');
  expect(press('Tab')).toBe(true);
  expect(press('Tab', true)).toBe(false);
  expect(press('Tab', true)).toBe(true);
  expect(editor.getHTML()).toBe(before);
});
