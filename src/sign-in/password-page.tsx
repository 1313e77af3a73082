import { Card, Container, Link, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { Link as RouterLink } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { Logo } from '../core/logo.tsx';
import { Page } from '../core/page.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { ContactLine, SignInBackground } from './login.tsx';

interface PasswordPageProps {
  title: string;
  text: string;
  children: ReactNode;
}

/** The frame of the pages on which a forgotten password is replaced. */
export function PasswordPage({ title, text, children }: PasswordPageProps) {
  const isWide = useResponsive('up', 'md');
  const isPhone = !useResponsive('up', 'sm');
  return (
    <Page title="Reset Passoword">
      <Stack
        component="header"
        direction="row"
        sx={{
          position: 'absolute',
          insetInline: 0,
          top: 0,
          zIndex: 1,
          py: 4,
          px: { xs: 2, sm: 4 },
          alignItems: 'center',
          justifyContent: 'space-between',
        }}
      >
        <Logo />
        {!isPhone && (
          <Typography>
            Already have an account?{' '}
            <Link component={RouterLink} to={appRoutes.login} sx={{ fontWeight: 600 }}>
              Login
            </Link>
          </Typography>
        )}
      </Stack>
      <Stack direction="row">
        {isWide && (
          <Card
            sx={{
              width: '100%',
              maxWidth: 464,
              m: 2,
              px: 5,
              display: 'flex',
              alignItems: 'center',
              background: `url("${SignInBackground}") center / cover`,
            }}
          >
            <Typography variant="h1" component="p">
              We all forget sometimes. No worries, let us quickly fix that!
            </Typography>
          </Card>
        )}
        <Container component="main" disableGutters sx={{ maxWidth: { xs: 480 }, px: 2 }}>
          <Stack spacing={3} sx={{ minHeight: '100vh', justifyContent: 'center', py: 12 }}>
            <div>
              <Typography variant="h1" gutterBottom>
                {title}
              </Typography>
              <Typography color="textSecondary">{text}</Typography>
            </div>
            {children}
            {isPhone && <ContactLine />}
          </Stack>
        </Container>
      </Stack>
    </Page>
  );
}
