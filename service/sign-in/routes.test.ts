import { expect, test, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { digest } from '../server/digest.ts';
import { inTurn } from '../server/in-turn.ts';
import { mails } from '../server/mail.ts';
import { hashPassword, passwords, setPassword } from '../server/passwords.ts';
import { addMember, makeTeam } from '../teams/make-team.ts';
import { forgetWrongPasswords } from './wrong-passwords.ts';

const { accounts, session, teams } = endpoints.v1;

function setUp() {
  const { store, ask, app } = serviceInMemory();
  const member = {
    name: 'Anna',
    email: 'anna@team.example',
    role: 'Viewer',
    password: 'Old-pass-1',
  } as const;
  const anna = addMember(store, makeTeam(store, 'Team'), member);
  const post = async (path: string, body: object) => {
    const { status, code, headers } = await ask(undefined, 'POST', path, body);
    return { status, code, access: headers.get('x-access-token') };
  };
  /** Parameters of the link in the latest mail. */
  const mailed = () => Object.fromEntries(new URL(store.find(mails).at(-1)!.link!).searchParams);
  return { store, app, anna, post, mailed };
}

const refused = { status: 400, code: 'invalid_or_expired_otp', access: null };

test('a mailed login link signs in once', async () => {
  const { post, mailed } = setUp();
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
  const { anna, post, mailed } = setUp();
  await post(session.magicLinkRequest, { email: anna.email });
  vi.useFakeTimers({ now: Date.now() + 16 * 60_000, toFake: ['Date'] });
  expect(await post(session.verifyMagicLink, mailed())).toEqual(refused);
  vi.useRealTimers();
});

test('a mailbox gets a few login links, which all work, and more once one was used', async () => {
  const { store, anna, post, mailed } = setUp();
  const request = () => post(session.magicLinkRequest, { email: anna.email });
  for (let count = 0; count < 12; count++) expect((await request()).status).toBe(204);
  expect(store.find(mails)).toHaveLength(10);
  expect((await post(session.verifyMagicLink, mailed())).status).toBe(204);
  await request();
  expect(store.find(mails)).toHaveLength(11);
});

test('an unknown address gets the same answer, but no mail', async () => {
  const { store, anna, post } = setUp();
  for (const path of [session.magicLinkRequest, session.resetPasswordRequest]) {
    const known = await post(path, { email: anna.email });
    expect(await post(path, { email: 'nobody@team.example' })).toEqual(known);
  }
  expect(store.find(mails).map(({ to }) => to)).toEqual([anna.email, anna.email]);
});

test('a mailed link replaces a forgotten password and ends every session and other link', async () => {
  const { app, anna, post, mailed } = setUp();
  const { access } = await anna.signIn();
  await post(session.magicLinkRequest, { email: anna.email });
  const { token } = mailed();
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
  expect(await post(session.verifyMagicLink, { token })).toEqual(refused);
  const signIn = (password: string) => post(session.createEmailSession, { email: anna.email, password });
  expect(await signIn('Old-pass-1')).toMatchObject({ status: 401 });
  expect(await signIn(password)).toMatchObject({ status: 204 });
  const old = await app.request(teams.getTeams, { headers: { 'x-access-token': access } });
  expect(old.status).toBe(401);
});

test('nobody comes in with a password that was replaced while it waited to be checked', async () => {
  const { store, anna, post } = setUp();
  const earlier = Promise.withResolvers<void>();
  void inTurn('passwords of strangers', () => earlier.promise);
  const read = vi.spyOn(store, 'get');
  const signIn = post(session.createEmailSession, { email: anna.email, password: 'Old-pass-1' });
  await vi.waitFor(() => expect(read).toHaveBeenCalledWith(passwords, anna.accountId));
  setPassword(store, anna.accountId, await hashPassword('New-pass-1'));
  earlier.resolve();
  expect(await signIn).toMatchObject({ status: 401, access: null });
});

test('nobody is kept out by what others try, in a session or where they have signed in before', async () => {
  const { anna, post, app } = setUp();
  const signIn = (password: string, cookie = '') =>
    app.request(session.createEmailSession, {
      method: 'POST',
      headers: { 'content-type': 'application/json', cookie },
      body: JSON.stringify({ email: anna.email, password }),
    });
  const [cookie = ''] = (await signIn('Old-pass-1')).headers.get('set-cookie')?.split(';') ?? [];
  for (let count = 0; count < 6; count++) {
    for (const email of [anna.email, `${anna.email} again`, anna.accountId]) {
      await post(session.createEmailSession, { email, password: 'guess' });
    }
  }
  expect((await signIn('Old-pass-1')).status).toBe(429);
  expect((await signIn('Old-pass-1', cookie.replace(/=.*/, '=guess'))).status).toBe(429);
  expect((await signIn('Old-pass-1', cookie)).status).toBe(204);
  const changed = await app.request(accounts.updateAccountDetails(anna.accountId), {
    method: 'PATCH',
    headers: { 'x-access-token': (await anna.signIn()).access },
    body: JSON.stringify({ oldPassword: 'Old-pass-1', newPassword: 'New-pass-1' }),
  });
  expect(changed.status).toBe(204);
  forgetWrongPasswords(`stranger as ${digest(anna.email)}`);
});

test('wrong passwords slow down further tries, for that address alone', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const { anna, post } = setUp();
  const statusFor = async (email: string, password: string) =>
    (await post(session.createEmailSession, { email, password })).status;
  for (let count = 0; count < 5; count++) expect(await statusFor(anna.email, 'guess')).toBe(401);
  expect(await statusFor(' Anna@Team.example', 'Old-pass-1')).toBe(429);
  expect(await statusFor('nobody@team.example', 'guess')).toBe(401);
  vi.setSystemTime(Date.now() + 1000);
  expect(await statusFor(anna.email, 'guess')).toBe(401);
  vi.setSystemTime(Date.now() + 1000);
  expect(await statusFor(anna.email, 'Old-pass-1')).toBe(429);
  vi.setSystemTime(Date.now() + 1000);
  expect(await statusFor(anna.email, 'Old-pass-1')).toBe(204);
  expect(await statusFor(anna.email, 'guess')).toBe(401);
  vi.useRealTimers();
});
