import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Link, TextField, Typography } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import type { Account } from '../../core/records.ts';
import { settings } from '../../core/settings.ts';
import { FieldLabel } from '../../ui/form/field-label.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { PasswordField } from '../../ui/form/password-field.tsx';
import { PasswordHints } from '../../ui/form/password-hints.tsx';
import { CODE_LENGTH, CODE_SECONDS, newPassword } from '../../ui/form/password-rules.ts';
import { RHFOtpInput } from '../../ui/form/rhf-otp-input.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../../ui/time-lock.ts';
import { useResponsive } from '../../ui/use-responsive.ts';
import { useRequestPasswordCode, useSetPassword } from '../account-details.ts';
import { VERIFICATION_LOCK } from '../email-verification.ts';
import { NextButton, SkipButton, StepCard, type StepProps } from './step-card.tsx';

const ADDRESS_HELP =
  'This is the email associated with your Noterra account. For security reasons, this cannot be edited.';

const PasswordSchema = object({ password: newPassword });
const OtpSchema = object({
  otp: string()
    .label('The code')
    .required('OTP is required')
    .length(CODE_LENGTH)
    .matches(/^\d*$/, 'OTP must be numbers only'),
});

interface Props extends StepProps {
  account: Account;
}

/**
 * The step that gives the account a password. An e-mailed code first proves that the address is the member's.
 */
export function BackupPassword({ account: { $id: accountId, email }, completeStep, skipStep }: Props) {
  // Narrow windows have no list of steps, so they need a button to skip this one.
  const hasChecklist = useResponsive('up', 'md');
  const skipButton = !hasChecklist && <SkipButton onClick={skipStep} />;
  const [phase, setPhase] = useState<'start' | 'create-password' | 'enter-otp'>('start');
  /** Password for which the latest code was e-mailed. */
  const [password, setPassword] = useState('');
  const passwordForm = useForm({
    mode: 'onChange',
    resolver: yupResolver(PasswordSchema),
    defaultValues: { password: '' },
  });
  const otpForm = useForm({ mode: 'onChange', resolver: yupResolver(OtpSchema), defaultValues: { otp: '' } });
  const request = useRequestPasswordCode();
  const confirm = useSetPassword();
  // Other screens offer no verification link while the code is valid.
  const expiry = useSessionStorageWithTimeout(VERIFICATION_LOCK.key, CODE_SECONDS);

  const requestCode = (wanted: string) =>
    request.mutate(
      { accountId, newPassword: wanted },
      {
        onSuccess: () => {
          setPassword(wanted);
          otpForm.reset();
          setPhase('enter-otp');
          expiry.startTimer();
        },
      },
    );

  if (phase === 'start') {
    return (
      <StepCard
        title="Set Your Password"
        description={
          <Typography>
            Never get locked out of your account. Set a password so you can login even when you can't access
            your email.
          </Typography>
        }
        actions={
          <>
            <NextButton onClick={() => setPhase('create-password')}>Create Password</NextButton>
            {skipButton}
            <TermsAndPrivacyNotice />
          </>
        }
      >
        <div>
          <FieldLabel htmlFor="account-email" help={{ message: ADDRESS_HELP }}>
            Email Address
          </FieldLabel>
          <TextField id="account-email" fullWidth disabled value={email} />
        </div>
      </StepCard>
    );
  }

  if (phase === 'create-password') {
    const { isValid } = passwordForm.formState;
    return (
      <FormProvider
        methods={passwordForm}
        onSubmit={(values) => requestCode(values.password)}
        style={{ display: 'contents' }}
      >
        <StepCard
          title="Set Your Password"
          description={
            <Typography>Choose a strong password that is hard to guess and store it safely.</Typography>
          }
          actions={
            <>
              <LoadingButton
                type="submit"
                variant="contained"
                fullWidth
                disabled={!isValid}
                loading={request.isPending}
              >
                Request One-Time Code
              </LoadingButton>
              {skipButton}
            </>
          }
        >
          <PasswordField autoFocus name="password" label="Password" placeholder="Type your secure password" />
          <PasswordHints password={passwordForm.watch('password')} />
        </StepCard>
      </FormProvider>
    );
  }

  return (
    <FormProvider
      methods={otpForm}
      onSubmit={({ otp }) =>
        confirm.mutate({ accountId, newPassword: password, otp }, { onSuccess: completeStep })
      }
      style={{ display: 'contents' }}
    >
      <StepCard
        title="Enter One-Time Code"
        description={
          <Typography sx={{ overflowWrap: 'anywhere' }}>
            A 6 digit code has been sent to <strong>{email}</strong>. Please enter the code below to continue.
            {!expiry.timeoutPassed && ` The code will expire in ${formatTimeLeft(expiry.timeLeft)} minutes.`}
          </Typography>
        }
        actions={
          <>
            <LoadingButton
              type="submit"
              variant="contained"
              fullWidth
              disabled={!otpForm.formState.isValid}
              loading={confirm.isPending}
            >
              Next
            </LoadingButton>
            <Typography align="center">
              Did not receive the code?{' '}
              <Button size="small" onClick={() => requestCode(password)}>
                Resend new code
              </Button>
            </Typography>
            {skipButton}
          </>
        }
      >
        <RHFOtpInput name="otp" length={CODE_LENGTH} autoFocus />
      </StepCard>
    </FormProvider>
  );
}

const OUTSIDE = { target: '_blank', rel: 'noopener noreferrer' };

const TermsAndPrivacyNotice = () => (
  <Typography variant="caption" align="center" sx={{ color: 'text.secondary' }}>
    We've linked our{' '}
    <Link href={`${settings.siteUrl}/terms-of-service`} {...OUTSIDE}>
      Terms of Service
    </Link>{' '}
    and{' '}
    <Link href={`${settings.siteUrl}/privacy-policy`} {...OUTSIDE}>
      Privacy Policy
    </Link>{' '}
    here for your reference. Your team admin has already accepted them on your behalf. If you have any
    concerns, please feel free to contact us.
  </Typography>
);
