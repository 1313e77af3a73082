import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, ref, string } from 'yup';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { PasswordField } from '../../ui/form/password-field.tsx';
import { PasswordHints } from '../../ui/form/password-hints.tsx';
import { aNewPassword } from '../../ui/form/password-rules.ts';
import { useUpdateAccountDetails } from '../account-details.ts';

const ChangePasswordSchema = object({
  oldPassword: string().required('Old Password is required'),
  newPassword: aNewPassword('New Password is required'),
  confirmPassword: string()
    .required('Confrim Password is required')
    .oneOf([ref('newPassword')], 'Passwords must match'),
});

interface Props {
  accountId: string;
  onClose: () => void;
}

export function ChangePasswordDialog({ accountId, onClose }: Props) {
  const { mutate } = useUpdateAccountDetails({ success: 'Your password has been updated successfully' });
  const methods = useForm({
    mode: 'onChange',
    resolver: yupResolver(ChangePasswordSchema),
    defaultValues: { oldPassword: '', newPassword: '', confirmPassword: '' },
  });
  const { isValid, dirtyFields } = methods.formState;
  return (
    <DialogFrame
      title="Change Password"
      width={492}
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Save"
      onSubmit={({ oldPassword, newPassword }) =>
        mutate({ accountId, oldPassword, newPassword }, { onSuccess: onClose })
      }
    >
      <Stack sx={{ gap: 2 }}>
        <PasswordField
          autoFocus
          name="oldPassword"
          label="Enter your old password"
          placeholder="Enter old password"
          autoComplete="current-password"
        />
        <PasswordField
          name="newPassword"
          label="Enter your new password"
          placeholder="Enter new password"
          // A change of either field can make the two match.
          onChange={() => dirtyFields.confirmPassword && methods.trigger('confirmPassword')}
        />
        <PasswordField
          name="confirmPassword"
          label="Confirm your new password"
          placeholder="Re-enter new password"
        />
        <PasswordHints password={methods.watch('newPassword')} more={[['Passwords must match', isValid]]} />
      </Stack>
    </DialogFrame>
  );
}
