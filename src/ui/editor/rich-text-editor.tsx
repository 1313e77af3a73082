import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { Editor } from '@tiptap/core';
import type { Slice } from '@tiptap/pm/model';
import { EditorContent, useEditor } from '@tiptap/react';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import type { EditorProps } from './editor.tsx';
import { EditorToolbar } from './editor-toolbar.tsx';
import { makeExtensions } from './extensions.ts';
import { nodeToJSONContent, renderJSONContent } from './plain-text.ts';
import { contentStyle } from './style.ts';
import { TableContextMenu } from './table-context-menu.tsx';

/** As many changes as can be under way to the owner and back; older ones count as the owner's own content. */
const CHANGES_UNDER_WAY = 100;

/**
 * Shows the owner's content. A state that was typed a moment ago and only now comes back, from a save for
 * instance, does not replace what has been typed since.
 */
function useOwnedContent(editor: Editor, content: string) {
  const underWay = useRef<string[]>([]);

  useEffect(() => {
    if (content === editor.getHTML()) {
      underWay.current = [];
      return;
    }
    if (underWay.current.includes(content)) return;
    editor.chain().setMeta('addToHistory', false).setContent(content, { emitUpdate: false }).run();
  }, [editor, content]);

  return (html: string) => {
    underWay.current = [...underWay.current.slice(1 - CHANGES_UNDER_WAY), html];
  };
}

export function RichTextEditor(props: EditorProps) {
  const { content, onChange, reference, style, charLimit, placeholder, disabled = false, label } = props;
  const [options] = useState(() => ({
    content,
    extensions: makeExtensions({ charLimit, placeholder }),
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': label ?? placeholder ?? 'Text' },
      clipboardTextSerializer: (slice: Slice) =>
        renderJSONContent({ type: 'doc', content: slice.content.content.map(nodeToJSONContent) }),
    },
  }));
  const editor = useEditor({
    ...options,
    editable: !disabled,
    onUpdate: () => {
      const html = editor.getHTML();
      reportChange(html);
      onChange(html);
    },
  });
  const reportChange = useOwnedContent(editor, content);

  useEffect(() => editor.setEditable(!disabled, false), [editor, disabled]);
  useImperativeHandle(
    reference,
    () => ({ getHTML: () => editor.getHTML(), getText: () => renderJSONContent(editor.getJSON()) }),
    [editor],
  );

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
