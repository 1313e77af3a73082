import { Button, IconButton, Stack } from '@mui/material';
import { useFieldArray, useFormContext } from 'react-hook-form';
import { AppIcon } from '../../ui/app-icon.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { newEntryId } from '../../ui/form/use-entries.ts';
import { MOST_QUESTIONS } from '../type-rules.ts';
import { LibraryIntro } from './library-intro.tsx';

export function Questions() {
  const { control } = useFormContext();
  const { fields, append, remove } = useFieldArray({ control, name: 'questions', keyName: 'key' });
  const add = (
    <Button
      size="small"
      variant="outlined"
      color="grey"
      startIcon={<AppIcon icon="mdi:plus" />}
      onClick={() => append({ id: newEntryId(), value: '' })}
    >
      {fields.length === 0 ? 'Add Question' : 'Add Another Question'}
    </Button>
  );
  if (fields.length === 0) {
    return (
      <LibraryIntro text="Click to start adding interview questions to your Content Library. You can use these to start a new meeting type.">
        {add}
      </LibraryIntro>
    );
  }
  return (
    <Stack sx={{ gap: 2, maxWidth: 800, mx: 'auto', alignItems: 'flex-start' }}>
      {fields.map(({ key }, index) => (
        <Stack key={key} direction="row" sx={{ gap: 1, width: '100%' }}>
          <RHFTextField
            name={`questions.${index}.value`}
            multiline
            placeholder="Enter a question"
            slotProps={{ htmlInput: { 'aria-label': `Question ${index + 1}` } }}
          />
          <IconButton
            color="error"
            aria-label={`Remove question ${index + 1}`}
            onClick={() => remove(index)}
            sx={{ flexShrink: 0, width: 40, height: 40, border: 1, borderRadius: 1 }}
          >
            <AppIcon icon="mdi:delete-outline" />
          </IconButton>
        </Stack>
      ))}
      {fields.length < MOST_QUESTIONS && add}
    </Stack>
  );
}
