import { Button, type ButtonProps, Divider, Typography } from '@mui/material';
import { useSearchParams } from 'react-router';
import { formatErrorCode } from '../core/api/error-texts.ts';
import { Logo } from '../core/logo.tsx';
import { getWaitingPage } from '../core/sign-in-target.ts';
import { ADDRESS_KEYBOARD, RHFTextField } from '../ui/form/rhf-text-field.tsx';

/** Logo and greeting at the top of every sign-in form. It says so if the service had ended the session. */
export function SignInGreeting() {
  const isEnded = useSearchParams()[0].get('error') === 'unauthorized';
  return (
    <>
      <Logo />
      <Typography variant="h1">Welcome Back!</Typography>
      <Typography color={isEnded ? 'error' : 'textSecondary'} role={isEnded ? 'alert' : undefined}>
        {isEnded ? formatErrorCode('unauthorized') : "Let's pick up where you left off."}
      </Typography>
    </>
  );
}

export function EmailField({ readOnly }: { readOnly?: boolean }) {
  return (
    <RHFTextField
      name="email"
      label="Email Address"
      placeholder="Enter email address"
      autoComplete="username"
      slotProps={{ input: { readOnly }, htmlInput: ADDRESS_KEYBOARD }}
    />
  );
}

/** Button to the other way to sign in, below the form. */
export function OtherWayIn(button: ButtonProps) {
  return (
    <>
      <Divider>or</Divider>
      <Button variant="outlined" fullWidth {...button} />
    </>
  );
}

/**
 * Address of another sign-in screen. It carries the typed e-mail address, and the way back to an outside
 * application that waits for the sign-in.
 */
export function signInAddress(path: string, email: string, query: URLSearchParams): string {
  const returnUrl = getWaitingPage(query);
  const back = returnUrl ? `&returnUrl=${encodeURIComponent(returnUrl)}` : '';
  return `${path}?email=${encodeURIComponent(email.trim())}${back}`;
}
