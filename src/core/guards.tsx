import { Box, CircularProgress, Container } from '@mui/material';
import { type ReactNode, useEffect } from 'react';
import { Navigate, Outlet, useLocation, useSearchParams } from 'react-router';
import { useAlertContext } from '../ui/alerts.tsx';
import { AccountProvider, useAccountContext } from './account.tsx';
import { appRoutes } from './app-routes.ts';
import { keepInvitingTeam } from './selected-team.ts';
import { isSignedIn } from './session.ts';
import { getSignInTarget } from './sign-in-target.ts';

export function PageSpinner() {
  return (
    <Box sx={{ display: 'flex', justifyContent: 'center', pt: 16 }}>
      <CircularProgress size={64} aria-label="Loading" />
    </Box>
  );
}

/** Leads signed-in visitors away from the sign-in pages, and says so where a mailed link had brought them. */
export function RedirectAuthenticated() {
  const [query] = useSearchParams();
  const { pathname } = useLocation();
  const { showAlert } = useAlertContext();
  const isLinkUnused = isSignedIn() && pathname === appRoutes.resetPassword;
  useEffect(() => {
    if (isLinkUnused) showAlert('To choose a new password, log out and open the link again.', 'warning');
  }, [isLinkUnused, showAlert]);
  return isSignedIn() ? <Navigate to={getSignInTarget(query)} replace /> : <Outlet />;
}

/** Moves to another address with the current query. Back leads past this one, not through it again. */
export function RedirectWithParams({ to }: { to: string }) {
  const { search } = useLocation();
  return <Navigate to={`${to}?${search.slice(1)}`} replace />;
}

function AccountLoadingWrapper({ children }: { children: ReactNode }) {
  const { isInitialized } = useAccountContext();
  return isInitialized ? children : <PageSpinner />;
}

/** Frame of a page that needs an account but not the navigation. */
export function AuthorizedMinimal() {
  const { pathname, search } = useLocation();
  // Checked before an account is read, since that would lead to the login page without the way back.
  if (!isSignedIn())
    return <Navigate to={`${appRoutes.login}?returnUrl=${encodeURIComponent(pathname + search)}`} replace />;
  return (
    <AccountProvider>
      <AccountLoadingWrapper>
        <Box
          sx={{ minHeight: '100vh', display: 'flex', flexDirection: 'column', bgcolor: 'background.default' }}
        >
          <Container maxWidth="sm" sx={{ py: 4 }}>
            <Outlet />
          </Container>
        </Box>
      </AccountLoadingWrapper>
    </AccountProvider>
  );
}

export function IndexRouting() {
  // An invitation's link names its team, and the address that it was sent to; the sign-in page needs that.
  const { search } = useLocation();
  const teamId = new URLSearchParams(search).get('teamId');
  useEffect(() => {
    if (teamId) keepInvitingTeam(teamId);
  }, [teamId]);
  const isKnown = isSignedIn() || Boolean(localStorage.getItem('loggedIn'));
  return <Navigate to={isKnown ? appRoutes.dashboard : appRoutes.login + search} replace />;
}

/**
 * Path within the interface, or the start page for any other: browsers read "//host", "/\\host" and the like as
 * another site.
 */
function toOwnPath(resource: string): string {
  const here = 'http://this.invalid';
  try {
    const path = decodeURIComponent(resource);
    const { origin, pathname, search, hash } = new URL(path, here);
    return path.startsWith('/') && origin === here ? pathname + search + hash : appRoutes.dashboard;
  } catch {
    return appRoutes.dashboard;
  }
}

/** Leads from an outside link to the screen that it names, or to the start page. */
export function DesktopRouting() {
  const [query] = useSearchParams();
  return <Navigate to={toOwnPath(query.get('resource') ?? '')} replace />;
}
