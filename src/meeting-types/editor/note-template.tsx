import { Stack, Tooltip, Typography } from '@mui/material';
import { useId } from 'react';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import { EntriesEditor } from '../../ui/form/entries-editor.tsx';
import { FieldLabel, HelpSign } from '../../ui/form/field-label.tsx';
import { RHFCheckbox } from '../../ui/form/rhf-checkbox.tsx';
import { RHFSwitch } from '../../ui/form/rhf-switch.tsx';
import { RHFTextEditor } from '../../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { newEntryId, useEntries } from '../../ui/form/use-entries.ts';
import { hasText } from '../../ui/text.ts';
import { EMPTY_CATEGORY, LONGEST_NOTE_PROMPT } from '../note-category.ts';
import { NoteStyleField } from '../note-style-field.tsx';
import { AddButton, CardFoot, ListIntro } from './list-pieces.tsx';
import type { NoteCategory } from './meeting-type-form.ts';

const INTRO =
  "Notes are an aspect of meeting types where the user can write out prompts that will generate notes based on the transcript. They are used to generate the notes that will be sent over to the user's ATS system.";

const newCategory = (count: number): NoteCategory => ({
  ...EMPTY_CATEGORY,
  id: newEntryId(),
  name: `Category ${count + 1}`,
});

/** The editor's section for note categories: those that the service writes and those that members write. */
export function NoteTemplate() {
  const categories = useEntries<NoteCategory>('noteTemplate.categories');
  const { entries, add, remove } = categories;
  return (
    <EntriesEditor
      label="Note categories"
      list={categories}
      canMove
      isFilled={({ name, manualOnly, prompt }) => name !== '' && (manualOnly || hasText(prompt))}
      intro={
        <ListIntro title={INTRO}>
          You currently have no note categories for your meeting type. Click the button below to add a
          category and get started!
        </ListIntro>
      }
      actions={
        <>
          <AddButton onClick={() => add(newCategory(entries.length))}>Add Note</AddButton>
          <Tooltip
            describeChild
            title="When enabled, we will automatically send an email with all the meeting notes combined to the meeting owner"
          >
            <div>
              <RHFCheckbox
                name="noteTemplate.email"
                label="Automatically email combined meeting notes"
                sx={{ ml: -1 }}
                slotProps={{ typography: { sx: { fontWeight: 700, color: 'text.secondary' } } }}
              />
            </div>
          </Tooltip>
        </>
      }
      renderCard={(index, { manualOnly }) => (
        <CategoryCard
          path={`noteTemplate.categories.${index}`}
          manualOnly={manualOnly}
          onRemove={() => remove(index, 'before')}
        />
      )}
    />
  );
}

interface CategoryCardProps {
  /** Path of the category in the form's values. */
  path: string;
  manualOnly: boolean;
  onRemove: () => void;
}

function CategoryCard({ path, manualOnly, onRemove }: CategoryCardProps) {
  const nameId = useId();
  return (
    <Stack sx={{ gap: 2 }}>
      <div>
        <Stack
          direction="row"
          sx={{ flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 1, mb: 1 }}
        >
          <FieldLabel htmlFor={nameId} sx={{ mb: 0 }}>
            Note Title
          </FieldLabel>
          <Stack direction="row" sx={{ alignItems: 'center', gap: 0.75 }}>
            <RHFSwitch name={`${path}.manualOnly`} aria-label="Manual Only" />
            <Typography sx={{ fontWeight: 700, color: 'text.secondary' }}>Manual Only</Typography>
            <HelpSign
              message='By enabling "Manual Only", this category will no longer generate AI notes, and will no longer accept a prompt. You will write all notes for this category manually during the call.'
              onNext={knowldgeHubUrls.manualOnly}
            />
          </Stack>
        </Stack>
        <RHFTextField id={nameId} name={`${path}.name`} placeholder="Enter a name for your category" />
      </div>
      <div>
        <FieldLabel
          help={{
            message:
              "Here you can write out prompts that are used to generate your notes at the end of the call. Specify what you want answered for your notes. Try writing something like a question, or a task (What is... Summarize...). e.g. Summarize the participant's work history and responsibilities.",
            onNext: knowldgeHubUrls.promptInfo,
          }}
        >
          Prompt
        </FieldLabel>
        <RHFTextEditor
          name={`${path}.prompt`}
          label="Prompt"
          placeholder="Enter a prompt for your category"
          charLimit={LONGEST_NOTE_PROMPT}
          disabled={manualOnly}
          style={{ height: 215 }}
        />
      </div>
      <NoteStyleField name={`${path}.detailLevel`} disabled={manualOnly} />
      <CardFoot removeLabel="Remove Note" onRemove={onRemove} />
    </Stack>
  );
}
