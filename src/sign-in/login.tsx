import { Box, Card, Link, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { ReactNode } from 'react';
import { Outlet } from 'react-router';
import { useAnnounceKitRouteCleanup } from '../core/announcements.ts';
import { Page } from '../core/page.tsx';
import { settings } from '../core/settings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getIllustration } from '../ui/illustrations.ts';

export const SignInBackground = getIllustration('sign-in-background');
const SignInMain = getIllustration('sign-in-main');

const TWO_COLUMNS = '(min-width: 1050px)';
const OUTSIDE = { target: '_blank', rel: 'noopener noreferrer' };

export function ContactLine() {
  return (
    <Typography>
      Don't have an account?{' '}
      <Link href={`${settings.siteUrl}/contact`} {...OUTSIDE} sx={{ fontWeight: 600 }}>
        Contact Us
      </Link>
    </Typography>
  );
}

export function TermsPrivacyFooter({ color, dotColor }: { color: string; dotColor: string }) {
  const link = { underline: 'hover', ...OUTSIDE, sx: { color, fontWeight: 600 } } as const;
  return (
    <Stack direction="row" spacing={0.5} sx={{ alignItems: 'center', justifyContent: 'center' }}>
      <Link href={`${settings.siteUrl}/privacy-policy`} {...link}>
        Privacy Policy
      </Link>
      <AppIcon icon="radix-icons:dot-filled" fontSize="small" sx={{ color: dotColor }} />
      <Link href={`${settings.siteUrl}/terms-of-service`} {...link}>
        Terms of Service
      </Link>
    </Stack>
  );
}

export function LoginCard({ children }: { children: ReactNode }) {
  return (
    <Card sx={{ p: 4, borderRadius: 1, width: '100%', maxWidth: { xs: 350, sm: 500 } }}>{children}</Card>
  );
}

/** Place of the form above its footer; in a wide window beside the pictures, in others upon one. */
const FORM_PLACE = {
  wide: { width: '45%', minHeight: '100vh', px: 4 },
  narrow: {
    position: 'relative',
    minHeight: '93vh',
    borderRadius: 2,
    overflow: 'hidden',
    alignItems: 'center',
    p: 2,
  },
} as const;

const COVER = { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'cover' } as const;

const NarrowFooter = () => (
  <Stack
    component="footer"
    spacing={1}
    sx={{ position: 'relative', color: '#1A1A1A', alignItems: 'center', pt: 2 }}
  >
    <ContactLine />
    <TermsPrivacyFooter color="#1A1A1A" dotColor="#1A1A1A" />
  </Stack>
);

const WideFooter = () => (
  <Stack
    component="footer"
    direction="row"
    sx={{ flexWrap: 'wrap', justifyContent: 'space-between', gap: 1, py: 3, whiteSpace: 'nowrap' }}
  >
    <ContactLine />
    <TermsPrivacyFooter color="#666" dotColor="#999" />
  </Stack>
);

const Pictures = () => (
  <Box sx={{ width: '55%', height: '100vh', p: 2, position: 'sticky', top: 0 }}>
    <Box sx={{ position: 'relative', height: '100%', borderRadius: 2, overflow: 'hidden' }}>
      <Box component="img" src={SignInBackground} alt="Sign in background illustration" sx={COVER} />
      <Box
        component="img"
        src={SignInMain}
        alt="Sign in main illustration"
        sx={{ ...COVER, objectFit: 'contain', left: 20 }}
      />
    </Box>
  </Box>
);

/** The page around every sign-in screen. The form keeps its place in both layouts, and with it what was typed. */
export function Login() {
  useAnnounceKitRouteCleanup(false);
  const isWide = useMediaQuery(TWO_COLUMNS, { noSsr: true });
  const edge = { xs: 2, sm: 4 };
  return (
    <Page title="Login">
      <Box sx={isWide ? { display: 'flex', height: '100%' } : { px: edge, pt: edge, minHeight: '100vh' }}>
        <Stack sx={FORM_PLACE[isWide ? 'wide' : 'narrow']}>
          {!isWide && <Box component="img" src={SignInBackground} alt="Background" sx={COVER} />}
          <Box
            component="main"
            sx={{
              position: 'relative',
              flex: 1,
              display: 'grid',
              placeItems: 'center',
              width: '100%',
              py: isWide ? 4 : 0,
            }}
          >
            <LoginCard>
              <Outlet />
            </LoginCard>
          </Box>
          {isWide ? <WideFooter /> : <NarrowFooter />}
        </Stack>
        {isWide && <Pictures />}
      </Box>
    </Page>
  );
}
