import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { isRefusedForGood } from '../core/api/errors.ts';
import { appRoutes } from '../core/app-routes.ts';
import { decodeJwtPayload } from '../core/decode-jwt-payload.ts';
import { performLogout } from '../core/logout.ts';
import { findSignedInAccount, startSession } from '../core/session.ts';

/** Starts the session with the tokens from an answer's headers. */
function startSessionFrom(headers: Record<string, unknown>): void {
  const text = (name: string) => (typeof headers[name] === 'string' ? headers[name] : undefined);
  startSession({ access: text('x-access-token'), refresh: text('x-refresh-token') });
}

export async function createEmailSession(credentials: { email: string; password: string }): Promise<void> {
  const { headers } = await instance.post(endpoints.v1.session.createEmailSession, credentials);
  startSessionFrom(headers as Record<string, unknown>);
}

export const formatSignInError = (error: unknown): string =>
  isRefusedForGood(error) ? 'Invalid email or password. Please try again.' : formatErrorMessage(error);

export async function magicLinkRequest(email: string): Promise<void> {
  await instance.post(endpoints.v1.session.magicLinkRequest, { email });
}

/** Signs in with the token of a mailed link. Another account's data in this browser is cleared first. */
export async function verifyMagicLink(token: string): Promise<void> {
  const previous = findSignedInAccount();
  const { headers } = await instance.post(endpoints.v1.session.verifyMagicLink, { token });
  const access: unknown = headers['x-access-token'];
  const isSameAccount = typeof access === 'string' && decodeJwtPayload(access)?.accountId === previous;
  if (!isSameAccount) await performLogout();
  startSessionFrom(headers as Record<string, unknown>);
}

export async function resetPasswordRequest({ email }: { email: string }): Promise<void> {
  await instance.post(endpoints.v1.session.resetPasswordRequest, { email });
}

export async function resetPasswordConfirmation(confirmation: {
  accountId: string | null;
  secret: string | null;
  password: string;
}): Promise<void> {
  await instance.post(endpoints.v1.session.resetPasswordConfirmation, confirmation);
}

/** Opens `redirectPath` when another window of this browser stores the given key, as a sign-in does. */
export function useCheckLoggedIn(
  storageKey: string,
  redirectPath: string = appRoutes.magicLinkConfirmation,
): void {
  const navigate = useNavigate();
  useEffect(() => {
    const follow = ({ key, newValue }: StorageEvent) => {
      if (key === storageKey && newValue) navigate(redirectPath);
    };
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [storageKey, redirectPath, navigate]);
}
