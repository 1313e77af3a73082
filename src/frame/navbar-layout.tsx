import { AppBar, Box, GlobalStyles, Link, Stack } from '@mui/material';
import { type MouseEvent, type ReactNode, useRef } from 'react';
import { useLocation } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import type { Account } from '../core/records.ts';
import { useTeamsContext } from '../core/teams.tsx';
import { NAVIGATION_ANCHOR } from '../ui/alerts.tsx';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';
import { LOWEST_WINDOWS, SCROLLS_AWAY_WHEN_LOW } from '../ui/low-window.ts';
import { EmailVerificationBanner } from './email-verification-banner.tsx';
import {
  BAR_HIDDEN,
  MEETING_TYPE_PATH_REGEX,
  PERSON_RECORDS,
  SECONDARY_BAR_HIDDEN,
  TRAINING_DATA_PATH_REGEX,
} from './paths.ts';
import { PrimaryNavbar } from './primary-navbar.tsx';
import { SecondaryNavbar } from './secondary-navbar.tsx';

const centred = { width: '100%', maxWidth: 3480, mx: 'auto' };

/**
 * Keeps what has the focus, and the line that is typed, clear of the bars at the window's edges: above, the
 * navigation and the head that some pages keep under it; below, the buttons of a recording. The lowest windows have
 * room for none but these.
 */
const CLEAR_OF_BARS = (
  <GlobalStyles
    styles={{
      html: {
        scrollPaddingBlock: '216px 88px',
        [LOWEST_WINDOWS]: { scrollPaddingBlock: '0 72px' },
      },
    }}
  />
);

function pageSpacing(pathname: string) {
  if ([BAR_HIDDEN, MEETING_TYPE_PATH_REGEX, TRAINING_DATA_PATH_REGEX].some((paths) => paths.test(pathname)))
    return {};
  if (PERSON_RECORDS.test(pathname)) return { width: '100%' };
  return { ...centred, pt: 2, px: { xs: 2, md: 3 } };
}

/** Link that takes the keyboard past the navigation; seen only while it has the focus. */
function SkipLink({ onSkip }: { onSkip: () => void }) {
  const skip = (event: MouseEvent) => {
    event.preventDefault();
    onSkip();
  };
  return (
    <Link
      href="#content"
      onClick={skip}
      sx={{
        '&:not(:focus)': HIDDEN_FROM_SIGHT,
        position: 'fixed',
        top: 8,
        left: 8,
        zIndex: 'tooltip',
        px: 2,
        py: 1,
        borderRadius: 0.5,
        bgcolor: 'background.paper',
        boxShadow: 8,
        fontWeight: 600,
      }}
    >
      Skip to content
    </Link>
  );
}

interface NavbarLayoutProps {
  account: Account;
  onLogout: () => Promise<void>;
  children: ReactNode;
}

/** Navigation bars of the current screen, and its page below them. */
export function NavbarLayout({ account, onLogout, children }: NavbarLayoutProps) {
  const { pathname } = useLocation();
  const { teams, isInitialized } = useTeamsContext();

  const page = useRef<HTMLElement>(null);
  const hasBanner = pathname === appRoutes.dashboard && !account.emailVerification;

  return (
    <Stack sx={{ minHeight: '100vh' }}>
      {CLEAR_OF_BARS}
      <SkipLink onSkip={() => page.current?.focus({ preventScroll: true })} />
      {!BAR_HIDDEN.test(pathname) && (
        <AppBar
          position="sticky"
          color="inherit"
          component="header"
          square
          sx={{
            px: 0,
            borderWidth: '0 0 1px',
            borderRadius: 0,
            anchorName: NAVIGATION_ANCHOR,
            ...SCROLLS_AWAY_WHEN_LOW,
          }}
        >
          <Box sx={{ ...centred, px: { xs: 1, sm: 2 } }}>
            <PrimaryNavbar account={account} onLogout={onLogout} />
            {isInitialized && !SECONDARY_BAR_HIDDEN.test(pathname) && <SecondaryNavbar teams={teams} />}
          </Box>
          {hasBanner && <EmailVerificationBanner accountId={account.$id} />}
        </AppBar>
      )}
      <Box
        component="main"
        ref={page}
        tabIndex={-1}
        sx={{
          flex: 1,
          outline: 'none',
          // What sticks below the bars starts below their banner, too.
          '--banner-height': hasBanner ? '48px' : '0px',
          ...pageSpacing(pathname),
        }}
      >
        {children}
      </Box>
    </Stack>
  );
}
