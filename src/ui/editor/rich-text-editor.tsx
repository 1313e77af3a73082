import { Box, Typography } from '@mui/material';
import { createDocument, type Editor } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import type { Node, Slice } from '@tiptap/pm/model';
import { EditorState, Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { EditorContent, useEditor } from '@tiptap/react';
import {
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useAlertContext } from '../alerts.tsx';
import type { EditorAccess, EditorProps } from './editor.tsx';
import { EditorToolbar } from './editor-toolbar.tsx';
import { GIVEN, makeExtensions } from './extensions.ts';
import { renderJSONContent, renderSelection } from './plain-text.ts';
import { contentStyle } from './style.ts';
import { TableContextMenu } from './table-context-menu.tsx';

/**
 * Keeps blanks in texts from the editor, since they were typed. HTML with line breaks comes from elsewhere, and its
 * blanks are only layout.
 */
const parseOptionsFor = (html: string) => ({ preserveWhitespace: !/[\r\n]/.test(html) });

/** Finds the cursor's place in a new document: between the same words, even if text was added around them. */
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

/** Puts a text in place of the member's, which undo brings back. */
function insertDocument({ schema, view }: Editor, html: string) {
  const { content } = createDocument(html, schema, parseOptionsFor(html));
  const { tr } = view.state;
  view.dispatch(
    closeHistory(tr)
      .replaceWith(0, tr.doc.content.size, content)
      .setMeta(GIVEN, true)
      .setMeta('preventUpdate', true),
  );
}

/** Shows another version of the text, or another text. The undo history starts again, since it would bring back the previous one. */
function replaceDocument({ schema, state, view }: Editor, html: string, isOtherText: boolean) {
  const doc = createDocument(html, schema, parseOptionsFor(html));
  const selection = isOtherText ? Selection.atEnd(doc) : Selection.near(doc.resolve(findCursor(state, doc)));
  view.updateState(EditorState.create({ doc, selection, plugins: state.plugins }));
  // An empty transaction makes the toolbar read the new state.
  view.dispatch(view.state.tr);
}

/**
 * The editor for a text that its caller keeps. The caller passes each typed text back as `content`, perhaps late but
 * in order. As long as a newer one is still to come, an older one must not replace the document.
 */
function useOwnedEditor({
  content,
  contentId,
  isInserted = false,
  onChange,
  charLimit,
  placeholder,
  disabled,
  label,
}: EditorProps) {
  const reported = useRef<string[]>([]);
  const known = useRef<Editor>(null);
  const shownId = useRef(contentId);
  const { showAlert } = useAlertContext();
  const [options] = useState(() => ({
    content,
    parseOptions: parseOptionsFor(content),
    extensions: makeExtensions({
      charLimit,
      placeholder,
      onTooLong: () =>
        showAlert(`This text is too long. At most ${charLimit} characters fit into the field.`, 'error'),
    }),
  }));
  const name = label ?? placeholder ?? 'Text';
  const editorProps = useMemo(
    () => ({
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': name },
      clipboardTextSerializer: (slice: Slice, { state }: EditorView) =>
        renderSelection(slice, state.selection.$from),
    }),
    [name],
  );
  const editor = useEditor({
    ...options,
    editorProps,
    immediatelyRender: false,
    editable: !disabled,
    onUpdate: ({ editor: changed }) => {
      const html = changed.getHTML();
      reported.current.push(html);
      onChange(html);
    },
  });

  const show = useEffectEvent((shown: Editor, html: string, isOtherText: boolean) =>
    isInserted && !isOtherText ? insertDocument(shown, html) : replaceDocument(shown, html, isOtherText),
  );
  // A layout effect, so that no letter is typed before the new text shows: it would go into the old text, whose
  // report would then undo the new one.
  useLayoutEffect(() => {
    if (!editor) return;
    // A new editor begins with this text. To read and show a long one twice takes a while.
    const isShown = known.current !== editor && content === options.content;
    known.current = editor;
    const isOtherText = shownId.current !== contentId;
    shownId.current = contentId;
    if (isOtherText) reported.current = [];
    const answered = reported.current.indexOf(content) + 1;
    reported.current.splice(0, answered);
    const isLate = answered > 0 && reported.current.length > 0;
    if (!isOtherText && (isLate || isShown || content === editor.getHTML())) return;
    show(editor, content, isOtherText);
  }, [editor, content, contentId, options]);
  useEffect(() => editor?.setEditable(!disabled, false), [editor, disabled]);

  return editor;
}

/** `onShown` tells whether the text is there. */
export function RichTextEditor({ onShown, ...props }: EditorProps & { onShown: (isShown: boolean) => void }) {
  const { content, reference, style, charLimit, disabled = false } = props;
  const editor = useOwnedEditor(props);
  const tellShown = useEffectEvent(onShown);
  useLayoutEffect(() => tellShown(editor !== null), [editor]);
  useImperativeHandle<EditorAccess | null, EditorAccess | null>(
    reference,
    () =>
      editor && {
        getHTML: () => editor.getHTML(),
        getText: () => renderJSONContent(editor.getJSON()),
        focus: () => editor.view.focus(),
      },
    [editor],
  );

  if (!editor) return null;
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
