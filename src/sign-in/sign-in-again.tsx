import { yupResolver } from '@hookform/resolvers/yup';
import { Box, Button, Dialog, GlobalStyles, Stack, Typography } from '@mui/material';
import { type Theme, ThemeProvider } from '@mui/material/styles';
import { type ReactNode, useEffect, useEffectEvent, useId, useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { isDesktopApp, openRoute } from '../core/desktop-form.ts';
import { resetApplication } from '../core/logout.ts';
import type { Account } from '../core/records.ts';
import { findSignedInAccount } from '../core/session.ts';
import { answerSignIn, useIsSignInDue } from '../core/sign-in-again.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { DiscardQuestion } from '../ui/discard-question.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { PasswordField } from '../ui/form/password-field.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { holdPage } from '../ui/typed-text/history-guard.ts';
import { discardUnsaved } from '../ui/typed-text/page-guard.ts';
import { LoginCard, SignInBackground } from './login.tsx';
import { createEmailSession, formatSignInError, magicLinkRequest } from './sessions.ts';
import { EmailField, OtherWayIn } from './sign-in-card.tsx';

/** Whether somebody else has signed in in another window. */
const isOthersNow = ({ $id }: Account) => ![undefined, $id].includes(findSignedInAccount());

/** Leaves for the login page or, if somebody else has signed in, for their start page. */
function leave(account: Account): void {
  answerSignIn(false);
  if (isOthersNow(account)) openRoute(appRoutes.dashboard);
  else void resetApplication();
}

/** Lays the sign-in and its question above all forms, also those that lie above the window of a call. */
const withCoverOnTop = (theme: Theme): Theme => ({
  ...theme,
  zIndex: { ...theme.zIndex, modal: theme.zIndex.modal + 10 },
});

interface Props {
  account: Account;
  /** Whether the member may go on without a session for now, since a recording or call needs them. */
  mayWait: boolean;
  children: ReactNode;
}

/**
 * The signed-in screens. When their session is over but words on them aren't saved, the sign-in takes their place until
 * the same member is back.
 */
export function SignInAgain({ account, mayWait, children }: Props) {
  const isDue = useIsSignInDue();
  const [isLeaving, setIsLeaving] = useState(false);
  // The screens are gone by then, and hold nobody up with questions about their words.
  useEffect(() => {
    if (isLeaving) leave(account);
  }, [isLeaving, account]);
  if (isLeaving) return null;
  const discard = () => {
    // Only their own member decides on words that would outlive the page.
    if (!isOthersNow(account)) discardUnsaved();
    setIsLeaving(true);
  };
  return (
    <>
      {children}
      {isDue && (
        <ThemeProvider theme={withCoverOnTop}>
          <HiddenPage />
          <SignInCover email={account.email} mayWait={mayWait} onDiscard={discard} />
        </ThemeProvider>
      )}
    </>
  );
}

/** Class of what stays in view while the page is hidden. */
const IN_VIEW = 'in-view-without-session';
const PAGE = `body > :not(.${IN_VIEW}, .MuiSnackbar-root)`;
const HIDDEN = (
  <GlobalStyles
    styles={{
      // Keeps its place, so that it is found again as it was left.
      [`${PAGE}, ${PAGE} *`]: { visibility: 'hidden !important', userSelect: 'none !important' },
      '@media print': { [PAGE]: { display: 'none !important' } },
    }}
  />
);
const TITLE = 'Please sign in again';

/** Hides the page from everybody who comes by: from sight, clipboard, printer and screen reader. It also falls silent. */
function HiddenPage() {
  useEffect(() => {
    const { title } = document;
    document.title = `${TITLE} | Noterra`;
    // A video in full screen would lie above the sign-in.
    if (document.fullscreenElement) void document.exitFullscreen();
    // The sound of calls comes from no element of the page, and goes on.
    for (const player of document.querySelectorAll<HTMLMediaElement>('audio, video')) player.pause();
    const silence = ({ target }: Event) => (target as HTMLMediaElement).pause();
    document.addEventListener('play', silence, { capture: true });
    return () => {
      document.title = title;
      document.removeEventListener('play', silence, { capture: true });
    };
  }, []);
  return HIDDEN;
}

const schema = object({ email: string().defined(), password: string().required('Password is required') });

interface CoverProps {
  email: string;
  mayWait: boolean;
  onDiscard: () => void;
}

function SignInCover({ email, mayWait, onDiscard }: CoverProps) {
  const titleId = useId();
  const { showAlert } = useAlertContext();
  const [isAsking, setIsAsking] = useState(false);
  const putOff = () => answerSignIn(false);
  const leavePage = () => (mayWait ? putOff() : setIsAsking(true));
  const goBack = useEffectEvent(leavePage);
  useEffect(() => holdPage(() => goBack()), []);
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
    <Dialog
      open
      fullScreen
      className={IN_VIEW}
      onClose={mayWait ? putOff : undefined}
      aria-labelledby={titleId}
      slotProps={{ paper: { sx: { border: 0 } } }}
    >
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
                {TITLE}
              </Typography>
              <Typography color="textSecondary">
                {mayWait
                  ? 'Your session has ended, but your recording or call goes on. It can be saved once you are back.'
                  : 'Your session has ended. What you typed or chose is still here, and can be saved once you are back.'}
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
                <OtherWayIn
                  startIcon={<AppIcon icon="ph:magic-wand" />}
                  onClick={({ detail }) => detail < 2 && mailLink()}
                >
                  Login with Magic Link
                </OtherWayIn>
              )}
              <Button color="grey" onClick={leavePage}>
                {mayWait ? 'Later' : 'Leave without saving'}
              </Button>
            </Stack>
          </FormProvider>
        </LoginCard>
      </Box>
      {isAsking && (
        <DiscardQuestion className={IN_VIEW} onKeep={() => setIsAsking(false)} onDiscard={onDiscard}>
          Recordings are kept, and sent once you have signed in again.
        </DiscardQuestion>
      )}
    </Dialog>
  );
}
