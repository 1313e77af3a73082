import type { MeetingIds } from '../meetings/meeting.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { AddCategoryDialog, UpdateCategoryDialog } from '../notes/category-dialog.tsx';
import type { NoteDrafts } from '../notes/note-drafts.ts';
import { useDeleteNoteCategory } from '../notes/notes.ts';
import { EditNotesDialog } from './edit-notes-dialog.tsx';
import type { NoteAction } from './note-category.tsx';
import { NotesConfirmDialog } from './notes-confirm-dialog.tsx';

export type OpenDialog =
  | { action: Exclude<NoteAction, 'copy'>; note: MeetingNote }
  | { action: 'add' }
  | { action: 'level'; level: number };

interface DialogProps {
  dialog: OpenDialog;
  ids: MeetingIds;
  drafts: NoteDrafts;
  saveDrafts: () => Promise<boolean>;
  /** Called when a new category is sent. */
  onAdd: () => void;
  onChangeLevel: (level: number) => void;
  onClose: () => void;
}

/** The open dialog of the notes tab, chosen by the action that opened it. */
export function NotesDialog(props: DialogProps) {
  const { dialog, ids, drafts, saveDrafts, onAdd, onChangeLevel, onClose } = props;
  const deletion = useDeleteNoteCategory(drafts);
  if (dialog.action === 'level') {
    return (
      <NotesConfirmDialog
        question="changeDetailLevel"
        onClose={onClose}
        onConfirm={() => onChangeLevel(dialog.level)}
      />
    );
  }
  if (dialog.action === 'add') {
    return <AddCategoryDialog meeting={ids} onAdd={onAdd} onClose={onClose} />;
  }
  const { note } = dialog;
  switch (dialog.action) {
    case 'delete':
      return (
        <NotesConfirmDialog
          question="deleteCategory"
          onClose={onClose}
          onConfirm={() => deletion.mutate({ ...ids, noteCategoryId: note.$id })}
        />
      );
    case 'update':
      return <UpdateCategoryDialog meeting={ids} category={note} saveDrafts={saveDrafts} onClose={onClose} />;
    case 'edit':
      return (
        <EditNotesDialog
          meeting={ids}
          name={note.name}
          note={drafts.textOf(note)}
          onClose={onClose}
          onSave={(text) => drafts.keep(note, text)}
        />
      );
  }
}
