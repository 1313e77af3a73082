import { Paper, Skeleton, Stack, Typography } from '@mui/material';
import { format } from 'date-fns/format';
import { useState } from 'react';
import { systemName } from '../integrations/integration-catalog.ts';
import { useGetIntegrationFlags } from '../integrations/integration-flags.ts';
import { useMeetingTypes } from '../meeting-types/meeting-types.ts';
import type { MeetingDetails, MeetingNote } from '../meetings/meeting-details.ts';
import { useMeetingRights } from '../meetings/meeting-rights.ts';
import { useMeetingPostHog } from '../meetings/meeting-tracking.ts';
import { type NoteDrafts, useHasDrafts, useShownNotes } from '../notes/note-drafts.ts';
import { tellWaiting, useChangeNoteDetailLevel, useEmailMeetingNote } from '../notes/notes.ts';
import type { useSaveNotes } from '../notes/use-save-notes.ts';
import { useSessionStorage } from '../ui/session-storage.ts';
import { hasText } from '../ui/text.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { getMeetingTypeDetailLevel } from './detail-level.ts';
import { type NoteAction, NoteCategory } from './note-category.tsx';
import { NotesDialog, type OpenDialog } from './notes-dialog.tsx';
import { NotesToolbar } from './notes-toolbar.tsx';
import { useCopyNotes, useEditors } from './use-copy-notes.ts';

interface Props {
  details: MeetingDetails;
  drafts: NoteDrafts;
  saving: ReturnType<typeof useSaveNotes>;
  readOnly: boolean;
}

/** The note style that the member last chose in this session or, without one, that of the meeting's type. */
function useDetailLevel({ meeting }: MeetingDetails) {
  const { data: types } = useMeetingTypes(meeting.teamId);
  const type = types?.find(({ $id }) => $id === meeting.meetingTypeId);
  const [chosen, setChosen] = useSessionStorage<number | null>(`noteDetailLevel-${meeting.$id}`, null);
  return [chosen ?? getMeetingTypeDetailLevel(type), setChosen] as const;
}

/** Hint above the notes, for members who are about to edit them. */
function hintFor(
  { areTextsDue, areNotesRefused, adviceOnTexts }: MeetingDetails,
  readOnly: boolean,
): string | undefined {
  if (adviceOnTexts) {
    return `${adviceOnTexts} Better texts then appear here by themselves, and your changes stay.`;
  }
  if (areTextsDue) {
    return 'Noterra is still writing. New notes appear here by themselves, and your changes stay.';
  }
  if (areNotesRefused)
    return 'The language model could not write all of these notes. What was typed is here.';
  return readOnly ? undefined : "Click anywhere to edit database notes and hit save when you're done.";
}

function whyNotPushed({ meeting, meetingNotes }: MeetingDetails, isAnythingDue: boolean): string {
  if (meeting.private) return 'ATS sync for this meeting is paused because it is private.';
  const waiting = tellWaiting(meetingNotes);
  if (!isAnythingDue && waiting) return waiting;
  return meeting.hasSampleTalk && !meeting.notesPushedAt && !isAnythingDue
    ? 'The talk of this meeting is a sample, so only what you type goes into your ATS.'
    : '';
}

/** The tab with a meeting's notes by category. They are edited in place and saved together. */
export function NotesTab({ details, drafts, saving, readOnly }: Props) {
  const { meeting, contact } = details;
  const notes = useShownNotes(details.meetingNotes ?? [], drafts);
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const can = useMeetingRights(meeting.accountId);
  const { data: flags } = useGetIntegrationFlags({ teamId: ids.teamId, integrationType: contact?.source });
  const isPushedByHand =
    flags?.some(({ key, value }) => key === 'notesPushMode' && value === 'manual') ?? false;
  const isUnsaved = useHasDrafts(drafts);
  const isPushDue =
    details.isPushDue ?? (saving.failedPush !== undefined || meeting.statusNotesPush === 'failed');
  const [detailLevel, setDetailLevel] = useDetailLevel(details);
  const editorOf = useEditors();
  const { copyNote, copyAll } = useCopyNotes(editorOf, drafts);
  const { trackDatabaseNotesEdited } = useMeetingPostHog(ids);
  const [hadPriorContent] = useState(() => notes.some(({ combinedNote }) => combinedNote?.trim()));
  /** Whether "Save" was used since the last push. It stays enabled then, where pushing is a step of its own. */
  const [wasSaved, setWasSaved] = useState(false);
  const [dialog, setDialog] = useState<OpenDialog>();
  const hint = hintFor(details, readOnly);

  const levelChange = useChangeNoteDetailLevel();
  const mail = useEmailMeetingNote();

  const changeLevel = async (level: number) => {
    // The service rewrites the saved text, so the latest words must be saved first.
    if (!(await saving.saveDrafts())) return;
    levelChange.mutate({ ...ids, detailLevel: level }, { onSuccess: () => setDetailLevel(level) });
  };
  const sendMail = useOneAtATime(async () => {
    // The service e-mails the saved text.
    if (await saving.saveDrafts()) await mail.mutate(ids);
  });
  const save = () => {
    setWasSaved(true);
    trackDatabaseNotesEdited(hadPriorContent);
    saving.handleUpdateMeetingNotes(
      isPushedByHand
        ? { push: false, success: 'Notes saved successfully' }
        : { push: true, success: 'Notes updated successfully' },
    );
  };
  const push = () => {
    setWasSaved(false);
    saving.handleUpdateMeetingNotes({
      push: true,
      success: 'Notes pushed to ATS successfully',
      severity: 'success',
    });
  };
  /** Saves and pushes the present notes while a new category is added. */
  const sendWritten = () => {
    if (!isUnsaved && !isPushDue) return;
    saving.handleUpdateMeetingNotes({ push: true, success: 'Notes updated successfully' });
  };
  const act = (action: NoteAction, note: MeetingNote) => {
    if (action === 'copy') copyNote(note);
    else setDialog({ action, note });
  };

  return (
    <Stack spacing={2}>
      <NotesToolbar
        readOnly={readOnly}
        isPrivate={meeting.private}
        pushRefusal={whyNotPushed(details, isUnsaved || isPushDue)}
        detailLevel={detailLevel}
        isChangingLevel={levelChange.isPending}
        isMailing={mail.isPending}
        isSaving={saving.isSaving}
        isSaveDue={isUnsaved || (isPushedByHand ? wasSaved : isPushDue)}
        isPushedByHand={isPushedByHand}
        hasRecord={contact !== undefined}
        onAdd={() => setDialog({ action: 'add' })}
        onChangeLevel={(level) => setDialog({ action: 'level', level })}
        onMail={sendMail}
        onCopyAll={() => copyAll(notes.filter((note) => hasText(drafts.textOf(note))))}
        onPush={push}
        onSave={save}
      />
      <div>
        {contact && meeting.notesPushedAt && (
          <Typography variant="body2">
            Pushed to {systemName(contact.source)} ·{' '}
            {format(meeting.notesPushedAt, "MMM d, yyyy 'at' h:mm a")}
          </Typography>
        )}
        {hint && (
          <Typography variant="body2" sx={{ color: 'text.secondary' }}>
            {hint}
          </Typography>
        )}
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
            canDelete={can.delete}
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
          onAdd={sendWritten}
          onChangeLevel={changeLevel}
          onClose={() => setDialog(undefined)}
        />
      )}
    </Stack>
  );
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
