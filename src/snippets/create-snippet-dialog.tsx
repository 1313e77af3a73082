import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { LONGEST_SNIPPET_DESCRIPTION, LONGEST_SNIPPET_NAME } from '../core/text-limits.ts';
import type { MeetingIds, RecordingSnippet } from '../meetings/meeting.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { useCreateRecordingSnippet, useRefusedSnippet } from './snippets.ts';
import type { Stretch } from './stretch.ts';

const schema = object({
  title: string().label('Snippet Name').matches(/\S/, 'Please name the snippet.').defined(),
  description: string().defined(),
});

interface Props {
  meeting: MeetingIds;
  stretch: Stretch;
  mediaType: RecordingSnippet['mediaType'];
  onClose: () => void;
}

/** Asks for a snippet's name and closes at once; the service makes the snippet meanwhile. */
export function CreateSnippetDialog({ meeting, stretch, mediaType, onClose }: Props) {
  const { mutate } = useCreateRecordingSnippet();
  const { title = '', description = '' } = useRefusedSnippet(meeting) ?? {};
  const methods = useForm({ resolver: yupResolver(schema), defaultValues: { title, description } });
  return (
    <DialogFrame
      title="Snippet"
      onClose={onClose}
      width={492}
      dividers
      methods={methods}
      keptAs={`new snippet ${meeting.meetingId}`}
      submitLabel="Create"
      canSubmit={methods.watch('title').trim() !== ''}
      onSubmit={(named) => {
        mutate({ ...meeting, snippet: { ...named, ...stretch, mediaType } });
        onClose();
      }}
    >
      <Stack sx={{ gap: 2, pt: 1 }}>
        <RHFTextField
          name="title"
          label="Snippet Name"
          maxCharacters={LONGEST_SNIPPET_NAME}
          unit="characters"
          autoFocus
        />
        <RHFTextField
          name="description"
          label="Description (optional)"
          placeholder="Enter Description"
          multiline
          rows={4}
          maxCharacters={LONGEST_SNIPPET_DESCRIPTION}
          unit="characters"
        />
      </Stack>
    </DialogFrame>
  );
}
