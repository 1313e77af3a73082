import { yupResolver } from '@hookform/resolvers/yup';
import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import FormHelperText from '@mui/material/FormHelperText';
import IconButton from '@mui/material/IconButton';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { useMeetingTypes } from '../../meeting-types/meeting-types.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFRadioGroup } from '../../ui/form/rhf-radio-group.tsx';
import { StyledDialog } from '../../ui/styled-dialog.tsx';

/** Stands for no type in the list. */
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
  const titleId = useId();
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
    <StyledDialog open onClose={onClose} aria-labelledby={titleId}>
      <DialogTitle id={titleId}>Change Meeting Type</DialogTitle>
      <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
        <AppIcon icon="mdi:close" />
      </IconButton>
      <FormProvider methods={methods} onSubmit={submit}>
        <DialogContent sx={{ height: 400 }}>
          <RHFRadioGroup name="meetingTypeId" options={options} aria-labelledby={titleId} />
          <FormHelperText error>{methods.formState.errors.meetingTypeId?.message}</FormHelperText>
        </DialogContent>
        <DialogActions>
          <Button variant="outlined" color="grey" size="small" onClick={onClose}>
            Cancel
          </Button>
          <Button type="submit" variant="contained" size="small">
            Change Meeting Type
          </Button>
        </DialogActions>
      </FormProvider>
    </StyledDialog>
  );
}
