import { yupResolver } from '@hookform/resolvers/yup';
import { Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { LONGEST_REWRITE_PROMPT } from '../core/text-limits.ts';
import { WithoutModel } from '../core/without-model.tsx';
import type { MeetingIds } from '../meetings/meeting.ts';
import { type NoteText, useRegenerateExistingNoteCategories } from '../notes/notes.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFPromptField } from '../ui/form/rhf-prompt-field.tsx';
import { RHFTextEditor } from '../ui/form/rhf-text-editor.tsx';
import { CONTENT_HEIGHT } from '../ui/styled-dialog.tsx';
import { hasText } from '../ui/text.ts';

const schema = object({
  note: string().default('').test('filled', 'Note is required', hasText),
  prompt: string()
    .default('')
    .max(LONGEST_REWRITE_PROMPT, `Prompt must be less than ${LONGEST_REWRITE_PROMPT} characters`),
});

interface Props extends NoteText {
  meeting: MeetingIds;
  onClose: () => void;
  /** Receives the edited text. The dialog itself saves nothing. */
  onSave: (note: string) => void;
}

/** Dialog that edits one note, by hand or by a prompt for the service. */
export function EditNotesDialog({ meeting, name, note, onClose, onSave }: Props) {
  const { showAlert } = useAlertContext();
  const rewriting = useRegenerateExistingNoteCategories();
  const methods = useForm({ resolver: yupResolver(schema), defaultValues: { note, prompt: '' } });

  const rewrite = async () => {
    if (rewriting.isPending || !(await methods.trigger('prompt'))) return;
    const { note: current, prompt } = methods.getValues();
    if (!prompt) return showAlert('Prompt is required to AI edit document', 'error');
    const noteCategories = [{ name, note: current }];
    await rewriting.mutate(
      { ...meeting, noteCategories, prompt },
      {
        onSuccess: ({ data }) => {
          methods.setValue('note', data[0]?.note ?? current, { shouldDirty: true });
          // The next one may have been typed meanwhile.
          if (methods.getValues('prompt') === prompt) methods.setValue('prompt', '');
        },
      },
    );
  };

  return (
    <DialogFrame
      title="Edit Notes"
      onClose={onClose}
      methods={methods}
      keptAs={`note ${meeting.meetingId} ${name}`}
      submitLabel="Save"
      canSubmit={!rewriting.isPending}
      onSubmit={(values) => {
        onSave(values.note);
        onClose();
      }}
      width={900}
      // It tells what helps, and stays for as long as it takes to read.
      error={rewriting.isPending ? undefined : rewriting.errorText}
    >
      <Typography sx={{ mb: 2, color: 'text.secondary' }}>
        Write a prompt to change any details. You can change names, misspelled words, or even the formatting
        of the notes.
      </Typography>
      <WithoutModel>
        One change at a time works, as in “Replace Dan with Daniel”, “As bullets” or “Max 5 sentences”.
      </WithoutModel>
      <Typography variant="h4" component="h3" sx={{ mb: 1 }}>
        {name}
      </Typography>
      <RHFTextEditor
        name="note"
        label={name}
        disabled={rewriting.isPending}
        style={{ height: `min(35vh, ${CONTENT_HEIGHT} - 444px)`, minHeight: 96 }}
      />
      <RHFPromptField
        name="prompt"
        placeholder="Ask Noterra AI to edit the notes"
        isPending={rewriting.isPending}
        onSend={rewrite}
        maxCharacters={LONGEST_REWRITE_PROMPT}
      />
    </DialogFrame>
  );
}
