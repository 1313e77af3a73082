import { yupResolver } from '@hookform/resolvers/yup';
import { Stack, Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { object, string } from 'yup';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { ADDRESS_KEYBOARD, RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../ui/time-lock.ts';
import { PasswordPage } from './password-page.tsx';
import { resetPasswordRequest } from './sessions.ts';
import { signInAddress } from './sign-in-card.tsx';

const REPEAT_AFTER_SECONDS = 300;

const schema = object({
  email: string().trim().email('Email must be a valid email address').required('Email is required'),
});

/** Page for a forgotten password: mails a link with which a new one can be chosen. */
export function PasswordRecovery() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { email: query.get('email') ?? '' },
  });
  const lockKey = `resetPasswordTimer:${methods.watch('email').trim()}`;
  const lock = useSessionStorageWithTimeout(lockKey, REPEAT_AFTER_SECONDS);

  const sendLink = async ({ email }: { email: string }) => {
    try {
      await resetPasswordRequest({ email });
      showAlert('Please check your email for future instructions.');
      lock.startTimer();
      // The lock is one for this e-mail address, which a reload then finds here.
      navigate(signInAddress(appRoutes.forgotPassword, email, query), { replace: true });
    } catch (error) {
      showAlert(formatErrorMessage(error), 'error');
    }
  };

  return (
    <PasswordPage title="Recover your Password" text="Enter your Noterra email.">
      <FormProvider methods={methods} onSubmit={sendLink}>
        <Stack spacing={3}>
          <RHFTextField
            name="email"
            label="Email address"
            autoComplete="username"
            slotProps={{ htmlInput: ADDRESS_KEYBOARD }}
          />
          <SteadyButton
            type="submit"
            variant="contained"
            size="large"
            fullWidth
            disabled={methods.formState.isSubmitting || !lock.timeoutPassed}
          >
            Reset Password
          </SteadyButton>
          {!lock.timeoutPassed && (
            <Typography align="center" color="textSecondary">
              A reset password email has been sent. If you do not receive it in{' '}
              {formatTimeLeft(lock.timeLeft)} minutes, please try again
            </Typography>
          )}
        </Stack>
      </FormProvider>
    </PasswordPage>
  );
}
