import { yupResolver } from '@hookform/resolvers/yup';
import { Box, FormHelperText } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { useMeetingTypes } from '../../meeting-types/meeting-types.ts';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFRadioGroup } from '../../ui/form/rhf-radio-group.tsx';

/** Value of the entry "General", which is no stored type. */
const GENERAL = 'general';

const schema = object({ meetingTypeId: string().defined().required('Meeting type is required') });

interface Props {
  teamId: string;
  meetingTypeId: string | null;
  onClose: () => void;
  /** Receives null for the built-in type "General". */
  onChange: (meetingTypeId: string | null) => void;
}

export function MeetingTypeSelectDialog({ teamId, meetingTypeId, onClose, onChange }: Props) {
  const { data: types = [] } = useMeetingTypes(teamId);
  const options = [
    { label: 'General', value: GENERAL },
    ...types.map(({ $id, name }) => ({ label: name, value: $id })),
  ];
  const methods = useForm({
    defaultValues: { meetingTypeId: meetingTypeId || GENERAL },
    resolver: yupResolver(schema),
  });
  const submit = (form: { meetingTypeId: string }) => {
    onChange(form.meetingTypeId === GENERAL ? null : form.meetingTypeId);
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
