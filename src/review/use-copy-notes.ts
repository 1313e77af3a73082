import { type RefObject, useCallback, useState } from 'react';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import type { NoteDrafts } from '../notes/note-drafts.ts';
import { sanitizeRichText, toHtml } from '../ui/clipboard/clipboard.ts';
import { useCopyAndTell } from '../ui/clipboard/copy-and-tell.ts';
import type { EditorAccess } from '../ui/editor/editor.tsx';

/** References to the notes' editors, by the note's id, to read the shown text. */
export function useEditors() {
  const [editors] = useState(() => new Map<string, RefObject<EditorAccess | null>>());
  return useCallback(
    (noteId: string) => {
      const editor = editors.get(noteId) ?? { current: null };
      editors.set(noteId, editor);
      return editor;
    },
    [editors],
  );
}

/** Copies notes as their editors show them. */
export function useCopyNotes(
  editorOf: (noteId: string) => RefObject<EditorAccess | null>,
  drafts: NoteDrafts,
) {
  const copy = useCopyAndTell();
  const read = (note: MeetingNote) => {
    const editor = editorOf(note.$id).current;
    if (editor) return { html: editor.getHTML(), text: editor.getText() };
    // Used while the editor is still loading.
    const html = drafts.textOf(note);
    return { html, text: sanitizeRichText(html) };
  };
  return {
    copyNote: (note: MeetingNote) => copy(read(note).html, read(note).text),
    copyAll: (notes: MeetingNote[]) => {
      const heading = (name: string) => `----${name}----\n`;
      return copy(
        notes.map((note) => heading(toHtml(note.name)) + read(note).html).join('<br><br>'),
        notes.map((note) => heading(note.name) + read(note).text).join('\n\n'),
      );
    },
  };
}
