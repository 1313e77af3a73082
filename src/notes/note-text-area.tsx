import { type CSSProperties, type RefObject, useEffect, useRef } from 'react';
import { Editor, type EditorAccess } from '../ui/editor/editor.tsx';

const REPORT_AFTER_MS = 500;

interface Props {
  /** The note's id. */
  id: string;
  /** Id of the text. With another one the field goes on with another note, and takes nothing along. */
  textId?: string;
  /** The text as HTML; the caller owns it. */
  content: string;
  /** Receives the text after every letter, to keep it at once. */
  onTyped: (id: string, html: string) => void;
  /** Receives the text when the typing pauses, and at the latest when the field closes. */
  onChange: (id: string, html: string) => void;
  reference?: RefObject<EditorAccess | null>;
  style?: CSSProperties;
  editable?: boolean;
  label?: string;
}

/** Editor for a note. `onChange` reports whole bursts of typing, not every letter. */
export function NoteTextArea({
  id,
  textId,
  content,
  onTyped,
  onChange,
  reference,
  style,
  editable = true,
  label,
}: Props) {
  const waiting = useRef<{ id: string; report: () => void }>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => waiting.current?.report(), []);

  const type = (html: string) => {
    onTyped(id, html);
    if (waiting.current?.id !== id) waiting.current?.report();
    const report = () => {
      waiting.current = undefined;
      clearTimeout(timer.current);
      onChange(id, html);
    };
    waiting.current = { id, report };
    clearTimeout(timer.current);
    timer.current = setTimeout(report, REPORT_AFTER_MS);
  };
  return (
    <Editor
      content={content}
      contentId={textId}
      onChange={type}
      reference={reference}
      style={style}
      disabled={!editable}
      label={label}
    />
  );
}
