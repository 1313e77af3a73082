import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { isPageNeeded } from '../ui/typed-text/page-guard.ts';
import { instance, setAccountHeader } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';
import { resetApplication } from './logout.ts';
import { isWorkOngoing } from './ongoing-work.ts';
import type { Account } from './records.ts';
import { LoadingFailedCard } from './retry-card.tsx';
import { getSignedInAccountId, isSignedIn } from './session.ts';

/** Time that a logout waits for the service to end the session. */
const SESSION_END_TIMEOUT_MS = 4000;

/** Reads the given account, or the one that is signed in. */
async function getAccountDetails({ accountId }: { accountId?: string } = {}) {
  const id = accountId ?? getSignedInAccountId();
  if (!id) {
    // A recording goes on to its end first, even if another window has ended the session, and unsaved words stay.
    if (!isWorkOngoing() && !isPageNeeded()) await resetApplication();
    console.error('Unknown Account');
    throw new Error('Unknown Account');
  }
  // A page that records stays its member's, whoever signs in in another window.
  if (!isWorkOngoing()) setAccountHeader(id);
  const path = endpoints.v1.accounts.getAccountDetails(id);
  const { data } = await instance.get(path);
  setAccountHeader(data.data.account?.$id);
  return data;
}

/** Beginning of the query keys of accounts' details. */
export const accountDetailsKey = ['account-details'];

export const accountDetailsQuery = (accountId?: string) =>
  queryOptions({
    queryKey: [...accountDetailsKey, accountId],
    queryFn: () => getAccountDetails({ accountId }),
    select: ({ data }) => data.account ?? null,
  });

export function useQueryAccountDetails({ accountId }: { accountId?: string } = {}) {
  return useQuery(accountDetailsQuery(accountId));
}

/** Ends the session in the service. */
export async function deleteCurrentSession(): Promise<void> {
  if (!isSignedIn()) return;
  await instance.delete(endpoints.v1.session.getCurrentSession, { timeout: SESSION_END_TIMEOUT_MS });
}

interface AccountContextValue {
  /** Whether the account was read at least once, successfully or not. */
  isInitialized: boolean;
  /** Null when the service has no such account. */
  account?: Account | null;
  fetchAccount: () => Promise<unknown>;
  /** Removes what was read. */
  remove: () => void;
}

const AccountContext = createContext<AccountContextValue>({
  isInitialized: true,
  fetchAccount: async () => {},
  remove: () => {},
});

export const useAccountContext = () => useContext(AccountContext);

/** Reads the signed-in account and offers it to every screen below. */
export function AccountProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient();
  const { data: account, isFetched, errorUpdateCount, refetch } = useQueryAccountDetails();

  const context = useMemo(
    () => ({
      isInitialized: isFetched,
      account,
      fetchAccount: refetch,
      remove: () => queryClient.removeQueries({ queryKey: accountDetailsQuery().queryKey }),
    }),
    [isFetched, account, refetch, queryClient],
  );

  // The card stays while it reads again. If only a later read fails, the page stays: it may be recording.
  if (errorUpdateCount > 0 && account === undefined) {
    const reset = async () => {
      context.remove();
      deleteCurrentSession().catch(() => {});
      await resetApplication();
    };
    return <LoadingFailedCard onReload={refetch} onReset={reset} />;
  }
  return <AccountContext value={context}>{children}</AccountContext>;
}
