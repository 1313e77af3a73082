import { Box } from '@mui/material';
import { type CSSProperties, type RefObject, useEffect, useState } from 'react';
import { lazyPart } from '../lazy-part.tsx';
import { EditorPreview } from './editor-preview.tsx';

/** What a caller can ask of an editor that it holds by reference. */
export interface EditorAccess {
  getHTML: () => string;
  /** The content without markup, as it is copied into plain fields. */
  getText: () => string;
}

export interface EditorProps {
  /** HTML; the caller owns it. */
  content: string;
  /** Receives the whole content as HTML after every change. */
  onChange: (html: string) => void;
  reference?: RefObject<EditorAccess | null>;
  /** Style of the editing area, its height above all. */
  style?: CSSProperties;
  charLimit?: number;
  placeholder?: string;
  disabled?: boolean;
  /** What a screen reader calls the field. */
  label?: string;
}

const RichTextEditor = lazyPart(
  async () => (await import('./rich-text-editor.tsx')).RichTextEditor,
  'The text editor',
);

/** Editors that are still to begin, in their order on the page. */
const waiting = new Set<() => void>();

function beginNext() {
  const [begin] = waiting;
  if (!begin) return;
  waiting.delete(begin);
  begin();
  if (waiting.size > 0) setTimeout(beginNext);
}

/** One editor begins after the other: dozens at once would keep the page from answering for seconds. */
function useTurn(): boolean {
  const [isOn, setIsOn] = useState(false);
  useEffect(() => {
    const begin = () => setIsOn(true);
    if (waiting.size === 0) setTimeout(beginNext);
    waiting.add(begin);
    return () => {
      waiting.delete(begin);
    };
  }, []);
  return isOn;
}

/** Edits HTML. */
export function Editor(props: EditorProps) {
  const preview = <EditorPreview {...props} />;
  if (!useTurn()) return preview;
  return (
    <RichTextEditor
      {...props}
      waiting={preview}
      frame={(notice) => (
        <Box
          style={props.style}
          sx={{ border: 1, borderColor: 'grey.400', borderRadius: 1, overflowY: 'auto' }}
        >
          {notice}
        </Box>
      )}
    />
  );
}
