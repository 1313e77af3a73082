import { Box, Button, Stack, Typography } from '@mui/material';
import { useId, useState } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { EntriesEditor } from '../../ui/form/entries-editor.tsx';
import { FieldLabel } from '../../ui/form/field-label.tsx';
import { RHFTextEditor } from '../../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { newEntryId, useEntries } from '../../ui/form/use-entries.ts';
import { MOST_TEMPLATES } from '../type-rules.ts';
import type { LibraryTemplate } from './library-form.ts';
import { LibraryIntro } from './library-intro.tsx';
import { UploadTemplateDialog } from './upload-template-dialog.tsx';

export function DocumentTemplates({ teamId }: { teamId: string }) {
  const templates = useEntries<LibraryTemplate>('documentTemplates');
  const [isUploading, setIsUploading] = useState(false);
  const { entries, add, remove } = templates;

  const actions = entries.length < MOST_TEMPLATES && (
    <Stack direction="row" sx={{ gap: 1, width: '100%', maxWidth: 325 }}>
      <Button
        fullWidth
        variant="outlined"
        startIcon={<AppIcon icon="mdi:upload" />}
        onClick={() => setIsUploading(true)}
      >
        Upload
      </Button>
      <Button
        fullWidth
        variant="outlined"
        color="grey"
        startIcon={<AppIcon icon="mdi:plus" />}
        onClick={() => add({ id: newEntryId(), name: `Document ${entries.length + 1}`, value: '' })}
        sx={{ whiteSpace: 'nowrap' }}
      >
        Add Template
      </Button>
    </Stack>
  );
  return (
    <>
      {entries.length === 0 ? (
        <LibraryIntro text="Click to start adding follow-up templates to your Content Library. You can use these to start a new meeting type.">
          {actions}
        </LibraryIntro>
      ) : (
        <EntriesEditor
          label="Follow-up templates"
          list={templates}
          isFilled={({ name, value }) => name !== '' && value !== ''}
          actions={actions}
          onRemove={(index) => remove(index, 'after')}
          picture={
            <Box sx={{ display: 'flex', color: 'primary.main' }}>
              <AppIcon icon="mdi:file-document-outline" width={40} height={56} />
            </Box>
          }
          renderCard={(index) => <DocumentTemplateCard path={`documentTemplates.${index}`} />}
        />
      )}
      {isUploading && (
        <UploadTemplateDialog
          teamId={teamId}
          onUpload={({ name, value }) => {
            add({ id: newEntryId(), name: freeName(name, entries), value });
            setIsUploading(false);
          }}
          onClose={() => setIsUploading(false)}
        />
      )}
    </>
  );
}

/** The file's name, numbered if needed: two files may share a name, two templates may not. */
function freeName(name: string, others: LibraryTemplate[]): string {
  const names = others.map((other) => other.name);
  const numbered = others.map((_, index) => `${name} ${index + 2}`);
  return [name, ...numbered].find((one) => !names.includes(one)) ?? name;
}

function DocumentTemplateCard({ path }: { path: string }) {
  const nameId = useId();
  return (
    <>
      <FieldLabel htmlFor={nameId}>Name</FieldLabel>
      <RHFTextField id={nameId} name={`${path}.name`} placeholder="Enter a name for the template" />
      <FieldLabel sx={{ mt: 2 }}>Template</FieldLabel>
      <RHFTextEditor
        name={`${path}.value`}
        label="Template"
        placeholder="Copy and paste a template here so AI can generate a similar document."
        style={{ height: 380 }}
      />
      <Typography variant="body2" color="textSecondary" sx={{ mt: 1 }}>
        Fill out the template with the details you want. Ensure to use square brackets [] around any dynamic
        data. Example: [participant’s name] has worked in [industry] for [number of years].
      </Typography>
    </>
  );
}
