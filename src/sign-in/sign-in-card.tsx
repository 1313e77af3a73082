import { Button, type ButtonProps, Divider, Typography } from '@mui/material';
import { Logo } from '../core/logo.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';

/** What every sign-in form begins with. */
export function SignInGreeting() {
  return (
    <>
      <Logo />
      <Typography variant="h1">Welcome Back!</Typography>
      <Typography color="textSecondary">Let's pick up where you left off.</Typography>
    </>
  );
}

export function EmailField() {
  return (
    <RHFTextField
      name="email"
      label="Email Address"
      placeholder="Enter email address"
      autoComplete="username"
    />
  );
}

/** The other way in, below the one that the screen offers first. */
export function OtherWayIn(button: ButtonProps) {
  return (
    <>
      <Divider>or</Divider>
      <Button variant="outlined" fullWidth {...button} />
    </>
  );
}

/**
 * The address of another sign-in screen that goes on with the e-mail address, and with the way back to an
 * outside application that waits for the sign-in.
 */
export function signInAddress(path: string, email: string, query: URLSearchParams): string {
  const returnUrl = query.get('returnUrl');
  const back = returnUrl ? `&returnUrl=${encodeURIComponent(returnUrl)}` : '';
  return `${path}?email=${encodeURIComponent(email)}${back}`;
}
