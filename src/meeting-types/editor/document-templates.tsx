import { Stack } from '@mui/material';
import { useId, useState } from 'react';
import { useFormContext } from 'react-hook-form';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import { EntriesEditor } from '../../ui/form/entries-editor.tsx';
import { FieldLabel, HelpSign } from '../../ui/form/field-label.tsx';
import { RHFCheckbox } from '../../ui/form/rhf-checkbox.tsx';
import { RHFTextEditor } from '../../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { newEntryId, useEntries } from '../../ui/form/use-entries.ts';
import { GenerateDialog } from './generate-dialog.tsx';
import { generateDocumentTemplate } from './generated-texts.ts';
import { AddButton, CardFoot, GenerateButton, ListIntro } from './list-pieces.tsx';
import type { TemplateEntry } from './meeting-type-form.ts';

const INTRO =
  'Streamline your post-meeting process by automatically generating necessary follow-up material such as emails.';

const newTemplate = (count: number): TemplateEntry => ({
  id: newEntryId(),
  name: `Document ${count + 1}`,
  value: '',
  upload: false,
  email: false,
});

/** The editor's section for the documents that the service writes after a meeting. */
export function DocumentTemplates({ teamId }: { teamId: string }) {
  const { setValue } = useFormContext();
  const templates = useEntries<TemplateEntry>('documentTemplates');
  const [isGenerating, setIsGenerating] = useState(false);
  const { entries, add, remove, selectedIndex } = templates;
  return (
    <>
      <EntriesEditor
        label="Follow-up templates"
        list={templates}
        canMove
        isFilled={({ name, value }) => name !== '' && value !== ''}
        intro={
          <ListIntro title={INTRO}>
            You currently have no follow-up material templates for your meeting type. Click the button below
            to add a follow-up material and get started!
          </ListIntro>
        }
        actions={<AddButton onClick={() => add(newTemplate(entries.length))}>Add Template</AddButton>}
        renderCard={(index) => (
          <DocumentTemplateCard
            path={`documentTemplates.${index}`}
            onGenerate={() => setIsGenerating(true)}
            onRemove={() => remove(index, 'before')}
          />
        )}
      />
      {isGenerating && (
        <GenerateDialog
          subject="Template"
          placeholder="Enter a prompt for the template"
          generate={(prompt) => generateDocumentTemplate({ teamId, prompt })}
          onInsert={(template) =>
            setValue(`documentTemplates.${selectedIndex}.value`, template, {
              shouldDirty: true,
              shouldValidate: true,
            })
          }
          onClose={() => setIsGenerating(false)}
        />
      )}
    </>
  );
}

interface CardProps {
  /** Path of the template in the form's values. */
  path: string;
  onGenerate: () => void;
  onRemove: () => void;
}

function DocumentTemplateCard({ path, onGenerate, onRemove }: CardProps) {
  const nameId = useId();
  return (
    <>
      <FieldLabel htmlFor={nameId}>Follow-up Material Name</FieldLabel>
      <RHFTextField
        id={nameId}
        name={`${path}.name`}
        placeholder="Enter a name for your follow-up material"
      />
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mt: 2, mb: 1 }}>
        <FieldLabel
          sx={{ mb: 0 }}
          help={{
            message:
              'Under follow-up material Generation, you must write out your prompts between brackets [ ].',
            onNext: knowldgeHubUrls.templateInfo,
          }}
        >
          Template
        </FieldLabel>
        <GenerateButton onClick={onGenerate} />
      </Stack>
      <RHFTextEditor name={`${path}.value`} label="Template" style={{ height: 248 }} />
      <Stack direction="row" sx={{ alignItems: 'center', mt: 2 }}>
        <RHFCheckbox name={`${path}.upload`} label="Upload to Tracking System" sx={{ ml: -1, mr: 1 }} />
        <HelpSign message="Selecting this option will attempt to automatically upload this document to your tracking system if a record is connected." />
      </Stack>
      <CardFoot removeLabel="Remove Template" onRemove={onRemove}>
        <RHFCheckbox
          name={`${path}.email`}
          label="Automatically receive by email after it's processed"
          sx={{ ml: -1 }}
        />
      </CardFoot>
    </>
  );
}
