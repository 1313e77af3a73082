import type { ReactNode } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { PageSpinner } from '../core/guards.tsx';
import { useTeamsContext } from '../core/teams.tsx';

/** Waits until the account and the teams were read once. */
export function ProviderLoadingPage({ children }: { children: ReactNode }) {
  const account = useAccountContext();
  const teams = useTeamsContext();
  // Without an account no teams are read; the frame then leads to the login page.
  const isReady = account.isInitialized && (teams.isInitialized || !account.account);
  return isReady ? children : <PageSpinner />;
}
