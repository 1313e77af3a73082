import { yupResolver } from '@hookform/resolvers/yup';
import { Typography } from '@mui/material';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { LONGEST_TYPE_NAME } from '../meeting-types/type-rules.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextEditor } from '../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { useCreateMeetingDocument } from './documents.ts';

interface Props {
  meeting: MeetingIds;
  /** Names of the documents that the meeting has. */
  taken: string[];
  onClose: () => void;
}

/** Dialog for a further document, which the service writes from a template made here. */
export function CreateDocumentDialog({ meeting, taken, onClose }: Props) {
  const nameId = useId();
  const create = useCreateMeetingDocument();
  const schema = object({
    filename: string()
      .trim()
      .required('Document filename is required')
      .max(LONGEST_TYPE_NAME, `Document name must be at most ${LONGEST_TYPE_NAME} characters`)
      // Browsers resolve "." and ".." to another path than the document's.
      .matches(/^(?!\.{1,2}$)/, 'Please choose another name')
      .notOneOf(taken, 'This meeting already has a document of this name'),
    template: string().required('Document template is required'),
  });
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { filename: '', template: '' },
    reValidateMode: 'onSubmit',
  });
  return (
    <DialogFrame
      title="Create Follow-up Material"
      onClose={onClose}
      methods={methods}
      keptAs={`new document ${meeting.meetingId}`}
      submitLabel="Create"
      onSubmit={(values) => create.mutate({ ...meeting, ...values }, { onSuccess: onClose })}
      width={1200}
    >
      <Typography component="label" htmlFor={nameId} sx={{ display: 'block', mb: 1, fontWeight: 600 }}>
        Name
      </Typography>
      <RHFTextField
        autoFocus
        id={nameId}
        name="filename"
        placeholder="Enter a name for your follow-up material"
      />
      <Typography sx={{ mt: 2, mb: 1, fontWeight: 600 }}>Template</Typography>
      <RHFTextEditor
        name="template"
        label="Template"
        style={{ height: 'calc(65vh - 225px)', minHeight: 96 }}
      />
    </DialogFrame>
  );
}
