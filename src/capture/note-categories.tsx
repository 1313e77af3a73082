import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useQueryClient } from '@tanstack/react-query';
import { memo, useEffect, useRef, useState } from 'react';
import { useAlertContext } from '../core/alerts.tsx';
import { type MeetingDetails, meetingDetailsQuery } from '../dashboard/meeting-details.ts';
import { DETAIL_BUTTONS } from '../meeting-types/meeting-types.ts';
import { AddCategoryDialog, type NewCategory } from '../ui/add-category-dialog.tsx';
import { Logger } from '../ui/logger.ts';
import { NoteTextArea } from '../ui/note-text-area.tsx';
import { CategorySelector } from './category-selector.tsx';
import { LiveAttachments, MOST_ATTACHMENTS } from './live-attachments.tsx';
import { useCreateNoteCategory } from './meeting-additions.ts';
import { getUnsavedText, saveTypedNote } from './note-saving.ts';
import { ScriptSekeleton } from './script-tab.tsx';

const SAVED_SHOWN_MS = 1000;
/** A save that hangs keeps nobody from going on to the next category. */
const LONGEST_LOCK_MS = 5000;

/** Saves notes as they are typed. `isSaving` holds until a moment after the last save has ended. */
function useNoteSaving({ teamId, $id: meetingId }: MeetingDetails['meeting']) {
  const { showAlert } = useAlertContext();
  const [isSaving, setIsSaving] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const endAfter = (milliseconds: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsSaving(false), milliseconds);
  };
  const save = async (meetingNoteId: string, manualNote: string) => {
    setIsSaving(true);
    endAfter(LONGEST_LOCK_MS);
    try {
      await saveTypedNote({ teamId, meetingId, meetingNoteId, manualNote });
    } catch (error) {
      Logger.error(error);
      showAlert('Could not update note', 'error');
    }
    endAfter(SAVED_SHOWN_MS);
  };
  return { isSaving, save };
}

/** The notes of a live meeting by category, and its attachments. */
export const NoteCategories = memo(function NoteCategories({ details }: { details: MeetingDetails }) {
  const { meeting } = details;
  const notes = details.meetingNotes ?? [];
  const [drafts, setDrafts] = useState<Record<string, string>>({});
  const [selectedId, setSelectedId] = useState<string>();
  const [isChanging, setIsChanging] = useState(false);
  const { isSaving, save } = useNoteSaving(meeting);
  const isWide = useMediaQuery('(min-width: 1000px)', { noSsr: true });

  const selected =
    notes.find(({ $id }) => $id === selectedId) ?? notes.find(({ name }) => name === 'General') ?? notes[0];
  const change = (noteId: string, text: string) => {
    setDrafts((before) => ({ ...before, [noteId]: text }));
    void save(noteId, text);
  };
  const shownAttachments = Math.min(meeting.documents.length, MOST_ATTACHMENTS);
  const taken = isWide ? 500 + shownAttachments * 50 : 670 + shownAttachments * 70;
  return (
    <Stack sx={{ gap: 1.5 }}>
      {isWide && (
        <Typography variant="h3" component="h2">
          Database Notes
        </Typography>
      )}
      <Box sx={{ display: 'flex', gap: 2, '@media (max-width: 959.95px)': { flexDirection: 'column' } }}>
        <Categories
          details={details}
          selectedId={selected?.$id}
          onSelect={setSelectedId}
          disabled={isChanging || isSaving}
        />
        {selected && (
          <Box sx={{ flexGrow: 1, minWidth: 0 }}>
            <NoteTextArea
              key={selected.$id}
              id={selected.$id}
              label={`Notes for ${selected.name}`}
              content={drafts[selected.$id] ?? getUnsavedText(selected.$id) ?? selected.manualNote ?? ''}
              onChange={change}
              onChanging={setIsChanging}
              style={{ height: `calc(100vh - ${taken}px)`, minHeight: 160 }}
            />
            <Typography
              variant="subtitle1"
              aria-live="polite"
              sx={{ minHeight: 16, mt: 0.5, color: 'info.main' }}
            >
              {isSaving && 'Your database notes are automatically being saved.'}
            </Typography>
            <LiveAttachments meeting={meeting} />
          </Box>
        )}
      </Box>
    </Stack>
  );
});

interface CategoriesProps {
  details: MeetingDetails;
  selectedId?: string;
  onSelect: (noteId: string) => void;
  disabled: boolean;
}

function Categories({ details, ...selector }: CategoriesProps) {
  const { teamId, $id: meetingId } = details.meeting;
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const { mutate } = useCreateNoteCategory();
  const [isAdding, setIsAdding] = useState(false);
  const add = (noteCategory: NewCategory) =>
    mutate(
      { teamId, meetingId, noteCategory },
      {
        onSuccess: async () => {
          await queryClient.invalidateQueries({ queryKey: meetingDetailsQuery(teamId, meetingId).queryKey });
          showAlert('Category added successfully.', 'success');
        },
      },
    );
  return (
    <>
      <CategorySelector notes={details.meetingNotes ?? []} onAdd={() => setIsAdding(true)} {...selector} />
      <AddCategoryDialog
        open={isAdding}
        onClose={() => setIsAdding(false)}
        onAddCategory={add}
        noteStyles={DETAIL_BUTTONS}
      />
    </>
  );
}

export function NoteCategoriesSkeleton() {
  return (
    <Stack direction="row" sx={{ gap: 3 }} aria-busy>
      <Stack sx={{ gap: 1, width: 150, flexShrink: 0 }}>
        <Skeleton width={100} />
        {Array.from({ length: 6 }, (_, chip) => (
          <Skeleton key={chip} variant="rounded" height={32} />
        ))}
      </Stack>
      <Box sx={{ flexGrow: 1 }}>
        <ScriptSekeleton />
      </Box>
    </Stack>
  );
}
