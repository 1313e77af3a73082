import { randomBytes } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import type { AccessTokenClaims, Account } from '../../src/core/records.ts';
import type { Scope } from '../../src/core/scope-catalogue.ts';
import { encodeScope, hasScopeWithHierarchy } from '../../src/core/scopes.ts';
import { digest } from './digest.ts';
import { list } from './lists.ts';
import { accounts, memberships, roles } from './records.ts';
import { Refusal } from './refusal.ts';
import { field, kind, type Store, type Stored } from './store.ts';

export const sessions = kind<{
  accountId: string;
  userAgent: string;
  /** Digests of the refresh tokens that were handed out and still count, oldest first. */
  refreshTokens: { digest: string; endsAt?: number }[];
}>('sessions');

/** Devices that are signed in to accounts, in the order in which they came. */
export const sessionList = list(sessions, {
  accountId: field('accountId'),
  createdAt: field('"$createdAt"'),
  place: 'place',
});

const ACCESS_TOKEN_LIFETIME = '15m';
/** Time for which a refresh token still counts after a newer one was used, since requests overlap. */
const REPLACED_TOKEN_GRACE_MS = 60_000;

/** Most refresh tokens that count at once. Requests that overlap get one each, and only the page knows which it has kept. */
const MOST_TOKENS = 100;

export interface Tokens {
  access: string;
  refresh: string;
}

export interface Caller {
  account: Account & Stored;
  sessionId: string;
  /** Scopes in each team in which the caller may work. */
  teams: Map<string, string[]>;
  may(teamId: string, scope: Scope): boolean;
}

function teamScopes(store: Store, accountId: string): Map<string, string[]> {
  const active = store.find(memberships, { accountId }).filter((membership) => !membership.inactive);
  return new Map(active.map(({ teamId, roleId }) => [teamId, store.get(roles, roleId)?.scopes ?? []]));
}

function claimsOf(accountId: string, teams: Map<string, string[]>): AccessTokenClaims {
  return {
    accountId,
    instance: 'local',
    teams: Object.fromEntries(
      [...teams].map(([id, scopes]) => [id, { scopes: (scopes as Scope[]).map(encodeScope) }]),
    ),
  };
}

function signingKey(store: Store): Uint8Array {
  return Buffer.from(store.secret('session-tokens'), 'base64');
}

async function accessToken(store: Store, sessionId: string, claims: AccessTokenClaims): Promise<string> {
  return new SignJWT({ ...claims })
    .setProtectedHeader({ alg: 'HS256' })
    .setJti(sessionId)
    .setIssuedAt()
    .setExpirationTime(ACCESS_TOKEN_LIFETIME)
    .sign(signingKey(store));
}

/** Token that begins with the session's id and a point, so that the record is found without a search. */
function newRefreshToken(sessionId: string): string {
  return `${sessionId}.${randomBytes(32).toString('base64url')}`;
}

export async function openSession(store: Store, accountId: string, userAgent = ''): Promise<Tokens> {
  const { $id } = store.insert(sessions, { accountId, userAgent, refreshTokens: [] });
  const refresh = newRefreshToken($id);
  store.update(sessions, $id, { refreshTokens: [{ digest: digest(refresh) }] });
  return {
    access: await accessToken(store, $id, claimsOf(accountId, teamScopes(store, accountId))),
    refresh,
  };
}

/** Ends the account's sessions, all or all but one. */
export function endSessions(store: Store, accountId: string, exceptId?: string): void {
  for (const session of store.find(sessions, { accountId })) {
    if (session.$id !== exceptId) store.remove(sessions, session.$id);
  }
}

/** What is kept of an access token. Those of members of many teams are long. */
interface CheckedToken {
  sessionId: string;
  endsAt: number;
  /** Digest of the rights that it tells. */
  rights: string;
}

const digestOfRights = ({ teams }: AccessTokenClaims) => digest(JSON.stringify(teams));

/**
 * Tokens that were checked before, by their digests. To check one takes its turn behind files that are written and passwords
 * that are tried, for which nobody's page is to wait.
 */
const checkedTokens = new WeakMap<Store, Map<string, CheckedToken>>();
const MOST_CHECKED = 10_000;

async function readAccessToken(store: Store, token: string | null): Promise<CheckedToken | undefined> {
  if (!token) return undefined;
  const checked = checkedTokens.get(store) ?? new Map<string, CheckedToken>();
  checkedTokens.set(store, checked);
  const key = digest(token);
  const known = checked.get(key);
  if (known && Date.now() < known.endsAt) return known;
  checked.delete(key);
  try {
    const { payload } = await jwtVerify<AccessTokenClaims>(token, signingKey(store), {
      algorithms: ['HS256'],
    });
    const { jti: sessionId = '', exp = 0 } = payload;
    const found = { sessionId, endsAt: exp * 1000, rights: digestOfRights(payload) };
    if (checked.size >= MOST_CHECKED) checked.clear();
    checked.set(key, found);
    return found;
  } catch {
    return undefined;
  }
}

/**
 * Takes a refresh token for a new one. The old one ends only once a newer one has been used: an answer can
 * get lost, and a page that missed the new token comes back with the old.
 */
function renew(store: Store, token: string | null): { sessionId: string; refresh: string } | undefined {
  const [sessionId = ''] = token?.split('.') ?? [];
  return store.transaction(() => {
    const session = store.get(sessions, sessionId);
    if (!session || !token) return undefined;
    const now = Date.now();
    const valid = session.refreshTokens.filter(({ endsAt }) => endsAt === undefined || now < endsAt);
    const used = valid.findIndex((each) => each.digest === digest(token));
    if (used < 0) return undefined;
    const kept = valid.map((each, index) =>
      index < used ? { ...each, endsAt: each.endsAt ?? now + REPLACED_TOKEN_GRACE_MS } : each,
    );
    const latest = kept.filter((_, index) => index === used || index > kept.length - MOST_TOKENS);
    const refresh = newRefreshToken(sessionId);
    store.update(sessions, sessionId, { refreshTokens: [...latest, { digest: digest(refresh) }] });
    return { sessionId, refresh };
  });
}

/**
 * Finds out who sends a request. An expired access token is renewed in the same answer, and one whose
 * rights have changed since is replaced: `answer` receives the new tokens as headers.
 */
export async function identify(store: Store, request: Request, answer: Headers): Promise<Caller> {
  const token = await readAccessToken(store, request.headers.get('x-access-token'));
  let sessionId = token?.sessionId;
  if (!sessionId) {
    const renewed = renew(store, request.headers.get('x-refresh-token'));
    if (renewed) {
      // The page forgets the one before. After a power cut, the new one must still be known.
      await store.lasts();
      answer.set('x-refresh-token', renewed.refresh);
    }
    sessionId = renewed?.sessionId;
  }
  const caller = readCaller(store, sessionId ?? '');
  const current = claimsOf(caller.account.$id, caller.teams);
  if (token?.rights !== digestOfRights(current)) {
    answer.set('x-access-token', await accessToken(store, caller.sessionId, current));
  }
  return caller;
}

/** Who is signed in with a session, with the rights of this moment. */
export function readCaller(store: Store, sessionId: string): Caller {
  const session = store.get(sessions, sessionId);
  const account = session && store.get(accounts, session.accountId);
  if (!account) throw new Refusal(401, 'unauthorized', 'Please sign in again.');
  return callerOf(store, account, session.$id);
}

/** Account with its rights. Phone calls that come over the exchange belong to no session. */
export function callerOf(store: Store, account: Account & Stored, sessionId = ''): Caller {
  const teams = teamScopes(store, account.$id);
  return {
    account,
    sessionId,
    teams,
    may: (teamId, scope) => hasScopeWithHierarchy(teams.get(teamId) ?? [], scope),
  };
}
