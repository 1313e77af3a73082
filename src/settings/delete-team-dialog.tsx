import { yupResolver } from '@hookform/resolvers/yup';
import { MenuItem, Stack, Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { type InferType, object, string } from 'yup';
import { openSupportMail } from '../core/support-mail.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFSelect } from '../ui/form/rhf-select.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';

const DELETE_REASONS = ['Team no longer needed', 'Other'];

const schema = object({
  reason: string().required('Reason is required'),
  description: string().trim().required('Description is required'),
});

/** Dialog that asks for the team's deletion by e-mail; only the support can delete teams. */
export function DeleteTeamDialog({ onClose }: { onClose: () => void }) {
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { reason: DELETE_REASONS[0]!, description: '' },
  });
  const writeMail = ({ reason, description }: InferType<typeof schema>) => {
    openSupportMail(`Delete Noterra Team - ${reason}`, description);
    onClose();
  };
  return (
    <DialogFrame
      title="Delete Team"
      dividers
      width={545}
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Contact Support"
      onSubmit={writeMail}
    >
      <Stack sx={{ gap: 2 }}>
        <Typography>
          Deleting a team will revoke all team members' access to the team and its contents (notes, meetings,
          etc.)
        </Typography>
        <RHFSelect name="reason" label="Select Reason" fullWidth>
          {DELETE_REASONS.map((reason) => (
            <MenuItem key={reason} value={reason}>
              {reason}
            </MenuItem>
          ))}
        </RHFSelect>
        <RHFTextField
          name="description"
          label="Description"
          placeholder="Enter a description.."
          multiline
          rows={4}
        />
      </Stack>
    </DialogFrame>
  );
}
