import { type CSSProperties, type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Editor, type EditorAccess } from '../ui/editor/editor.tsx';
import { addPendingEdit } from '../ui/pending-edits.ts';

const REPORT_AFTER_MS = 500;

interface Props {
  /** The note's id. Give it as the key too, so that each note has a field of its own. */
  id: string;
  /** HTML */
  content: string;
  /** Receives the text when the typing pauses, and at the latest when the field closes. */
  onChange: (id: string, html: string) => void;
  /** Told whether an edit is waiting to be reported. */
  onChanging?: (isChanging: boolean) => void;
  reference?: RefObject<EditorAccess | null>;
  style?: CSSProperties;
  editable?: boolean;
  label?: string;
}

/** Edits a note and reports whole bursts of typing, not every letter. */
export function NoteTextArea({
  id,
  content,
  onChange,
  onChanging,
  reference,
  style,
  editable = true,
  label,
}: Props) {
  const [text, setText] = useState(content);
  const [known, setKnown] = useState(content);
  // A text from outside is shown, but never in place of one that is being typed.
  if (content !== known) {
    setKnown(content);
    if (text === known) setText(content);
  }

  const report = useEffectEvent((html: string) => onChange(id, html));
  const tellChanging = useEffectEvent((isChanging: boolean) => onChanging?.(isChanging));
  const waiting = useRef<() => void>(undefined);
  // Stands before the effect below, which forgets what waits when it is cleaned up.
  useEffect(() => () => waiting.current?.(), []);

  useEffect(() => {
    if (text === content) {
      tellChanging(false);
      return;
    }
    tellChanging(true);
    const handOver = () => {
      waiting.current = undefined;
      forget();
      report(text);
      tellChanging(false);
    };
    const timer = setTimeout(handOver, REPORT_AFTER_MS);
    const forget = addPendingEdit(handOver);
    waiting.current = handOver;
    return () => {
      waiting.current = undefined;
      clearTimeout(timer);
      forget();
    };
  }, [text, content]);

  return (
    <Editor
      content={text}
      onChange={setText}
      reference={reference}
      style={style}
      disabled={!editable}
      label={label}
    />
  );
}
