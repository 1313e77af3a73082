import Box from '@mui/material/Box';
import { type CSSProperties, lazy, type RefObject, Suspense, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { NotLoaded } from '../not-loaded.tsx';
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

const loadEditor = () =>
  lazy(async () => {
    try {
      return { default: (await import('./rich-text-editor.tsx')).RichTextEditor };
    } catch (error) {
      // React remembers a failure for good; whoever tries next asks anew.
      latest = loadEditor();
      throw error;
    }
  });

let latest = loadEditor();

/** Edits HTML. The editing code is loaded when the first editor shows; without it, all around it goes on. */
export function Editor(props: EditorProps) {
  const [RichTextEditor, setRichTextEditor] = useState(() => latest);
  return (
    <ErrorBoundary
      onReset={() => setRichTextEditor(() => latest)}
      fallbackRender={({ resetErrorBoundary }) => (
        <Box
          style={props.style}
          sx={{ border: 1, borderColor: 'grey.400', borderRadius: 1, overflowY: 'auto' }}
        >
          <NotLoaded message="The text editor couldn't be loaded." onRetry={resetErrorBoundary} />
        </Box>
      )}
    >
      <Suspense fallback={<EditorPreview {...props} />}>
        <RichTextEditor {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
