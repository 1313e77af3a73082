import { useState } from 'react';
import { Navigate, useLocation } from 'react-router';
import { AccountProvider } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { dropOthersValues } from '../core/members-values.ts';
import { isWorkOngoing } from '../core/ongoing-work.ts';
import { isSignedIn } from '../core/session.ts';
import { isWaitingPage } from '../core/sign-in-target.ts';
import { TeamsProvider } from '../core/teams.tsx';
import { ProviderLoadingPage } from '../sign-in/provider-loading-page.tsx';
import { isPageNeeded } from '../ui/typed-text/page-guard.ts';
import { DashboardLayout } from './dashboard-layout.tsx';
import { PostHogTracker } from './posthog-tracker.tsx';

/** Signed-in screens with the account, the teams and the navigation that they all need. */
export function AuthorizedDashboard() {
  // Drawn again at every change of address, so that Back doesn't lead into the frame after a logout.
  const { pathname, search } = useLocation();
  const [wasSignedIn] = useState(isSignedIn);
  // Somebody may have signed in since the page was loaded.
  useState(dropOthersValues);
  if (!isSignedIn() && !isWorkOngoing() && !(wasSignedIn && isPageNeeded())) {
    const address = pathname + search;
    const back = isWaitingPage(address) ? `?returnUrl=${encodeURIComponent(address)}` : '';
    return <Navigate to={appRoutes.login + back} replace />;
  }
  return (
    <AccountProvider>
      <TeamsProvider>
        <ProviderLoadingPage>
          <PostHogTracker />
          <DashboardLayout />
        </ProviderLoadingPage>
      </TeamsProvider>
    </AccountProvider>
  );
}
