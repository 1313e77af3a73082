import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { connections } from '../integrations/team-integrations.ts';
import { inTurn } from '../server/in-turn.ts';
import { mails } from '../server/mail.ts';
import { issueSecret, redeemSecret } from '../server/one-time-secrets.ts';
import { hashPassword, isPassword, passwords, setPassword } from '../server/passwords.ts';
import { accounts, callerIds, roles } from '../server/records.ts';
import { endSessions, openSession, sessions } from '../server/sessions.ts';
import type { Member } from '../teams/make-team.ts';

const { store, stored, app, ask, add } = serviceInMemory();
const { accounts: own, functions, session, teams } = endpoints.v1;

let anna: Member;
let ben: Member;

beforeEach(() => {
  anna = add('Contributor');
  ben = add('Owner', anna.teamId);
});
afterEach(() => void vi.useRealTimers());

const holds = async (password: string, { accountId } = anna) => {
  const known = store.get(passwords, accountId);
  return known !== undefined && (await isPassword(password, known));
};

test('everything about an account is refused to others, the team’s owner included', async () => {
  const id = anna.accountId;
  const { $id: sessionId } = store.insert(sessions, { accountId: id, userAgent: '', refreshTokens: [] });
  const requests: [string, string, object?][] = [
    ['PATCH', own.updateAccountDetails(id), { name: 'Changed' }],
    ['PATCH', own.updatePassword(id), { newPassword: 'Abcdefg1!' }],
    ['POST', own.uploadProfilePicture(id), new FormData()],
    ['DELETE', own.deleteProfilePicture(id)],
    ['GET', own.getAccountSession(id)],
    ['DELETE', own.sessions.deleteSession(id, sessionId)],
    ['GET', teams.members.preferences.getOnboardingPreferences(anna.teamId, id)],
    ['POST', teams.members.setOnboardingRequested(anna.teamId, id), { onboardingRequested: true }],
  ];
  for (const [method, path, body] of requests) {
    expect(await ask(ben, method, path, body), `${method} ${path}`).toMatchObject({ status: 403 });
    expect(await ask(undefined, method, path, body), `${method} ${path}`).toMatchObject({ status: 401 });
  }
  // The own address doesn't help with another member's device either.
  const path = own.sessions.deleteSession(ben.accountId, sessionId);
  expect(await ask(ben, 'DELETE', path)).toMatchObject({ status: 404 });
  expect(store.get(sessions, sessionId)).toBeDefined();
});

test('a mailed code sets the password for which it was asked, once, within ten minutes and a few tries', async () => {
  const send = (newPassword: string, otp?: string, member = anna) =>
    ask(member, 'PATCH', own.updatePassword(member.accountId), { newPassword, otp });
  const mailedCode = async (newPassword = 'First-Pass1') => {
    expect(await send(newPassword)).toMatchObject({ status: 204 });
    const mail = store.find(mails, { to: anna.email }).at(-1);
    return mail!.subject.match(/^\d{6}/)![0];
  };
  const refused = { status: 400, code: 'invalid_or_expired_otp' };

  const code = await mailedCode();
  expect(await send('Other-Pass1', code)).toMatchObject(refused);
  expect(await send('First-Pass1', code, ben)).toMatchObject(refused);
  expect(await send('First-Pass1', '')).toMatchObject(refused);
  expect(store.get(passwords, anna.accountId)).toBeUndefined();
  expect(await send('First-Pass1', code)).toMatchObject({ status: 204 });
  expect(await holds('First-Pass1')).toBe(true);
  // Sent again when the answer got lost, but of no use once there is another password.
  expect(await send('First-Pass1', code)).toMatchObject({ status: 204 });
  setPassword(store, anna.accountId, await hashPassword('Later-Pass1'));
  expect(await send('First-Pass1', code)).toMatchObject(refused);

  const guessed = await mailedCode('Second-Pass1');
  for (let i = 0; i < 5; i++) await send('Second-Pass1', guessed === '000000' ? '000001' : '000000');
  expect(await send('Second-Pass1', guessed)).toMatchObject(refused);

  await mailedCode('Second-Pass1');
  const requests: number[] = [];
  for (let i = 0; i < 9; i++) requests.push((await send('Third-Pass1')).status);
  expect(requests).toEqual([...Array(7).fill(204), 429, 429]);
  vi.useFakeTimers({ now: Date.now() + 10 * 60_000, toFake: ['Date'] });
  const latest = store.find(mails, { to: anna.email }).at(-1)!.subject.slice(0, 6);
  expect(await send('Third-Pass1', latest)).toMatchObject(refused);
  expect(await holds('Later-Pass1')).toBe(true);
});

test('the password changes with the old one alone, and a wrong one keeps the session', async () => {
  const change = (details: object) => ask(anna, 'PATCH', own.updateAccountDetails(anna.accountId), details);
  const passwordsOf = (oldPassword: string) => ({ oldPassword, newPassword: 'Newer-Pass1' });
  expect(await change(passwordsOf(''))).toMatchObject({ status: 400, code: 'password_not_set' });
  setPassword(store, anna.accountId, await hashPassword('Older-Pass1'));
  expect(await change(passwordsOf('Wrong-Pass1'))).toMatchObject({ status: 400, code: 'wrong_old_password' });
  expect(await change({ newPassword: 'Newer-Pass1' })).toMatchObject({ status: 400 });
  for (const name of [' ', '\u200B']) expect(await change({ name })).toMatchObject({ status: 400 });
  expect(await holds('Older-Pass1')).toBe(true);
  const mailedBefore = issueSecret(store, 'password', anna.accountId)!;
  expect(await change(passwordsOf('Older-Pass1'))).toMatchObject({ status: 204 });
  // The session in which it was changed goes on alone.
  expect(store.find(sessions, { accountId: anna.accountId })).toHaveLength(1);
  expect(await change({ name: ' Anna Berg ' })).toMatchObject({ status: 204 });
  expect(await holds('Newer-Pass1')).toBe(true);
  expect(() => redeemSecret(store, 'password', mailedBefore)).toThrow('expired');
  expect(store.get(accounts, anna.accountId)?.name).toBe('Anna Berg');
});

test('a session that ends while it changes the password changes nothing', async () => {
  setPassword(store, anna.accountId, await hashPassword('Older-Pass1'));
  const earlier = Promise.withResolvers<void>();
  void inTurn('passwords of members', () => earlier.promise);
  const read = vi.spyOn(store, 'get');
  const details = { oldPassword: 'Older-Pass1', newPassword: 'Newer-Pass1' };
  const change = ask(anna, 'PATCH', own.updateAccountDetails(anna.accountId), details);
  await vi.waitFor(() => expect(read).toHaveBeenCalledWith(passwords, anna.accountId));
  endSessions(store, anna.accountId);
  earlier.resolve();
  expect(await change).toMatchObject({ status: 401 });
  expect(await holds('Older-Pass1')).toBe(true);
});

test('a removed device is signed out with its next request', async () => {
  const phone =
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.5 Mobile/15E148 Safari/604.1';
  const { access } = await openSession(store, anna.accountId, phone);
  const asPhone = () =>
    app.request(own.getAccountSession(anna.accountId), { headers: { 'x-access-token': access } });
  const [device, ...others] = (await (await asPhone()).json()).data.sessions;
  expect(device).toMatchObject({
    deviceType: 'smartphone',
    deviceBrand: 'Apple',
    deviceModel: 'iPhone',
    clientName: 'Safari',
    current: true,
  });
  expect(others.filter((one: { current: boolean }) => one.current)).toEqual([]);
  await ask(anna, 'DELETE', own.sessions.deleteSession(anna.accountId, device.$id));
  expect((await asPhone()).status).toBe(401);
});

test('a picture is a real PNG, and can be taken away', async () => {
  const send = (content: Uint8Array<ArrayBuffer>) => {
    const form = new FormData();
    form.set('profilePicture', new File([content], 'picture.png', { type: 'image/png' }));
    return ask(anna, 'POST', own.uploadProfilePicture(anna.accountId), form);
  };
  const name = `accounts/${anna.accountId}/picture`;
  expect((await send(new TextEncoder().encode('<svg onload="alert(1)"/>'))).status).toBe(400);
  expect(stored.has(name)).toBe(false);
  expect((await send(Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0))).status).toBe(204);
  expect(stored.has(name)).toBe(true);
  await ask(anna, 'DELETE', own.deleteProfilePicture(anna.accountId));
  expect(stored.has(name)).toBe(false);
});

test('a voice sample of 60 seconds fits, a much larger one is refused', async () => {
  const send = (bytes: number) =>
    ask(anna, 'POST', functions.storeVoiceBiometrics, {
      index: 1,
      voiceBiometric: Buffer.alloc(bytes).toString('base64'),
    });
  expect(await send(520_000)).toMatchObject({ status: 204 });
  expect(await send(1_500_000)).toMatchObject({ status: 413, code: 'data_exceeds_max_size' });
});

test('the onboarding follows from what is there', async () => {
  const { teamId, accountId } = anna;
  const read = async () =>
    (await ask(anna, 'GET', teams.members.preferences.getOnboardingPreferences(teamId, accountId))).data;
  const nothing = {
    onboardingRequested: false,
    onboardingPhoneNumberConnected: false,
    onboardingVoipConnected: false,
    onboardingAtsConnected: false,
    onboardingCalendarConnected: false,
  };
  expect(await read()).toEqual(nothing);

  // Numbers of others and connections that have ended don't count.
  const number = { teamId, value: '+12025550143', type: 'callerId', scope: 'account' } as const;
  store.insert(callerIds, { ...number, accountId: ben.accountId });
  store.insert(connections, { teamId, key: 'aircallTeam' });
  store.insert(connections, { teamId, key: 'aircallMember', accountId: ben.accountId });
  store.insert(connections, { teamId, key: 'bullhorn', status: 'disconnected' });
  store.insert(connections, { teamId, key: 'slack' });
  store.insert(connections, { teamId, key: 'googleCalendar', accountId: ben.accountId });
  expect(await read()).toEqual(nothing);

  store.insert(callerIds, { ...number, accountId });
  store.insert(connections, { teamId, key: 'aircallMember', accountId });
  store.insert(connections, { teamId, key: 'loxo', status: 'configuration_pending' });
  store.insert(connections, { teamId, key: 'microsoftOutlook', accountId });
  const setRequested = teams.members.setOnboardingRequested(teamId, accountId);
  await ask(anna, 'POST', setRequested, { onboardingRequested: true });
  expect(Object.values(await read())).toEqual([true, true, true, true, true]);
});

test('who is invited is asked to onboard, with the region of who invites', async () => {
  const { teamId } = ben;
  const email = `new@${teamId.toLowerCase()}.example`;
  const roleId = store.first(roles, { teamId, name: 'Contributor' })!.$id;
  const members = [{ name: 'New', email, roleId }];
  await ask(ben, 'POST', teams.addTeamMember(teamId), { members, redirectUrl: 'http://localhost:3001/' });
  const { $id: accountId, prefs } = store.first(accounts, { email })!;
  expect(prefs).toEqual({ defaultRegion: store.get(accounts, ben.accountId)?.prefs.defaultRegion });
  const newcomer = { ...anna, accountId, signIn: () => openSession(store, accountId) };
  const path = teams.members.preferences.getOnboardingPreferences(teamId, accountId);
  expect((await ask(newcomer, 'GET', path)).data).toMatchObject({ onboardingRequested: true });
});

test('a region is one of the list, and becomes the account’s', async () => {
  const choose = (code: string) => ask(anna, 'POST', functions.setDefaultAccountRegion, { code });
  expect((await choose('XX')).status).toBe(400);
  expect((await choose('GB')).status).toBe(204);
  expect(store.get(accounts, anna.accountId)?.prefs).toMatchObject({
    defaultRegion: { code: 'GB', name: 'United Kingdom', dialCode: '+44' },
    onboardingRegionSet: true,
    onboardingPasswordReset: false,
  });
  const { data } = await ask(anna, 'GET', session.getCurrentSession);
  expect(data).toMatchObject({ current: true });
});
