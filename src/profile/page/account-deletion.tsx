import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Divider, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { type UseFormReturn, useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { openSupportMail } from '../../core/support-mail.ts';
import { ContentPanel } from '../../ui/content-panel.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { SelectFieldInput } from '../../ui/form/select-field-input.tsx';
import { ProfileSettingRow } from './profile-setting-row.tsx';

const DELETE_REASONS = [
  'Account no longer needed',
  'I am not of legal age in my country',
  "Didn't find the service useful",
  'Not sure how to use the service',
  'Found a better alternative',
  'Too expensive',
  'Other',
] as const;

const OPTIONS = DELETE_REASONS.map((reason) => ({ label: reason, value: reason }));

const schema = object({ reason: string().required('Reason is required') });

/** Setting to delete the account. Only the support can do that, so it prepares an e-mail to them. */
export function AccountDeletion() {
  const [isOpen, setIsOpen] = useState(false);
  const methods = useForm<{ reason: string }>({
    resolver: yupResolver(schema),
    defaultValues: { reason: DELETE_REASONS[0] },
  });
  // The chosen reason stays for the next time, and is no text that could get lost.
  const close = () => {
    methods.reset(methods.getValues());
    setIsOpen(false);
  };
  return (
    <>
      <ProfileSettingRow
        icon="mdi:delete-forever-outline"
        label="Delete account"
        control={
          <Button size="small" variant="contained" color="error" onClick={() => setIsOpen(true)}>
            Delete Account
          </Button>
        }
      >
        Deleting your account will remove your data from all teams that you are a part of.
        <br />
        This action is permanent and cannot be undone.
      </ProfileSettingRow>
      {isOpen && <DeleteAccountDialog methods={methods} onClose={close} />}
    </>
  );
}

interface Props {
  methods: UseFormReturn<{ reason: string }>;
  onClose: () => void;
}

function DeleteAccountDialog({ methods, onClose }: Props) {
  const [hasUnderstood, setHasUnderstood] = useState(false);
  const submit = ({ reason }: { reason: string }) => {
    if (!hasUnderstood) return setHasUnderstood(true);
    openSupportMail('Delete Noterra Account', `Reason: ${reason}`);
    onClose();
  };
  return (
    <DialogFrame
      title="Delete Account"
      danger
      methods={methods}
      keptAs={undefined}
      submitLabel={hasUnderstood ? 'Contact Support' : 'I Understand, Continue'}
      onClose={onClose}
      onSubmit={submit}
    >
      <Stack sx={{ gap: 2 }}>
        <Typography>
          We are sorry to see you go. Once your account is deleted, all of your data at Noterra will be
          permanently removed including your meeting data and subscriptions.
        </Typography>
        <ContentPanel color="info">
          It may take us upto 30 days to delete your account. You can use your email and password to sign in
          again during this time.
        </ContentPanel>
        {hasUnderstood && (
          <>
            <Divider />
            <SelectFieldInput name="reason" label="Reason for leaving" options={OPTIONS} />
            <Divider />
          </>
        )}
      </Stack>
    </DialogFrame>
  );
}
