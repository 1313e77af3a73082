import { yupResolver } from '@hookform/resolvers/yup';
import { FormControlLabel, Stack, Typography } from '@mui/material';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { object } from 'yup';
import { categoryFields } from '../meeting-types/category-fields.ts';
import {
  EMPTY_CATEGORY,
  LONGEST_NOTE_PROMPT,
  type NoteCategoryTemplate,
} from '../meeting-types/note-category.ts';
import { NoteStyleField } from '../meeting-types/note-style-field.tsx';
import type { MeetingIds } from '../meetings/meeting.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { ContentPanel } from '../ui/content-panel.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { RHFTextEditor } from '../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { useCreateNoteCategory, useUpdateNoteCategory } from './notes.ts';

const schema = object(categoryFields);

interface AddProps {
  meeting: MeetingIds;
  /** Text of the alert once the category is added. */
  success?: string;
  /** Called when the category is sent. */
  onAdd?: () => void;
  onClose: () => void;
}

export function AddCategoryDialog({ meeting, success, onAdd, onClose }: AddProps) {
  const { mutate } = useCreateNoteCategory(success);
  const add = (noteCategory: NoteCategoryTemplate) => {
    onAdd?.();
    return mutate({ ...meeting, noteCategory }, { onSuccess: onClose });
  };
  return <CategoryDialog meeting={meeting} onClose={onClose} onSubmit={add} />;
}

interface UpdateProps {
  meeting: MeetingIds;
  category: MeetingNote;
  /**
   * Saves the drafts first, since the service rewrites the note from the saved text. False if that failed,
   * which was then reported.
   */
  saveDrafts: () => Promise<boolean>;
  onClose: () => void;
}

/** Dialog that changes a category's title, prompt and style. */
export function UpdateCategoryDialog({ meeting, category, saveDrafts, onClose }: UpdateProps) {
  const { mutate } = useUpdateNoteCategory();
  const update = async (noteCategory: NoteCategoryTemplate) => {
    if (!(await saveDrafts())) return;
    await mutate({ ...meeting, opened: category, noteCategory }, { onSuccess: onClose });
  };
  return <CategoryDialog meeting={meeting} category={category} onClose={onClose} onSubmit={update} />;
}

interface Props {
  meeting: MeetingIds;
  /** The category to change; absent for a new one. */
  category?: MeetingNote;
  onClose: () => void;
  onSubmit: (category: NoteCategoryTemplate) => Promise<unknown>;
}

function CategoryDialog({ meeting, category, onClose, onSubmit }: Props) {
  const nameId = useId();
  const { name, prompt, manualOnly, detailLevel, externalFieldIds } = category ?? EMPTY_CATEGORY;
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { name, prompt: prompt ?? '', manualOnly, detailLevel, externalFieldIds },
  });
  const isManual = methods.watch('manualOnly');
  return (
    <DialogFrame
      title={category ? 'Update Note' : 'Add a Database Note'}
      onClose={onClose}
      methods={methods}
      keptAs={`category ${meeting.meetingId} ${category?.$id ?? ''}`}
      submitLabel={category ? 'Update' : 'Add Note'}
      onSubmit={onSubmit}
      width={category ? 900 : 600}
    >
      <Stack sx={{ gap: 2 }}>
        {category ? (
          <ContentPanel color="warning" title="Attention!">
            Any manual notes added after the call may be lost if you update this category.
          </ContentPanel>
        ) : (
          <Typography sx={{ color: 'text.secondary' }}>
            Add a database note just for this call. We will takes notes for you.
          </Typography>
        )}
        <div>
          <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
            <Typography component="label" htmlFor={nameId} sx={{ fontWeight: 600 }}>
              Note Title
            </Typography>
            <FormControlLabel
              control={<RHFSwitch name="manualOnly" />}
              label="Manual Only"
              sx={{ gap: 1, mx: 0 }}
            />
          </Stack>
          <RHFTextField
            id={nameId}
            name="name"
            autoFocus
            placeholder={category ? 'Enter a name for your category' : 'Enter a title of your note'}
          />
        </div>
        <div>
          <Typography sx={{ mb: 1, fontWeight: 600 }}>Prompt</Typography>
          {category ? (
            <RHFTextEditor
              name="prompt"
              label="Prompt"
              placeholder="Enter a prompt for your category"
              charLimit={LONGEST_NOTE_PROMPT}
              disabled={isManual}
              style={{ height: 'max(72px, 100vh - 727px)' }}
            />
          ) : (
            <RHFTextField
              name="prompt"
              multiline
              rows={5}
              disabled={isManual}
              slotProps={{ htmlInput: { 'aria-label': 'Prompt' } }}
              placeholder="Describe what you want this note to be about? e.g What is the participants expected compensation range?"
            />
          )}
        </div>
        <NoteStyleField name="detailLevel" disabled={isManual} />
      </Stack>
    </DialogFrame>
  );
}
