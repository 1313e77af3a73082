import { Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useFormContext } from 'react-hook-form';
import { EntriesEditor } from '../../ui/form/entries-editor.tsx';
import { RHFTextEditor } from '../../ui/form/rhf-text-editor.tsx';
import { newEntryId, useEntries } from '../../ui/form/use-entries.ts';
import { hasText } from '../../ui/text.ts';
import { LONGEST_PAGE } from '../type-rules.ts';
import { GenerateDialog } from './generate-dialog.tsx';
import { generateScript } from './generated-texts.ts';
import { AddButton, CardFoot, GenerateButton, ListIntro } from './list-pieces.tsx';
import type { ScriptPage } from './meeting-type-form.ts';

const INTRO =
  'Add a script to your meetings to guide discussions. It can include important questions to be asked during the meeting. Scripts will not affect what AI writes, rather they are used to help keep track of your discussions.';

/** The editor's section for the script pages that members read from during a meeting. */
export function Scripts({ teamId }: { teamId: string }) {
  const { setValue } = useFormContext();
  const pages = useEntries<ScriptPage>('pages');
  const [isGenerating, setIsGenerating] = useState(false);
  const { entries, add, remove, selectedIndex } = pages;
  return (
    <>
      <EntriesEditor
        label="Script pages"
        list={pages}
        canMove
        isFilled={({ text }) => hasText(text)}
        intro={<ListIntro title={INTRO}>Add a page to start creating your script!</ListIntro>}
        actions={
          <AddButton onClick={() => add({ id: newEntryId(), name: `Page ${entries.length + 1}`, text: '' })}>
            Add Page
          </AddButton>
        }
        renderCard={(index, { name }) => (
          <>
            <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
              <Typography sx={{ fontWeight: 600 }}>{name}</Typography>
              <GenerateButton onClick={() => setIsGenerating(true)} />
            </Stack>
            <RHFTextEditor
              name={`pages.${index}.text`}
              label={name}
              charLimit={LONGEST_PAGE}
              style={{ height: 400 }}
            />
            <CardFoot removeLabel="Remove Page" onRemove={() => remove(index, 'before')} />
          </>
        )}
      />
      {isGenerating && (
        <GenerateDialog
          subject="Script"
          placeholder={
            'Enter a prompt for the script. For example, "A script for a software engineer interview with headings"'
          }
          generate={(prompt) => generateScript({ teamId, prompt })}
          onInsert={(script) =>
            setValue(`pages.${selectedIndex}.text`, script, { shouldDirty: true, shouldValidate: true })
          }
          onClose={() => setIsGenerating(false)}
        />
      )}
    </>
  );
}
