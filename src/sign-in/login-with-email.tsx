import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { object, string } from 'yup';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { performLogout } from '../core/logout.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { magicLinkRequest } from './sessions.ts';
import { EmailField, OtherWayIn, SignInGreeting, signInAddress } from './sign-in-card.tsx';

const schema = object({ email: string().label('Email Address').trim().email().required() });

/** Asks for the address to which a login link is mailed. */
export function LoginWithEmail() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { email: query.get('email') ?? '' },
  });

  const sendLink = async ({ email }: { email: string }) => {
    await performLogout();
    try {
      await magicLinkRequest(email);
    } catch (error) {
      showAlert(formatErrorMessage(error), 'error');
      return;
    }
    showAlert(`Login link sent to ${email}. Open it to access your account.`, 'success');
    navigate(signInAddress(appRoutes.magicLinkSent, email, query));
  };

  const goToPassword = async () => {
    if (!(await methods.trigger('email', { shouldFocus: true }))) return;
    navigate(signInAddress(appRoutes.loginWithPassword, methods.getValues('email'), query));
  };

  return (
    <FormProvider methods={methods} onSubmit={sendLink}>
      <Stack spacing={2}>
        <SignInGreeting />
        <EmailField />
        <SteadyButton
          type="submit"
          variant="contained"
          fullWidth
          startIcon={<AppIcon icon="ph:magic-wand" />}
          disabled={methods.formState.isSubmitting}
        >
          Send me a magic link
        </SteadyButton>
        <OtherWayIn onClick={goToPassword}>Login with password</OtherWayIn>
      </Stack>
    </FormProvider>
  );
}
