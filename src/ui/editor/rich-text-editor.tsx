import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { Slice } from '@tiptap/pm/model';
import { EditorContent, useEditor } from '@tiptap/react';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import type { EditorAccess, EditorProps } from './editor.tsx';
import { EditorToolbar } from './editor-toolbar.tsx';
import { makeExtensions } from './extensions.ts';
import { nodeToJSONContent, renderJSONContent } from './plain-text.ts';
import { contentStyle } from './style.ts';
import { TableContextMenu } from './table-context-menu.tsx';

/** As many changes as can be on their way to the owner and back; older ones count as the owner's content. */
const CHANGES_UNDER_WAY = 100;

/**
 * The editor for the owner's content. A state that was typed a moment ago and only now comes back, from a
 * save for instance, does not replace what has been typed since.
 */
function useOwnedEditor({ content, onChange, charLimit, placeholder, disabled, label }: EditorProps) {
  const underWay = useRef<string[]>([]);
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
    immediatelyRender: false,
    editable: !disabled,
    onUpdate: ({ editor: changed }) => {
      const html = changed.getHTML();
      underWay.current = [...underWay.current.slice(1 - CHANGES_UNDER_WAY), html];
      onChange(html);
    },
  });

  useEffect(() => {
    if (!editor) return;
    if (content === editor.getHTML()) underWay.current = [];
    else if (!underWay.current.includes(content)) {
      editor.chain().setMeta('addToHistory', false).setContent(content, { emitUpdate: false }).run();
    }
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
