import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { addSampleCallerIds } from './sample.ts';
import { CONSENTS } from './spoken-texts.ts';
import { verificationCalls } from './verification-calls.ts';

const { store, stored, app, ask, add } = serviceInMemory();
const { accounts, teams } = endpoints.v1;
const { dialer, telnyx } = teams;

const numbersOf = async (member: ReturnType<typeof add>) =>
  (await ask(member, 'GET', dialer.getCallerId(member.teamId))).data.phoneNumbers;

/** Sends a form of the outbox page, whose origin is the service itself. */
const fillIn = (form: string, fields: Record<string, string>, origin = 'http://localhost:5000') =>
  app.request(`/outbox/${form}`, { method: 'POST', body: new URLSearchParams(fields), headers: { origin } });

it('keeps a number once a call has shown that it is the member’s, either way', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const number = { phoneNumber: '+12025550188', scope: 'team' };
  const register = (body: object) => ask(owner, 'POST', teams.registerCallerId(teamId), body);
  const { verificationCode } = (await register(number)).data;
  expect(verificationCode).toMatch(/^\d{5}$/);
  const call = store.first(verificationCalls, { teamId })!.$id;
  const wrong = verificationCode === '11111' ? '22222' : '11111';
  expect((await fillIn('code', { call, code: wrong })).status).toBe(400);
  expect((await fillIn('code', { call, code: verificationCode }, 'http://evil.example')).status).toBe(403);
  expect(await numbersOf(owner)).toEqual([]);
  expect((await fillIn('code', { call, code: verificationCode })).status).toBe(303);
  expect(await numbersOf(owner)).toMatchObject([{ value: number.phoneNumber, scope: 'team' }]);
  expect((await register(number)).data.message).toMatch(/already registered/);

  const anna = add('Contributor', teamId);
  const other = { phoneNumber: '+442079460018', extension: '12' };
  const verify = () => ask(anna, 'POST', telnyx.verifyCallerId(teamId), other);
  const submit = (code: string, scope = 'account') =>
    ask(anna, 'POST', telnyx.submitVerificationCode(teamId), { ...other, scope, code });
  expect((await verify()).status).toBe(204);
  const { code } = store.first(verificationCalls, { teamId })!;
  expect((await submit(code === '11111' ? '22222' : '11111')).status).toBe(400);
  expect((await submit(code, 'team')).status).toBe(403);
  expect((await submit(code)).status).toBe(204);
  // Sent again, as when the answer got lost.
  expect((await submit(code)).status).toBe(204);
  expect((await verify()).status).toBe(201);
  const [shared, own] = await numbersOf(anna);
  expect(own).toMatchObject({ value: other.phoneNumber, extension: '12', voipSystem: 'telnyx' });
  // It can leave Telnyx the same way.
  const back = await ask(anna, 'POST', teams.registerCallerId(teamId), { ...other, scope: 'account' });
  expect(back.data.verificationCode).toMatch(/^\d{5}$/);
  expect(await numbersOf(owner)).toHaveLength(1);

  // Wrong codes end the call.
  const guessed = { phoneNumber: '+12025550189' };
  await ask(anna, 'POST', telnyx.verifyCallerId(teamId), guessed);
  const placed = store.first(verificationCalls, { teamId })!;
  const guess = (tried: string) =>
    ask(anna, 'POST', telnyx.submitVerificationCode(teamId), { ...guessed, scope: 'account', code: tried });
  for (let tries = 0; tries < 5; tries++) expect((await guess('wrong')).status).toBe(400);
  expect((await guess(placed.code)).status).toBe(400);
  // Neither do ever new calls let anybody guess.
  const callAgain = () => ask(anna, 'POST', telnyx.verifyCallerId(teamId), guessed);
  const answers: number[] = [];
  for (let count = 0; count < 11; count++) answers.push((await callAgain()).status);
  expect(answers.indexOf(429)).toBeGreaterThan(5);
  expect(answers.at(-1)).toBe(429);

  const remove = (id: string) => ask(anna, 'DELETE', dialer.deleteCallerId(teamId, id));
  expect((await remove(shared.$id)).status).toBe(403);
  expect((await remove(own.$id)).status).toBe(204);
});

it('registers no number for somebody who has left before the code was typed', async () => {
  const leaver = add('Owner');
  const { teamId } = leaver;
  const owner = add('Owner', teamId, 'Olga');
  const number = { phoneNumber: '+12025550188', scope: 'team' };
  const { verificationCode: code } = (await ask(leaver, 'POST', teams.registerCallerId(teamId), number)).data;
  const call = store.first(verificationCalls, { teamId })!.$id;
  await ask(owner, 'DELETE', teams.members.deleteTeamMember(teamId, leaver.accountId));
  expect((await fillIn('code', { call, code })).status).toBe(400);
  expect(await numbersOf(owner)).toEqual([]);
});

it('refuses bad numbers, and members without the right', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  const viewer = add('Viewer', teamId);
  const number = { phoneNumber: '+12025550188', scope: 'account' };
  const table: [typeof anna, object, number][] = [
    [anna, { ...number, phoneNumber: '+1202' }, 400],
    [anna, { ...number, phoneNumber: '2025550188' }, 400],
    [anna, { ...number, extension: 'a' }, 400],
    [anna, { ...number, scope: 'team' }, 403],
    [viewer, number, 403],
  ];
  for (const [member, body, status] of table) {
    expect((await ask(member, 'POST', teams.registerCallerId(teamId), body)).status).toBe(status);
  }
});

it('hands tokens and credentials to their own account alone, for numbers it may use', async () => {
  const anna = add('Contributor');
  const { teamId, accountId } = anna;
  const tom = add('Contributor', teamId, 'Tom');
  addSampleCallerIds(store, tom);
  const [ofTom] = await numbersOf(tom);
  const outbound = `${dialer.getDeviceJwt(teamId)}?phoneNumberId=${ofTom.$id}`;
  for (const [path, status] of [
    [accounts.getDeviceJwt(accountId), 403],
    [accounts.telnyxSipCredentials(accountId), 403],
    [outbound, 200],
  ] as const) {
    expect((await ask(tom, 'GET', path)).status).toBe(status);
  }
  expect((await ask(anna, 'GET', outbound)).status).toBe(404);
  const conference = teams.meetings.sources.connectConferenceCall(teamId, makeMeeting(store, anna).$id);
  expect((await ask(anna, 'POST', conference, { phoneNumberId: ofTom.$id })).status).toBe(404);
  expect((await ask(anna, 'GET', accounts.telnyxSipCredentials(accountId))).data.sipPassword).toBeTruthy();
});

it('takes a greeting once its sound has arrived, under a harmless name', async () => {
  const anna = add('Contributor');
  const { teamId, accountId } = anna;
  const paths = teams.members.preferences;
  const greeting = paths.getVoicemailGreeting(teamId, accountId);
  const set = (fileExtension: string) => ask(anna, 'PUT', greeting, { fileExtension });
  expect((await set('wav')).status).toBe(404);
  const address: string = (await ask(anna, 'GET', paths.getVoicemailGreetingUploadUrl(teamId, accountId)))
    .data;
  stored.set(new URL(address).pathname.slice(1), Buffer.from('sound'));
  expect((await set('../wav')).status).toBe(400);
  expect((await set('wav')).status).toBe(204);
  expect((await ask(anna, 'GET', greeting)).data).toMatch(/\.wav$/);
  const audio = await ask(anna, 'GET', paths.getVoicemailGreetingAudioUrl(teamId, accountId));
  expect(audio.data).toMatchObject({ size: 5 });
  expect((await ask(add('Viewer', teamId), 'DELETE', greeting)).status).toBe(403);
  expect((await ask(anna, 'DELETE', greeting)).status).toBe(204);
  expect((await ask(anna, 'GET', greeting)).data).toBe('');
});

it('has the announcement of a recording spoken in every language on offer', async () => {
  for (const code of Object.keys(CONSENTS)) {
    const sound = `/recording-consents/recording-consent-${code.replace('-', '_')}.wav`;
    expect([code, (await app.request(sound)).status]).toEqual([code, 200]);
  }
});
