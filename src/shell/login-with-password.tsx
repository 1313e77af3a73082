import { yupResolver } from '@hookform/resolvers/yup';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import InputAdornment from '@mui/material/InputAdornment';
import Link from '@mui/material/Link';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { Link as RouterLink, useNavigate, useSearchParams } from 'react-router';
import { object, string } from 'yup';
import { useAlertContext } from '../core/alerts.tsx';
import { performLogout } from '../core/logout.ts';
import { getSignInTarget } from '../core/sign-in-target.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { FormProvider } from '../ui/form-provider.tsx';
import { Logo } from '../ui/logo.tsx';
import { RHFTextField } from '../ui/rhf-text-field.tsx';
import { createEmailSession } from './sessions.ts';

const schema = object({
  email: string().email().required(),
  password: string().required('Password is required'),
});

export function LoginWithPassword() {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const [isPasswordShown, setIsPasswordShown] = useState(false);
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { email: query.get('email') ?? '', password: '' },
  });

  const signIn = async (credentials: { email: string; password: string }) => {
    try {
      await performLogout();
      await createEmailSession(credentials);
    } catch {
      showAlert('Invalid email or password. Please try again.', 'error');
      return;
    }
    navigate(getSignInTarget(query), { replace: true });
  };

  const toggle = (
    <InputAdornment position="end">
      <IconButton
        edge="end"
        aria-label={isPasswordShown ? 'Hide password' : 'Show password'}
        onClick={() => setIsPasswordShown(!isPasswordShown)}
      >
        <AppIcon icon={isPasswordShown ? 'eva:eye-fill' : 'eva:eye-off-fill'} />
      </IconButton>
    </InputAdornment>
  );

  return (
    <FormProvider methods={methods} onSubmit={signIn}>
      <Stack spacing={2}>
        <Logo />
        <Typography variant="h1">Welcome Back!</Typography>
        <Typography color="text.secondary">Let's pick up where you left off.</Typography>
        <RHFTextField
          name="email"
          label="Email Address"
          placeholder="Enter email address"
          autoComplete="username"
        />
        <RHFTextField
          name="password"
          label="Password"
          placeholder="Enter password"
          type={isPasswordShown ? 'text' : 'password'}
          autoComplete="new-password"
          slotProps={{ input: { endAdornment: toggle } }}
        />
        <Link component={RouterLink} to="/forgot-password" sx={{ alignSelf: 'flex-end', fontWeight: 600 }}>
          Forgot password?
        </Link>
        <Button type="submit" variant="contained" fullWidth disabled={methods.formState.isSubmitting}>
          Login
        </Button>
      </Stack>
    </FormProvider>
  );
}
