import { Box, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type ComponentProps, memo, useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useAccountContext } from '../../core/account.tsx';
import { BOTH_VERSIONS_STAND } from '../../core/api/error-texts.ts';
import { MOST_ATTACHMENTS } from '../../meetings/meeting.ts';
import type { MeetingDetails, MeetingNote } from '../../meetings/meeting-details.ts';
import { AddCategoryDialog } from '../../notes/category-dialog.tsx';
import { useHasDrafts, useNoteText, useShownNotes } from '../../notes/note-drafts.ts';
import { NoteTextArea } from '../../notes/note-text-area.tsx';
import { formatNotesRefusal, type TypedNotes, typedNotesOf } from '../../notes/typed-notes.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import type { EditorAccess } from '../../ui/editor/editor.tsx';
import { Logger } from '../../ui/logger.ts';
import { useHeldText } from '../../ui/typed-text/held-text.ts';
import { useNeededPage } from '../../ui/typed-text/page-guard.ts';
import { CategorySelector } from './category-selector.tsx';
import { LiveAttachments } from './live-attachments.tsx';
import { ScriptSekeleton } from './script-tab.tsx';

const SAVED_SHOWN_MS = 1000;

/**
 * Saves notes while they are typed. `isSaving` stays true until a moment after the last save, `refusal` until what it
 * names was mended.
 */
function useNoteSaving(typedNotes: TypedNotes) {
  const { showAlert } = useAlertContext();
  const [isSaving, setIsSaving] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const hasFailed = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const save = async () => {
    setIsSaving(true);
    clearTimeout(timer.current);
    try {
      await typedNotes.send();
      if (typedNotes.drafts.takeDispute()) showAlert(BOTH_VERSIONS_STAND, 'warning');
      hasFailed.current = false;
      setRefusal(undefined);
    } catch (error) {
      Logger.error(error);
      setRefusal(formatNotesRefusal(error));
      // The text is kept and sent again, so one message is enough during a conversation.
      if (!hasFailed.current) showAlert('Could not update note', 'error');
      hasFailed.current = true;
    }
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsSaving(false), SAVED_SHOWN_MS);
  };
  return { isSaving, refusal, save };
}

/**
 * The note that is being written, with the key of its field. The field stays when the member chooses another note, so
 * that typing goes on there. When a colleague deletes the note, another field opens, so that no word lands in a note
 * that the member hasn't chosen. `textId` stays the same when the note replaces a deleted one.
 */
function useSelectedNote(notes: MeetingNote[], { drafts }: TypedNotes) {
  const [selectedId, select] = useState('');
  const successor = useStore(drafts.store, ({ successors }) => successors[selectedId]);
  const chosen = notes.find(({ $id }) => $id === (successor ?? selectedId));
  const selected = chosen ?? notes.find(({ name }) => name === 'General') ?? notes[0];
  const [field, setField] = useState({ noteId: selected?.$id, key: 0 });
  if (field.noteId !== selected?.$id) {
    setField({ noteId: selected?.$id, key: chosen ? field.key : field.key + 1 });
  }
  const textId = selected?.$id === successor ? selectedId : selected?.$id;
  return { selected, isChosen: chosen !== undefined, textId, fieldKey: field.key, select };
}

/** The notes of a live meeting by category, and its attachments. */
export const NoteCategories = memo(function NoteCategories({ details }: { details: MeetingDetails }) {
  const { meeting } = details;
  const { account } = useAccountContext();
  const [typedNotes] = useState(() => typedNotesOf(account?.$id ?? '', meeting.teamId, meeting.$id));
  const { drafts } = typedNotes;
  const notes = useShownNotes(details.meetingNotes ?? [], drafts);
  const { selected, isChosen, textId, fieldKey, select } = useSelectedNote(notes, typedNotes);
  const { isSaving, refusal, save } = useNoteSaving(typedNotes);
  // Refused words can still be copied, also by a member who may not open the page again.
  const isUnsaved = useHasDrafts(drafts);
  useHeldText(isUnsaved && refusal !== undefined);
  const isWide = useMediaQuery('(min-width: 1000px)', { noSsr: true });
  const field = useRef<EditorAccess>(null);
  // Without a keyboard, a focused field would open one on the screen.
  const hasKeyboard = useMediaQuery('(hover: hover)', { noSsr: true });
  const focusNote = () => {
    if (hasKeyboard) field.current?.focus();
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
          notes={notes}
          selectedId={selected?.$id}
          onSelect={select}
          onChosen={focusNote}
        />
        {selected && (
          <Box sx={{ flexGrow: 1, minWidth: 0 }}>
            <NoteField
              key={fieldKey}
              note={selected}
              typedNotes={typedNotes}
              textId={textId}
              // Another category opens only by a press, not by a colleague's change of the list.
              onTyped={(id) => isChosen || select(id)}
              onPause={save}
              reference={field}
              style={{ height: `calc(100vh - ${taken}px)`, minHeight: 160 }}
            />
            <Typography
              variant="subtitle1"
              aria-live="polite"
              sx={{ minHeight: 16, mt: 0.5, color: refusal ? 'error.dark' : 'info.dark' }}
            >
              {refusal ?? (isSaving && 'Your database notes are automatically being saved.')}
            </Typography>
            <LiveAttachments meeting={meeting} />
          </Box>
        )}
      </Box>
    </Stack>
  );
});

interface FieldProps extends Pick<ComponentProps<typeof NoteTextArea>, 'reference' | 'style' | 'textId'> {
  note: MeetingNote;
  typedNotes: TypedNotes;
  onTyped: (noteId: string) => void;
  onPause: () => void;
}

/** Editor of one note. It is a component of its own so that typing redraws nothing else. */
function NoteField({ note, typedNotes, onTyped, onPause, ...field }: FieldProps) {
  const text = useNoteText(typedNotes.drafts, note);
  useNeededPage(useHasDrafts(typedNotes.drafts), typedNotes.drafts.dropAll);
  return (
    <NoteTextArea
      {...field}
      id={note.$id}
      label={`Notes for ${note.name}`}
      content={text}
      onTyped={(id, manualNote) => {
        onTyped(id);
        typedNotes.keep(note, manualNote);
      }}
      onChange={onPause}
    />
  );
}

interface CategoriesProps {
  details: MeetingDetails;
  notes: MeetingNote[];
  selectedId?: string;
  onSelect: (noteId: string) => void;
  onChosen: () => void;
}

function Categories({ details: { meeting }, ...selector }: CategoriesProps) {
  const [isAdding, setIsAdding] = useState(false);
  return (
    <>
      <CategorySelector onAdd={() => setIsAdding(true)} {...selector} />
      {isAdding && (
        <AddCategoryDialog
          meeting={{ teamId: meeting.teamId, meetingId: meeting.$id }}
          success="Category added successfully."
          onClose={() => setIsAdding(false)}
        />
      )}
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
