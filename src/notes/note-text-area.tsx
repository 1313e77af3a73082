import { type CSSProperties, type RefObject, useEffect, useRef } from 'react';
import { Editor, type EditorAccess } from '../ui/editor/editor.tsx';

const REPORT_AFTER_MS = 500;

interface Props {
  /** The note's id. Also use it as the key, so that each note has a field of its own. */
  id: string;
  /** The text as HTML; the caller owns it. */
  content: string;
  /** Receives the text after every letter, to keep it at once. */
  onTyped: (id: string, html: string) => void;
  /** Receives the text when the typing pauses, and at the latest when the field closes. */
  onChange: (id: string, html: string) => void;
  /** Receives whether an edit is still to be reported. */
  onChanging?: (isChanging: boolean) => void;
  reference?: RefObject<EditorAccess | null>;
  style?: CSSProperties;
  editable?: boolean;
  label?: string;
}

/** Editor for a note. `onChange` reports whole bursts of typing, not every letter. */
export function NoteTextArea({
  id,
  content,
  onTyped,
  onChange,
  onChanging,
  reference,
  style,
  editable = true,
  label,
}: Props) {
  const waiting = useRef<() => void>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => waiting.current?.(), []);

  const type = (html: string) => {
    onTyped(id, html);
    onChanging?.(true);
    waiting.current = () => {
      waiting.current = undefined;
      clearTimeout(timer.current);
      onChange(id, html);
      onChanging?.(false);
    };
    clearTimeout(timer.current);
    timer.current = setTimeout(waiting.current, REPORT_AFTER_MS);
  };
  return (
    <Editor
      content={content}
      onChange={type}
      reference={reference}
      style={style}
      disabled={!editable}
      label={label}
    />
  );
}
