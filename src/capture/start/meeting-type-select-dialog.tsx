import { yupResolver } from '@hookform/resolvers/yup';
import { Box, FormHelperText } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { GENERAL } from '../../meeting-types/meeting-type-selector.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { useMeetingTypeChoice } from '../../meetings/meeting-type-choice.ts';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFRadioGroup } from '../../ui/form/rhf-radio-group.tsx';

const schema = object({ meetingTypeId: string().defined().required('Meeting type is required') });

interface Props {
  meeting: Meeting;
  onClose: () => void;
  /** Receives null for the built-in type "General". */
  onChange: (meetingTypeId: string | null) => void;
}

export function MeetingTypeSelectDialog({ meeting, onClose, onChange }: Props) {
  const { selector } = useMeetingTypeChoice(meeting.teamId, meeting);
  const options = selector.meetingTypeOptions.map(({ id, name, disabled }) => ({
    label: name,
    value: id,
    disabled,
  }));
  const methods = useForm({
    defaultValues: { meetingTypeId: meeting.meetingTypeId || GENERAL.id },
    resolver: yupResolver(schema),
  });
  const submit = (form: { meetingTypeId: string }) => {
    onChange(form.meetingTypeId === GENERAL.id ? null : form.meetingTypeId);
    onClose();
  };
  return (
    <DialogFrame
      title="Change Meeting Type"
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Change Meeting Type"
      onSubmit={submit}
    >
      <Box sx={{ height: 400, overflowY: 'auto' }}>
        <RHFRadioGroup name="meetingTypeId" options={options} aria-label="Meeting type" />
        <FormHelperText error>{methods.formState.errors.meetingTypeId?.message}</FormHelperText>
      </Box>
    </DialogFrame>
  );
}
