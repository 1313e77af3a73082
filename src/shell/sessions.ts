import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { startSession } from '../core/session.ts';

/** Opens the session whose tokens an answer carries. */
export function startSessionFrom(headers: Record<string, unknown>): void {
  const text = (name: string) => (typeof headers[name] === 'string' ? headers[name] : undefined);
  startSession({ access: text('x-access-token'), refresh: text('x-refresh-token') });
}

export async function createEmailSession(credentials: { email: string; password: string }): Promise<void> {
  const { headers } = await instance.post(endpoints.v1.session.createEmailSession, credentials);
  startSessionFrom(headers as Record<string, unknown>);
}

/** Moves on when another window of this browser stores the given key, as a sign-in does. */
export function useCheckLoggedIn(storageKey: string, redirectPath = '/login/magic-link-confirmation'): void {
  const navigate = useNavigate();
  useEffect(() => {
    const follow = ({ key, newValue }: StorageEvent) => {
      if (key === storageKey && newValue) navigate(redirectPath);
    };
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [storageKey, redirectPath, navigate]);
}
