import { yupResolver } from '@hookform/resolvers/yup';
import { Link, Stack } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { Link as RouterLink, useNavigate, useSearchParams } from 'react-router';
import { object, string } from 'yup';
import { appRoutes } from '../core/app-routes.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import { performLogout } from '../core/logout.ts';
import { getSignInTarget } from '../core/sign-in-target.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { PasswordField } from '../ui/form/password-field.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { createEmailSession, formatSignInError } from './sessions.ts';
import { EmailField, OtherWayIn, SignInGreeting, signInAddress } from './sign-in-card.tsx';

const schema = object({
  email: string().label('Email Address').trim().email().required(),
  password: string().required('Password is required'),
});

export function LoginWithPassword() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  // Signed in, but the first page's code may still be loading.
  const [isLeaving, setIsLeaving] = useState(false);
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { email: query.get('email') ?? '', password: '' },
  });

  const signIn = async (credentials: { email: string; password: string }) => {
    try {
      await performLogout();
      await createEmailSession(credentials);
    } catch (error) {
      showAlert(formatSignInError(error), 'error');
      return;
    }
    setIsLeaving(true);
    navigate(getSignInTarget(query), { replace: true });
  };

  const isBusy = methods.formState.isSubmitting || isLeaving;
  return (
    <FormProvider methods={methods} onSubmit={signIn}>
      <Stack spacing={2}>
        <SignInGreeting />
        <EmailField />
        <PasswordField
          name="password"
          label="Password"
          placeholder="Enter password"
          autoComplete="current-password"
        />
        <Link
          component={RouterLink}
          to={signInAddress(appRoutes.forgotPassword, methods.watch('email'), query)}
          sx={{ alignSelf: 'flex-end', fontWeight: 600 }}
        >
          Forgot password?
        </Link>
        <LoadingButton type="submit" variant="contained" fullWidth loading={isBusy} disabled={isBusy}>
          Login
        </LoadingButton>
        {!isDesktopApp && (
          <OtherWayIn
            startIcon={<AppIcon icon="ph:magic-wand" />}
            onClick={() => navigate(signInAddress(appRoutes.login, methods.getValues('email'), query))}
          >
            Login with Magic Link
          </OtherWayIn>
        )}
      </Stack>
    </FormProvider>
  );
}
