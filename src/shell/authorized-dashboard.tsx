import { AccountProvider } from '../core/account.tsx';
import { TeamsProvider } from '../core/teams.tsx';
import { DashboardLayout } from './dashboard-layout.tsx';
import { PostHogTracker } from './posthog-tracker.tsx';
import { ProviderLoadingPage } from './provider-loading-page.tsx';

/** What every signed-in screen stands on: the account, the teams and the navigation. */
export function AuthorizedDashboard() {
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
