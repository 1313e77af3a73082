import { Box, Typography } from '@mui/material';
import { createDocument, type Editor } from '@tiptap/core';
import type { Node, Slice } from '@tiptap/pm/model';
import { EditorState, Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { EditorContent, useEditor } from '@tiptap/react';
import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { EditorAccess, EditorProps } from './editor.tsx';
import { EditorPreview } from './editor-preview.tsx';
import { EditorToolbar } from './editor-toolbar.tsx';
import { makeExtensions } from './extensions.ts';
import { renderJSONContent, renderSelection } from './plain-text.ts';
import { contentStyle } from './style.ts';
import { TableContextMenu } from './table-context-menu.tsx';

/**
 * Blanks in a text of the editor were typed, also one at the end. In HTML that is laid out in lines, which no
 * editor writes, they are part of the layout.
 */
const parseOptionsFor = (html: string) => ({ preserveWhitespace: !/[\r\n]/.test(html) });

/** Where the cursor stands between the same words, also when others were added before and behind them. */
function findCursor({ doc: before, selection: { from, $from } }: EditorState, doc: Node): number {
  const lastChange = before.content.findDiffEnd(doc.content);
  const isBehind = lastChange && from >= lastChange.a;
  const expected = from + (isBehind ? lastChange.b - lastChange.a : 0);
  const sameLines: number[] = [];
  doc.descendants((node, start) => {
    if (node.isTextblock && node.eq($from.parent)) sameLines.push(start + 1 + $from.parentOffset);
  });
  const distance = (place: number) => Math.abs(place - expected);
  sameLines.sort((a, b) => distance(a) - distance(b));
  return sameLines[0] ?? Math.min(expected, doc.content.size);
}

/** Shows another text of the owner. The undo history begins anew, or it would bring back the text before. */
function replaceDocument({ schema, state, view }: Editor, html: string) {
  const doc = createDocument(html, schema, parseOptionsFor(html));
  const selection = Selection.near(doc.resolve(findCursor(state, doc)));
  view.updateState(EditorState.create({ doc, selection, plugins: state.plugins }));
  // The toolbar looks at the new state once it hears of a transaction.
  view.dispatch(view.state.tr);
}

/**
 * The editor for the owner's content. The owner gives back what was typed, perhaps late, and in the order in
 * which it was reported. While a later report is still to come back, an earlier one replaces nothing.
 */
function useOwnedEditor({ content, onChange, charLimit, placeholder, disabled, label }: EditorProps) {
  const reported = useRef<string[]>([]);
  const [options] = useState(() => ({
    content,
    parseOptions: parseOptionsFor(content),
    extensions: makeExtensions({ charLimit, placeholder }),
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label ?? placeholder ?? 'Text' },
      clipboardTextSerializer: (slice: Slice, { state }: EditorView) =>
        renderSelection(slice, state.selection.$from),
    },
  }));
  const editor = useEditor({
    ...options,
    immediatelyRender: false,
    editable: !disabled,
    onUpdate: ({ editor: changed }) => {
      const html = changed.getHTML();
      reported.current.push(html);
      onChange(html);
    },
  });

  // Before a letter can be typed: it would be taken for a change of the new text, and what that brought for deleted.
  useLayoutEffect(() => {
    if (!editor) return;
    const answered = reported.current.indexOf(content) + 1;
    reported.current.splice(0, answered);
    const isLate = answered > 0 && reported.current.length > 0;
    if (!isLate && content !== editor.getHTML()) replaceDocument(editor, content);
  }, [editor, content]);
  useEffect(() => editor?.setEditable(!disabled, false), [editor, disabled]);

  return editor;
}

export function RichTextEditor(props: EditorProps) {
  const { content, reference, style, charLimit, disabled = false } = props;
  const editor = useOwnedEditor(props);
  useImperativeHandle<EditorAccess | null, EditorAccess | null>(
    reference,
    () => editor && { getHTML: () => editor.getHTML(), getText: () => renderJSONContent(editor.getJSON()) },
    [editor],
  );

  if (!editor) return <EditorPreview {...props} />;
  return (
    <div>
      {!disabled && <EditorToolbar editor={editor} />}
      <TableContextMenu editor={editor}>
        <Box component={EditorContent} editor={editor} style={style} sx={contentStyle(disabled)} />
      </TableContextMenu>
      {charLimit !== undefined && (
        <Typography
          variant="subtitle1"
          align="right"
          color={content.length > charLimit ? 'error' : 'textSecondary'}
        >
          {content.length} / {charLimit}characters
        </Typography>
      )}
    </div>
  );
}
