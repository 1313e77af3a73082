import { Box } from '@mui/material';
import { type CSSProperties, type RefObject, useEffect, useState } from 'react';
import { lazyPart } from '../lazy-part.tsx';
import { EditorPreview } from './editor-preview.tsx';

/** Functions of an editor that its caller reaches by reference. */
export interface EditorAccess {
  getHTML: () => string;
  /** The content as plain text. */
  getText: () => string;
  focus: () => void;
}

export interface EditorProps {
  /** The text as HTML; the caller keeps it. */
  content: string;
  /** Id of the text. With another id another text is edited, which has its own undo history. */
  contentId?: string;
  /** Whether a new `content` was put in for the member, by a button beside the editor. Undo then brings back the former one. */
  isInserted?: boolean;
  /** Receives the whole content as HTML after every change. */
  onChange: (html: string) => void;
  reference?: RefObject<EditorAccess | null>;
  /** Style of the editing area, such as its height. */
  style?: CSSProperties;
  charLimit?: number;
  placeholder?: string;
  disabled?: boolean;
  /** Name of the field for screen readers. */
  label?: string;
}

const RichTextEditor = lazyPart(
  async () => (await import('./rich-text-editor.tsx')).RichTextEditor,
  'The text editor',
);

/** Editors that wait to start, in their order on the page. */
const waiting = new Set<() => void>();

function beginNext() {
  const [begin] = waiting;
  if (!begin) return;
  waiting.delete(begin);
  begin();
  if (waiting.size > 0) setTimeout(beginNext);
}

/** Lets editors start one after another: dozens at once would block the page for seconds. */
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

/** Rich-text editor for HTML. */
export function Editor(props: EditorProps) {
  const isOn = useTurn();
  // One preview stands there until the editor does: a long text takes a while each time that it is shown anew.
  const [isThere, setIsThere] = useState(false);
  return (
    <>
      {!isThere && <EditorPreview {...props} />}
      {isOn && (
        <RichTextEditor
          {...props}
          onShown={setIsThere}
          waiting={null}
          frame={(notice) => (
            <Box
              style={props.style}
              sx={{ border: 1, borderColor: 'grey.400', borderRadius: 1, overflowY: 'auto' }}
            >
              {notice}
            </Box>
          )}
        />
      )}
    </>
  );
}
