import Paper from '@mui/material/Paper';
import Skeleton from '@mui/material/Skeleton';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type RefObject, useCallback, useState } from 'react';
import { useStore } from 'zustand';
import { useAccountContext } from '../core/account.tsx';
import { useAlertContext } from '../core/alerts.tsx';
import type { MeetingDetails, MeetingNote } from '../dashboard/meeting-details.ts';
import { useGetIntegrationFlags } from '../integrations/integration-flags.ts';
import { useMeetingTypes } from '../meeting-types/meeting-types.ts';
import { useCopyToClipboard } from '../ui/clipboard.ts';
import { getShortDateTime } from '../ui/dates.ts';
import type { EditorAccess } from '../ui/editor/editor.tsx';
import { useSessionStorage } from '../ui/session-storage.ts';
import { capitalizeFirstLetter } from '../ui/text.ts';
import { getMeetingTypeDetailLevel } from './detail-level.ts';
import { EditNotesDialog } from './edit-notes-dialog.tsx';
import { getMeetingScope } from './meeting-scope.ts';
import { type NoteAction, NoteCategory } from './note-category.tsx';
import { editNote, type NoteDrafts } from './note-drafts.ts';
import {
  useChangeNoteDetailLevel,
  useDeleteNoteCategory,
  useEmailMeetingNote,
  useUpdateNoteCategory,
} from './notes.ts';
import { NotesConfirmDialog } from './notes-confirm-dialog.tsx';
import { NotesToolbar } from './notes-toolbar.tsx';
import { UpdateCategoryDialog } from './update-category-dialog.tsx';
import type { useSaveNotes } from './use-save-notes.ts';

interface Props {
  details: MeetingDetails;
  drafts: NoteDrafts;
  saving: ReturnType<typeof useSaveNotes>;
  readOnly: boolean;
}

type OpenDialog =
  { action: Exclude<NoteAction, 'copy'>; note: MeetingNote } | { action: 'level'; level: number };

/** The style that a member last chose for the meeting in this session, else its type's. */
function useDetailLevel({ meeting }: MeetingDetails) {
  const { data: types } = useMeetingTypes(meeting.teamId);
  const type = types?.find(({ $id }) => $id === meeting.meetingTypeId);
  const [chosen, setChosen] = useSessionStorage<number | null>(`noteDetailLevel-${meeting.$id}`, null);
  return [chosen ?? getMeetingTypeDetailLevel(type), setChosen] as const;
}

/** One handle for each note, to read what its editor shows. */
function useEditors() {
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

function useCopyNotes(editorOf: (noteId: string) => RefObject<EditorAccess | null>) {
  const { showAlert } = useAlertContext();
  const [, , copyText] = useCopyToClipboard();
  const copy = async (html: string, plainText: string) => {
    const copied = await copyText({ html, plainText });
    if (copied) showAlert('Copied to clipboard', 'success');
    else showAlert('Failed to copy to clipboard', 'error');
  };
  const read = ({ $id }: MeetingNote) => {
    const editor = editorOf($id).current;
    return { html: editor?.getHTML() ?? '', text: editor?.getText() ?? '' };
  };
  return {
    copyNote: (note: MeetingNote) => copy(read(note).html, read(note).text),
    copyAll: (notes: MeetingNote[]) => {
      const heading = ({ name }: MeetingNote) => `----${name}----\n`;
      return copy(
        notes.map((note) => heading(note) + read(note).html).join('<br><br>'),
        notes.map((note) => heading(note) + read(note).text).join('\n\n'),
      );
    },
  };
}

/** A meeting's notes by category, edited in place and saved together. */
export function NotesTab({ details, drafts, saving, readOnly }: Props) {
  const { meeting, contact } = details;
  const notes = details.meetingNotes ?? [];
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const { account } = useAccountContext();
  const { data: flags } = useGetIntegrationFlags({ teamId: ids.teamId, integrationType: contact?.source });
  const isPushedByHand =
    flags?.some(({ key, value }) => key === 'notesPushMode' && value === 'manual') ?? false;
  const isEdited = useStore(drafts, (state) => state.isEdited);
  const [detailLevel, setDetailLevel] = useDetailLevel(details);
  const editorOf = useEditors();
  const { copyNote, copyAll } = useCopyNotes(editorOf);
  const [dialog, setDialog] = useState<OpenDialog>();

  const levelChange = useChangeNoteDetailLevel();
  const mail = useEmailMeetingNote();

  const changeLevel = async (level: number) => {
    // The service rewrites what it has, so it gets the latest words first.
    if (!(await saving.saveDrafts())) return;
    levelChange.mutate({ ...ids, detailLevel: level }, { onSuccess: () => setDetailLevel(level) });
  };
  const save = () =>
    saving.handleUpdateMeetingNotes(
      isPushedByHand
        ? { push: false, success: 'Notes saved successfully' }
        : { push: true, success: 'Notes updated successfully' },
    );
  const act = (action: NoteAction, note: MeetingNote) => {
    if (action === 'copy') copyNote(note);
    else setDialog({ action, note });
  };

  return (
    <Stack spacing={2}>
      <NotesToolbar
        readOnly={readOnly}
        isPrivate={meeting.private}
        detailLevel={detailLevel}
        isChangingLevel={levelChange.isPending}
        isMailing={mail.isPending}
        isSaving={saving.isSaving}
        isEdited={isEdited}
        isPushedByHand={isPushedByHand}
        hasRecord={contact !== undefined}
        onAdd={() => {}}
        onChangeLevel={(level) => setDialog({ action: 'level', level })}
        onMail={async () => (await saving.saveDrafts()) && mail.mutate(ids)}
        onCopyAll={() =>
          copyAll(notes.filter(({ $id, combinedNote }) => drafts.getState().texts[$id] ?? combinedNote))
        }
        onPush={() =>
          saving.handleUpdateMeetingNotes({
            push: true,
            success: 'Notes pushed to ATS successfully',
            severity: 'success',
          })
        }
        onSave={save}
      />
      <div>
        {contact && meeting.notesPushedAt && (
          <Typography variant="body2">
            Pushed to {contact.source === 'cats' ? 'CATS' : capitalizeFirstLetter(contact.source)} ·{' '}
            {getShortDateTime(meeting.notesPushedAt)}
          </Typography>
        )}
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          Click anywhere to edit database notes and hit save when you're done.
        </Typography>
      </div>
      {notes.map((note) =>
        levelChange.isPending ? (
          <NotePlaceholder key={note.$id} />
        ) : (
          <NoteCategory
            key={note.$id}
            note={note}
            drafts={drafts}
            editor={editorOf(note.$id)}
            readOnly={readOnly}
            deleteScope={getMeetingScope('delete', meeting.accountId, account?.$id)}
            onAction={act}
          />
        ),
      )}
      {dialog && (
        <NotesDialog
          dialog={dialog}
          ids={ids}
          drafts={drafts}
          saveDrafts={saving.saveDrafts}
          onChangeLevel={changeLevel}
          onClose={() => setDialog(undefined)}
        />
      )}
    </Stack>
  );
}

interface DialogProps {
  dialog: OpenDialog;
  ids: { teamId: string; meetingId: string };
  drafts: NoteDrafts;
  saveDrafts: () => Promise<boolean>;
  onChangeLevel: (level: number) => void;
  onClose: () => void;
}

function NotesDialog({ dialog, ids, drafts, saveDrafts, onChangeLevel, onClose }: DialogProps) {
  const deletion = useDeleteNoteCategory();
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
          note={drafts.getState().texts[note.$id] ?? note.combinedNote ?? ''}
          onClose={onClose}
          onSave={(text) => editNote(drafts, note.$id, text)}
        />
      );
  }
}

function NotePlaceholder() {
  return (
    <Paper variant="outlined" sx={{ p: 2 }}>
      <Stack direction="row" sx={{ justifyContent: 'space-between', mb: 1 }}>
        <Skeleton animation={false} width={180} height={32} />
        <Skeleton animation={false} variant="circular" width={32} height={32} />
      </Stack>
      {Array.from({ length: 6 }, (_, line) => (
        <Skeleton key={line} animation={false} />
      ))}
    </Paper>
  );
}
