import { beforeEach, expect, test, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { createApp } from '../app.ts';
import type { Files } from '../server/files.ts';
import { mails } from '../server/mail.ts';
import { accounts } from '../server/records.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, type Member, makeTeam } from '../teams/make-team.ts';

const { session, accounts: account } = endpoints.v1;

let store: Store;
let app: ReturnType<typeof createApp>;
let anna: Member;

beforeEach(() => {
  store = new Store(':memory:');
  app = createApp({ store, files: {} as Files, settings: readSettings({}) });
  const member = {
    name: 'Anna',
    email: 'anna@team.example',
    role: 'Viewer',
    password: 'Old-pass-1',
  } as const;
  anna = addMember(store, makeTeam(store, 'Team'), { ...member, emailVerification: false });
});

async function post(path: string, body: object, headers: Record<string, string> = {}) {
  const answer = await app.request(path, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...headers },
    body: JSON.stringify(body),
  });
  const text = await answer.text();
  return {
    status: answer.status,
    code: text && JSON.parse(text).code,
    access: answer.headers.get('x-access-token'),
  };
}

/** The parameters of the link in the latest mail. */
const mailed = () => Object.fromEntries(new URL(store.find(mails).at(-1)!.link!).searchParams);
const refused = { status: 400, code: 'invalid_or_expired_otp', access: null };

test('a mailed login link signs in once', async () => {
  expect(await post(session.magicLinkRequest, { email: ' Anna@Team.example' })).toMatchObject({
    status: 204,
  });
  const { token } = mailed();
  expect(await post(session.verifyMagicLink, { token })).toMatchObject({
    status: 204,
    access: expect.any(String),
  });
  expect(await post(session.verifyMagicLink, { token })).toEqual(refused);
});

test('a login link expires', async () => {
  await post(session.magicLinkRequest, { email: anna.email });
  vi.useFakeTimers({ now: Date.now() + 16 * 60_000, toFake: ['Date'] });
  expect(await post(session.verifyMagicLink, mailed())).toEqual(refused);
  vi.useRealTimers();
});

test('an unknown address gets the same answer, but no mail', async () => {
  for (const path of [session.magicLinkRequest, session.resetPasswordRequest]) {
    const known = await post(path, { email: anna.email });
    expect(await post(path, { email: 'nobody@team.example' })).toEqual(known);
  }
  expect(store.find(mails).map(({ to }) => to)).toEqual([anna.email, anna.email]);
});

test('a mailed link replaces a forgotten password and ends every session', async () => {
  const { access } = await anna.signIn();
  await post(session.resetPasswordRequest, { email: anna.email });
  const { userId: accountId, secret } = mailed();
  const password = 'New-pass-1';
  // A login link is no password link, and the secret belongs to one account.
  expect(await post(session.verifyMagicLink, { token: secret })).toEqual(refused);
  expect(await post(session.resetPasswordConfirmation, { accountId: null, secret, password })).toEqual(
    refused,
  );

  expect(await post(session.resetPasswordConfirmation, { accountId, secret, password })).toMatchObject({
    status: 204,
  });
  const signIn = (password: string) => post(session.createEmailSession, { email: anna.email, password });
  expect(await signIn('Old-pass-1')).toMatchObject({ status: 401 });
  expect(await signIn(password)).toMatchObject({ status: 204 });
  const old = await app.request(endpoints.v1.teams.getTeams, { headers: { 'x-access-token': access } });
  expect(old.status).toBe(401);
});

test('an address is verified by its owner with the mailed link', async () => {
  const { access } = await anna.signIn();
  const headers = { 'x-access-token': access };
  await post(account.sendVerificationEmail(anna.accountId), {}, headers);
  const verify = () => post(account.updateVerification(anna.accountId), mailed(), headers);

  const ben = addMember(store, anna.teamId, { name: 'Ben', email: 'ben@tests.example', role: 'Viewer' });
  const bensHeaders = { 'x-access-token': (await ben.signIn()).access };
  const byBen = await post(account.updateVerification(ben.accountId), mailed(), bensHeaders);
  expect(byBen).toEqual(refused);

  expect(await verify()).toMatchObject({ status: 204 });
  expect(store.get(accounts, anna.accountId)?.emailVerification).toBe(true);
  expect(await verify()).toEqual(refused);
});

test('the outbox shows mails as they are, newest first', async () => {
  store.insert(mails, {
    to: 'a@b.example',
    subject: '<b>First</b>',
    text: 'Hello',
    $createdAt: '2026-01-01T00:00:00Z',
  });
  store.insert(mails, { to: 'a@b.example', subject: 'Second', text: '', link: 'https://x.example/?a=1&b=2' });
  const page = await (await app.request('/outbox')).text();
  expect(page.indexOf('Second')).toBeLessThan(page.indexOf('&lt;b&gt;First&lt;/b&gt;'));
  expect(page).toContain('href="https://x.example/?a=1&amp;b=2"');
});
