import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { object, ref, string } from 'yup';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { PasswordField } from '../ui/form/password-field.tsx';
import { newPassword } from '../ui/form/password-rules.ts';
import { SteadyButton } from '../ui/steady-button.tsx';
import { PasswordPage } from './password-page.tsx';
import { resetPasswordConfirmation } from './sessions.ts';

const schema = object({
  password: newPassword,
  confirmation: string()
    .oneOf([ref('password')], 'Passwords must match')
    .required('Confirm Password is required'),
});

/** The page that a mailed reset link opens: takes the new password. */
export function PasswordReset() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { password: '', confirmation: '' },
  });

  const setPassword = async ({ password }: { password: string }) => {
    try {
      await resetPasswordConfirmation({
        accountId: query.get('userId'),
        secret: query.get('secret'),
        password,
      });
      showAlert('You can now login with the new password');
      navigate(appRoutes.login, { replace: true });
    } catch (error) {
      showAlert(formatErrorMessage(error), 'error');
    }
  };

  return (
    <PasswordPage title="Reset Password" text="Enter your new Noterra account password.">
      <FormProvider methods={methods} onSubmit={setPassword}>
        <Stack spacing={3}>
          <PasswordField
            name="password"
            label="New Password"
            placeholder="Enter your new password"
            // The confirmation must match, so it is checked again when this field changes.
            onChange={() => methods.formState.isSubmitted && methods.trigger('confirmation')}
          />
          <PasswordField
            name="confirmation"
            label="Confirm Password"
            placeholder="Confirm your new password"
          />
          <SteadyButton
            type="submit"
            variant="contained"
            size="large"
            fullWidth
            disabled={methods.formState.isSubmitting}
          >
            Reset Password
          </SteadyButton>
        </Stack>
      </FormProvider>
    </PasswordPage>
  );
}
