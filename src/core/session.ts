import { decodeJwtPayload } from './decode-jwt-payload.ts';
import { queryClient } from './query-client.ts';
import { whenSignedInAgain } from './sign-in-again.ts';

/** Storage keys of the session's tokens, which outlive reloads and are shared by all windows of the interface. */

export const ACCESS_TOKEN = 'X-Access-Token';
export const REFRESH_TOKEN = 'X-Refresh-Token';
export const TOLV_TOKEN = 'X-Tolv-Token';
const SESSION_MARK = 'session-mark';

const read = (key: string) => localStorage.getItem(key) ?? undefined;

export const getAccessToken = () => read(ACCESS_TOKEN);

const tokenListeners = new Set<() => void>();

export function setAccessToken(token: string): void {
  localStorage.setItem(ACCESS_TOKEN, token);
  for (const tell of tokenListeners) tell();
}

/** Calls back for each new access token, also when another window has stored it. Returns a function that ends this. */
export function onAccessToken(tell: () => void): () => void {
  tokenListeners.add(tell);
  addEventListener('storage', tell);
  return () => {
    tokenListeners.delete(tell);
    removeEventListener('storage', tell);
  };
}

const clearAccessToken = () => localStorage.removeItem(ACCESS_TOKEN);

export const getRefreshToken = () => read(REFRESH_TOKEN);
export const setRefreshToken = (token: string) => localStorage.setItem(REFRESH_TOKEN, token);
const clearRefreshToken = () => localStorage.removeItem(REFRESH_TOKEN);

export const getTolvToken = () => read(TOLV_TOKEN);
export const setTolvToken = (token: string) => localStorage.setItem(TOLV_TOKEN, token);
const clearTolvToken = () => localStorage.removeItem(TOLV_TOKEN);

export const isSignedIn = () => Boolean(getAccessToken() || getTolvToken());

let isLeaving = false;

/** Begins a logout: from here on no answer changes the session. Its tokens stay until everything is put away. */
export function leaveSession(): void {
  isLeaving = true;
}

/** Stores the tokens of a sign-in and marks a new session, which sees nothing that another member's has read. */
export function startSession(tokens: { access?: string; refresh?: string }): void {
  // A page that waits for the sign-in stands on what was read.
  if (!whenSignedInAgain()) queryClient.clear();
  localStorage.setItem(SESSION_MARK, crypto.randomUUID());
  // The access token comes last: other windows wait for it.
  if (tokens.refresh) setRefreshToken(tokens.refresh);
  if (tokens.access) setAccessToken(tokens.access);
}

export function clearSession(): void {
  clearAccessToken();
  clearRefreshToken();
  clearTolvToken();
  localStorage.removeItem(SESSION_MARK);
  isLeaving = false;
}

/** Identity of the session; undefined while signed out or logging out. */
export function getSessionMark(): string | undefined {
  return isSignedIn() && !isLeaving ? (read(SESSION_MARK) ?? 'unmarked') : undefined;
}

/** Id of the account that the stored tokens name. Throws when the token can't be read. */
export function getSignedInAccountId(): string | undefined {
  const token = getAccessToken() ?? getTolvToken();
  if (!token) return undefined;
  const claims = decodeJwtPayload(token);
  if (!claims) throw new Error('The session token is damaged');
  return claims.accountId as string;
}

/** The account of the stored session; none when signed out or when its token can't be read. */
export function findSignedInAccount(): string | undefined {
  try {
    return getSignedInAccountId();
  } catch {
    return undefined;
  }
}
