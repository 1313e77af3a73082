import { yupResolver } from '@hookform/resolvers/yup';
import { Box, Button, Dialog, Stack, Typography } from '@mui/material';
import { type Theme, ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { appRoutes } from '../core/app-routes.ts';
import { isDesktopApp, openRoute } from '../core/desktop-form.ts';
import { resetApplication } from '../core/logout.ts';
import type { Account } from '../core/records.ts';
import { answerSignIn, useIsSignInDue } from '../core/sign-in-again.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { DiscardQuestion } from '../ui/discard-question.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { PasswordField } from '../ui/form/password-field.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { LoginCard, SignInBackground } from './login.tsx';
import { createEmailSession, findSignedInAccount, formatSignInError, magicLinkRequest } from './sessions.ts';
import { EmailField, OtherWayIn } from './sign-in-card.tsx';

/** Leaves for the login page or, if somebody else has signed in in another window, for their start page. */
function leave({ $id }: Account): void {
  answerSignIn(false);
  if ([undefined, $id].includes(findSignedInAccount())) return void resetApplication();
  sessionStorage.clear();
  openRoute(appRoutes.dashboard);
}

/** Lays the sign-in and its question above all forms, also those that lie above the window of a call. */
const withCoverOnTop = (theme: Theme): Theme => ({
  ...theme,
  zIndex: { ...theme.zIndex, modal: theme.zIndex.modal + 10 },
});

/**
 * The signed-in screens. When their session is over but words on them aren't saved, the sign-in covers them until the
 * same member is back.
 */
export function SignInAgain({ account, children }: { account: Account; children: ReactNode }) {
  const isDue = useIsSignInDue();
  const [isLeaving, setIsLeaving] = useState(false);
  // The screens are gone by then, and hold nobody up with questions about their words.
  useEffect(() => {
    if (isLeaving) leave(account);
  }, [isLeaving, account]);
  if (isLeaving) return null;
  return (
    <>
      {children}
      {isDue && (
        <ThemeProvider theme={withCoverOnTop}>
          <SignInCover email={account.email} onLeave={() => setIsLeaving(true)} />
        </ThemeProvider>
      )}
    </>
  );
}

const schema = object({ email: string().defined(), password: string().required('Password is required') });

function SignInCover({ email, onLeave }: { email: string; onLeave: () => void }) {
  const titleId = useId();
  const { showAlert } = useAlertContext();
  const [isAsking, setIsAsking] = useState(false);
  const methods = useForm({ resolver: yupResolver(schema), defaultValues: { email, password: '' } });
  const { isSubmitting } = methods.formState;

  const signIn = async (credentials: { email: string; password: string }) => {
    try {
      await createEmailSession(credentials);
    } catch (error) {
      showAlert(formatSignInError(error), 'error');
    }
  };
  const mailLink = async () => {
    try {
      await magicLinkRequest(email);
      showAlert(`Login link sent to ${email}. Open it, then come back to this page.`, 'success');
    } catch (error) {
      showAlert(formatErrorMessage(error), 'error');
    }
  };

  return (
    <Dialog open fullScreen aria-labelledby={titleId} slotProps={{ paper: { sx: { border: 0 } } }}>
      <Box
        sx={{
          minHeight: '100%',
          display: 'grid',
          placeItems: 'center',
          p: 2,
          background: `url("${SignInBackground}") center / cover`,
        }}
      >
        <LoginCard>
          <FormProvider methods={methods} onSubmit={signIn}>
            <Stack spacing={2}>
              <Typography id={titleId} variant="h1">
                Please sign in again
              </Typography>
              <Typography color="textSecondary">
                Your session has ended. What you typed is still here, and can be saved once you are back.
              </Typography>
              <EmailField readOnly />
              <PasswordField
                name="password"
                label="Password"
                placeholder="Enter password"
                autoComplete="current-password"
                autoFocus
              />
              <LoadingButton
                type="submit"
                variant="contained"
                fullWidth
                loading={isSubmitting}
                disabled={isSubmitting}
              >
                Login
              </LoadingButton>
              {!isDesktopApp && (
                <OtherWayIn startIcon={<AppIcon icon="ph:magic-wand" />} onClick={mailLink}>
                  Login with Magic Link
                </OtherWayIn>
              )}
              <Button color="grey" onClick={() => setIsAsking(true)}>
                Leave without saving
              </Button>
            </Stack>
          </FormProvider>
        </LoginCard>
      </Box>
      {isAsking && <DiscardQuestion onKeep={() => setIsAsking(false)} onDiscard={onLeave} />}
    </Dialog>
  );
}
