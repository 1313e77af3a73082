import { Button, Divider, Typography } from '@mui/material';
import { format } from 'date-fns/format';
import { useState } from 'react';
import type { Account } from '../../core/records.ts';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { useVerificationMail } from '../email-verification.ts';
import { ChangePasswordDialog } from './change-password-dialog.tsx';
import { Devices } from './devices.tsx';
import { ProfileSettingRow } from './profile-setting-row.tsx';

/** Settings for the member's e-mail address, password and signed-in devices. */
export function PrivacyAndSecurity({ account }: { account: Account }) {
  const { $id: accountId, email, emailVerification, passwordUpdate } = account;
  const [isChanging, setIsChanging] = useState(false);
  return (
    <>
      <ProfileSettingRow
        icon="mdi:email-outline"
        label="Email"
        help={{
          message:
            'Noterra email address associated with your account. This is used to identify you across teams.',
        }}
        control={!emailVerification && <VerificationButton accountId={accountId} />}
      >
        {email}
      </ProfileSettingRow>
      <ProfileSettingRow
        icon="mdi:key"
        label="Password"
        control={
          <Button size="small" variant="outlined" color="grey" onClick={() => setIsChanging(true)}>
            Change Password
          </Button>
        }
      >
        {passwordUpdate && `Last updated on ${format(passwordUpdate, 'MMM do, yyyy, h:mm aa')}`}
      </ProfileSettingRow>
      <Divider sx={{ my: 2 }} />
      <Devices accountId={accountId} />
      {isChanging && <ChangePasswordDialog accountId={accountId} onClose={() => setIsChanging(false)} />}
    </>
  );
}

function VerificationButton({ accountId }: { accountId: string }) {
  const { sendMail, isPending, waitingText } = useVerificationMail(
    accountId,
    'Verification email sent successfully',
  );
  if (waitingText) return <Typography>{waitingText}</Typography>;
  return (
    <SteadyButton size="small" variant="outlined" color="grey" disabled={isPending} onClick={sendMail}>
      Send Verification Email
    </SteadyButton>
  );
}
