/*
 * Sends requests to a service that runs in memory and checks sign-in, token renewal, rights and
 * cross-origin answers. Before each test, a new store gets one team with an owner who can sign in
 * by password. Tokens travel as headers in both directions: ask puts them on a request, and
 * tokensOf reads those that come back with an answer. To bring about a changed role or a
 * suspension, tests write to the store directly and then look at what the next request with the
 * same tokens gets.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { paths } from '../../src/core/api/paths.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { addMember, type Member, makeTeam } from '../teams/make-team.ts';
import { memberships, roles } from './records.ts';
import { sessions, type Tokens } from './sessions.ts';
import type { Store } from './store.ts';

const EMAIL = 'olga@tests.example';
const PASSWORD = 'Correct-Horse-1';

let store: Store;
let app: ReturnType<typeof serviceInMemory>['app'];
let teamId: string;
let owner: Member;

beforeEach(() => {
  ({ store, app } = serviceInMemory());
  teamId = makeTeam(store, 'Team');
  owner = addMember(store, teamId, { name: 'Olga', email: EMAIL, role: 'Owner', password: PASSWORD });
});

/**
 * An empty token sends no header at all, just like a missing one. With access: '' a request
 * therefore goes straight to its refresh token. The headers built here replace any in init.
 */
const ask = (path: string, tokens?: Partial<Tokens>, init: RequestInit = {}) => {
  const headers = new Headers({ 'Content-Type': 'application/json' });
  if (tokens?.access) headers.set('X-Access-Token', tokens.access);
  if (tokens?.refresh) headers.set('X-Refresh-Token', tokens.refresh);
  return app.request(path, { ...init, headers });
};

const signIn = (email: string, password: string) =>
  ask(paths.v1.session.createEmailSession, undefined, {
    method: 'POST',
    body: JSON.stringify({ email, password }),
  });

/**
 * A header that is missing becomes '', which the tests read as "no new token was given".
 */
const tokensOf = (answer: Response): Tokens => ({
  access: answer.headers.get('x-access-token') ?? '',
  refresh: answer.headers.get('x-refresh-token') ?? '',
});

describe('signing in and out', () => {
  test('opens a session for the right password alone, and ends it', async () => {
    for (const [email, password] of [
      [EMAIL, 'wrong'],
      ['nobody@tests.example', PASSWORD],
    ] as const) {
      expect((await signIn(email, password)).status).toBe(401);
    }
    // The space and the capitals are deliberate: the address must still find the account.
    const answer = await signIn(` ${EMAIL.toUpperCase()}`, PASSWORD);
    const tokens = tokensOf(answer);
    expect((await ask(paths.v1.teams.getTeams, tokens)).status).toBe(200);

    // The access token is still within its 15 minutes afterwards and its signature still holds.
    // The 401 comes from readCaller, which looks up the session's record for each request and no
    // longer finds it.
    await ask(paths.v1.session.getCurrentSession, tokens, { method: 'DELETE' });
    expect(store.find(sessions)).toEqual([]);
    expect((await ask(paths.v1.teams.getTeams, tokens)).status).toBe(401);
  });

  test('keeps passwords and tokens unreadable', async () => {
    const { refresh } = await owner.signIn();
    const stored = JSON.stringify([store.find(sessions), store.find({ name: 'passwords' })]);
    expect(stored).not.toContain(PASSWORD);
    // Only the part after the point is secret. The part before it is the session's id, which the
    // store holds in plain form.
    expect(stored).not.toContain(refresh.split('.')[1]);
  });
});

describe('renewing tokens', () => {
  test('an expired access token is renewed in the same answer, and one lost answer signs nobody out', async () => {
    const first = await owner.signIn();
    // Only the date is faked. Real timers keep running, so that requests can still finish.
    vi.useFakeTimers({ now: Date.now(), toFake: ['Date'] });
    const later = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000);
    // Sends the first access token each time. It lasts 15 minutes and the clock has moved by 60,
    // so each call has to rely on the refresh token.
    const renewWith = async (refresh: string) => {
      const answer = await ask(paths.v1.teams.getTeams, { access: first.access, refresh });
      return answer.status === 200 ? tokensOf(answer).refresh : undefined;
    };
    try {
      later(60);
      const lost = await renewWith(first.refresh);
      later(60);
      const second = await renewWith(first.refresh);
      // Using the first token twice ends nothing, since only tokens older than the one used get an
      // end. The session now lists first, lost and second, in this order.
      expect(new Set([first.refresh, lost, second]).size).toBe(3);

      // Its successor has arrived, so the old token ends, after a moment for requests that overlap.
      expect(await renewWith(second ?? '')).toBeDefined();
      expect(await renewWith(first.refresh)).toBeDefined();
      // Using the second token gave the two before it 60 seconds more. Two minutes later both are
      // out, while the second has no end yet, since its own successor was never used.
      later(2);
      expect(await renewWith(first.refresh)).toBeUndefined();
      expect(await renewWith(lost ?? '')).toBeUndefined();
      expect(await renewWith(second ?? '')).toBeDefined();
    } finally {
      // Runs after a failure too, or the tests that follow would get the shifted clock.
      vi.useRealTimers();
    }
  });

  test('a page gets another token only once that lasts, since it forgets the one before', async () => {
    const { refresh } = await owner.signIn();
    // identify waits for lasts before it sets the header, so this failure holds the new token
    // back. The old one still counts, as its successor was never used, and the next request
    // succeeds with it.
    vi.spyOn(store, 'lasts').mockRejectedValueOnce(new Error('The disk is broken.'));
    vi.spyOn(console, 'error').mockImplementationOnce(() => {});
    expect(tokensOf(await ask(paths.v1.teams.getTeams, { refresh })).refresh).toBe('');
    expect(tokensOf(await ask(paths.v1.teams.getTeams, { refresh })).refresh).not.toBe('');
  });

  test('a token that is used again and again makes no session grow without end', async () => {
    const { refresh } = await owner.signIn();
    let latest = refresh;
    // Without a limit the list would reach 151. Each renewal keeps the token that was used, the
    // latest 99 and the new one, so it stays at 101.
    for (let count = 0; count < 150; count++) {
      latest = tokensOf(await ask(paths.v1.teams.getTeams, { access: '', refresh })).refresh;
    }
    expect(store.get(sessions, refresh.split('.')[0]!)?.refreshTokens.length).toBeLessThan(110);
    // The order matters. Using the latest first would drop the oldest from the full list, and the
    // oldest would then be refused.
    for (const token of [refresh, latest]) {
      expect((await ask(paths.v1.teams.getTeams, { access: '', refresh: token })).status).toBe(200);
    }
  });

  test('a changed role reaches the token with the next answer', async () => {
    const tokens = await owner.signIn();
    expect((await ask(paths.v1.teams.getTeams, tokens)).headers.has('x-access-token')).toBe(false);
    const viewer = store.first(roles, { teamId, name: 'Viewer' });
    const membership = store.first(memberships, { accountId: owner.accountId });
    // The token in hand still tells the Owner's scopes. The digest of its rights no longer matches
    // the current ones, so the next answer brings a new token.
    store.update(memberships, membership?.$id ?? '', { roleId: viewer?.$id });

    const renewed = tokensOf(await ask(paths.v1.teams.getTeams, tokens)).access;
    // The middle part of the token holds its claims as base64url JSON, which can be read without
    // the signing key.
    const claims = JSON.parse(Buffer.from(renewed.split('.')[1] ?? '', 'base64url').toString());
    expect(claims).toMatchObject({ instance: 'local', accountId: owner.accountId });
    expect(claims.teams[teamId].scopes).toContain('mtg.v');
  });
});

describe('rights', () => {
  test('other teams, other accounts and missing scopes are refused with their code', async () => {
    const foreign = makeTeam(store, 'Another team');
    const viewer = addMember(store, teamId, { name: 'Vera', email: 'vera@tests.example', role: 'Viewer' });
    const tokens = await viewer.signIn();
    const refusals = [
      [`/v1/teams/${foreign}/preferences`, 404, 'team_not_found'],
      [`/v1/accounts/${owner.accountId}/details`, 403, 'forbidden'],
      ['/v1/nothing', 404, 'not_found'],
    ] as const;
    for (const [path, status, code] of refusals) {
      const answer = await ask(path, tokens);
      expect([answer.status, (await answer.json()).code]).toEqual([status, code]);
    }
    // The meeting exists in the viewer's own team, so the refusal comes from the missing scope and
    // not from a meeting that can't be found.
    const meeting = makeMeeting(store, owner);
    const deletion = await ask(`/v1/teams/${teamId}/meetings/${meeting.$id}`, tokens, { method: 'DELETE' });
    expect((await deletion.json()).code).toBe('forbidden');
  });

  test('a suspended member has no team left', async () => {
    const tokens = await owner.signIn();
    const membership = store.first(memberships, { accountId: owner.accountId });
    // teamScopes leaves out inactive memberships. The session itself goes on, and its list of
    // teams is empty.
    store.update(memberships, membership?.$id ?? '', { inactive: true });
    expect(await (await ask(paths.v1.teams.getTeams, tokens)).json()).toEqual({ data: [] });
  });
});

test('only pages of the interface may read answers', async () => {
  const from = (origin: string) => app.request(paths.v1.ping, { headers: { Origin: origin } });
  expect((await from('http://localhost:3001')).headers.get('access-control-allow-origin')).toBe(
    'http://localhost:3001',
  );
  // A browser keeps an answer without this header from the page that asked.
  expect((await from('https://elsewhere.example')).headers.has('access-control-allow-origin')).toBe(false);
});
