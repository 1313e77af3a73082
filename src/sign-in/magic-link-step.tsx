import { Box, Button, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { performLogout } from '../core/logout.ts';
import { ACCESS_TOKEN } from '../core/session.ts';
import { getSignInTarget } from '../core/sign-in-target.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { getIllustration } from '../ui/illustrations.ts';
import { SteadyButton } from '../ui/steady-button.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../ui/time-lock.ts';
import { magicLinkRequest, useCheckLoggedIn } from './sessions.ts';
import { OtherWayIn, signInAddress } from './sign-in-card.tsx';

const RESEND_AFTER_SECONDS = 300;

const picture = (name: 'magic-link' | 'signed-in') => (
  <Box component="img" alt="" src={getIllustration(name)} sx={{ height: 160 }} />
);

/** Waits for the mailed link to be opened, in this browser or elsewhere. */
export function MagicLinkStep() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const email = query.get('email');
  const lock = useSessionStorageWithTimeout(`resendLinkTimer:${email}`, RESEND_AFTER_SECONDS);
  const [isSending, setIsSending] = useState(false);
  // The link signs in another tab. If a page waits for the sign-in, this tab goes on to it.
  const target = getSignInTarget(query);
  useCheckLoggedIn(ACCESS_TOKEN, target === appRoutes.dashboard ? undefined : target);

  const goOn = (path: string) => {
    if (email) navigate(signInAddress(path, email, query));
    else showAlert('Email is missing', 'error');
  };

  const resend = async () => {
    if (!email) {
      showAlert('Email is missing', 'error');
      return;
    }
    setIsSending(true);
    try {
      await performLogout();
      await magicLinkRequest(email);
      showAlert(`A new login link has been sent to ${email}. Please check your email.`, 'success');
      lock.startTimer();
    } catch (error) {
      showAlert(formatErrorMessage(error), 'error');
    } finally {
      setIsSending(false);
    }
  };

  return (
    <Stack spacing={2} sx={{ textAlign: 'center' }}>
      {picture('magic-link')}
      <Typography variant="h1">An email is on its Way!</Typography>
      <Typography color="textSecondary">
        We've sent a login link to{' '}
        <Box component="span" sx={{ fontWeight: 600, overflowWrap: 'anywhere' }}>
          {email || 'your email address'}
        </Box>
        .<br />
        Didn't get it? Check your spam folder or make sure you entered the correct email address.
      </Typography>
      <Box sx={{ display: 'grid', gap: 1, gridTemplateColumns: { sm: '1fr 1fr' } }}>
        <Button variant="outlined" onClick={() => goOn(appRoutes.login)}>
          Change Email
        </Button>
        <SteadyButton variant="outlined" onClick={resend} disabled={isSending || !lock.timeoutPassed}>
          {lock.timeoutPassed ? 'Resend link' : `Resend link in ${formatTimeLeft(lock.timeLeft)}`}
        </SteadyButton>
      </Box>
      <OtherWayIn onClick={() => goOn(appRoutes.loginWithPassword)}>Login with password</OtherWayIn>
    </Stack>
  );
}

/** Tells the tab that asked for the link that the sign-in happened in another one. */
export function MagicLinkConfirmation() {
  return (
    <Stack spacing={2} sx={{ textAlign: 'center' }}>
      {picture('signed-in')}
      <Typography variant="h1">You've been logged in!</Typography>
      <Typography color="textSecondary">
        You have been logged in and Noterra is open on another tab.
        <br />
        You can now close this page.
      </Typography>
    </Stack>
  );
}
