import { useQuery } from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import type { Account } from '../core/records.ts';
import { getSessionMark, onAccessToken } from '../core/session.ts';
import { useCalls } from './calls.ts';
import { useQuietMode } from './quiet-mode.ts';
import { connectTelnyx, telnyxSipCredentialsQuery } from './telnyx-calls.ts';
import { receiveCalls } from './twilio-calls.ts';

/** Connects this window to the calling systems, so that the signed-in member can call and be called. */
export function usePhone(account: Account | null | undefined): void {
  const isQuiet = useQuietMode();
  const isSilenced = useCalls((calls) => calls.some(({ line }) => line.silencesIncoming));
  const accountId = account?.$id;
  // Phones end with their session. Whoever signs in again, in this window or another one, is called again.
  const session = useSyncExternalStore(onAccessToken, getSessionMark);
  useEffect(() => {
    if (accountId && session && !isQuiet && !isSilenced) return receiveCalls(accountId);
  }, [accountId, session, isQuiet, isSilenced]);

  const telnyxAccountId = account?.telnyx && session ? accountId : undefined;
  const { data: credentials } = useQuery(telnyxSipCredentialsQuery(telnyxAccountId, session));
  useEffect(() => {
    if (credentials) return connectTelnyx(credentials);
  }, [credentials]);
}
