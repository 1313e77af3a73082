import { queryOptions, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';

/** A device that is signed in to the account. Details that its browser doesn't tell are missing. */
export interface AccountSession {
  $id: string;
  $createdAt: string;
  /** Kind of device, such as "smartphone", "tablet" or "computer". */
  deviceType?: string;
  deviceBrand?: string;
  deviceModel?: string;
  countryName?: string;
  /** Two-letter code of the country. */
  countryCode?: string;
  /** Name of the browser. */
  clientName?: string;
  /** Whether it is the device that sent the request. */
  current: boolean;
}

const { accounts, session } = endpoints.v1;

async function getAccountSessions({ accountId }: { accountId: string }) {
  const path = accounts.getAccountSession(accountId);
  return (await instance.get(path)).data;
}

export const accountSessionsQuery = (accountId: string) =>
  queryOptions({
    queryKey: ['account-sessions', accountId],
    queryFn: () => getAccountSessions({ accountId }),
    select: ({ data }) => data.sessions,
  });

export const useAccountSessions = (accountId: string) =>
  useQuery({ ...accountSessionsQuery(accountId), refetchOnMount: 'always' });

interface SessionIds {
  accountId: string;
  sessionId: string;
}

async function deleteAccountSession({ accountId, sessionId }: SessionIds): Promise<void> {
  await instance.delete(accounts.sessions.deleteSession(accountId, sessionId));
}

export const useDeleteAccountSession = () =>
  useChange(deleteAccountSession, {
    success: 'Device removed successfully',
    refresh: ({ accountId }) => [accountSessionsQuery(accountId).queryKey],
  });

async function getCurrentSession() {
  return (await instance.get(session.getCurrentSession)).data?.data;
}

export const useGetCurrentSession = () =>
  useQuery({ queryKey: ['current-session'], queryFn: getCurrentSession });
