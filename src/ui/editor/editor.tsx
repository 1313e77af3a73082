import Box from '@mui/material/Box';
import { type CSSProperties, lazy, type RefObject, Suspense } from 'react';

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

const RichTextEditor = lazy(async () => ({
  default: (await import('./rich-text-editor.tsx')).RichTextEditor,
}));

/** Edits HTML. The editing code is loaded when the first editor shows. */
export function Editor(props: EditorProps) {
  const placeholder = (
    <Box style={props.style} sx={{ border: 1, borderColor: 'grey.400', borderRadius: 1 }} />
  );
  return (
    <Suspense fallback={placeholder}>
      <RichTextEditor {...props} />
    </Suspense>
  );
}
