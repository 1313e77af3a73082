import { DETAIL_BUTTONS } from '../meeting-types/meeting-types.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import type { MeetingIds } from '../meetings/meetings.ts';
import { AddCategoryDialog, type NewCategory } from '../notes/add-category-dialog.tsx';
import { currentText, editNote, type NoteDrafts } from '../notes/note-drafts.ts';
import { useAddNoteCategory, useDeleteNoteCategory, useUpdateNoteCategory } from '../notes/notes.ts';
import { EditNotesDialog } from './edit-notes-dialog.tsx';
import type { NoteAction } from './note-category.tsx';
import { NotesConfirmDialog } from './notes-confirm-dialog.tsx';
import { UpdateCategoryDialog } from './update-category-dialog.tsx';

export type OpenDialog =
  | { action: Exclude<NoteAction, 'copy'>; note: MeetingNote }
  | { action: 'add' }
  | { action: 'level'; level: number };

interface DialogProps {
  dialog: OpenDialog;
  ids: MeetingIds;
  drafts: NoteDrafts;
  saveDrafts: () => Promise<boolean>;
  onChangeLevel: (level: number) => void;
  onClose: () => void;
}

/** The dialog that a note's button or the choice of a style opens. */
export function NotesDialog({ dialog, ids, drafts, saveDrafts, onChangeLevel, onClose }: DialogProps) {
  const { mutateAsync: addCategory } = useAddNoteCategory();
  const add = (noteCategory: NewCategory) => addCategory({ ...ids, noteCategory });
  const deletion = useDeleteNoteCategory(drafts);
  const update = useUpdateNoteCategory();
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
    return <AddCategoryDialog open noteStyles={DETAIL_BUTTONS} onClose={onClose} onAddCategory={add} />;
  }
  const { note } = dialog;
  const category = { ...ids, noteCategoryId: note.$id };
  switch (dialog.action) {
    case 'delete':
      return (
        <NotesConfirmDialog
          question="deleteCategory"
          onClose={onClose}
          onConfirm={() => deletion.mutate(category)}
        />
      );
    case 'update':
      return (
        <UpdateCategoryDialog
          category={note}
          isUpdating={update.isPending}
          onClose={onClose}
          onUpdate={async (noteCategory) => {
            if (!(await saveDrafts())) throw new Error('The notes could not be saved first');
            await update.mutateAsync({ ...category, noteCategory });
          }}
        />
      );
    case 'edit':
      return (
        <EditNotesDialog
          meeting={ids}
          name={note.name}
          note={currentText(drafts.getState(), note)}
          onClose={onClose}
          onSave={(combinedNote) => editNote(drafts, { ...note, combinedNote })}
        />
      );
  }
}
