import { beforeEach, expect, it, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import { toKeyRequest } from '../../src/integrations/key-request.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { memberships, roles } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { connections } from './team-integrations.ts';
import { trackingRecords } from './tracking-system.ts';

const { store, app, ask, add } = serviceInMemory();
const { getTeamIntegrations, integrations } = endpoints.v1.teams;
const { oauth } = endpoints.v1;
const ORIGIN = 'http://localhost:3001';

let teamId: string;
let owner: Member;
let recruiter: Member;

beforeEach(() => {
  owner = add('Owner');
  teamId = owner.teamId;
  recruiter = add('Contributor', teamId);
});

const read = async (member: Member) => (await ask(member, 'GET', getTeamIntegrations(teamId))).data;
const connect = (member: Member, body: object) =>
  ask(member, 'POST', integrations.setIntegrationApiKey(teamId), body);
const disconnect = (member: Member, type: string) =>
  ask(member, 'DELETE', `${oauth.unregisterOAuth(type)}teamId=${teamId}`);

/** Complete values for a connection's form. */
const typed = (key: string) =>
  Object.fromEntries(
    findPart(key)!.fields.map(({ name, options }) => [name, options?.[0]?.value ?? `secret-${name}`]),
  );

it('offers all integrations, connects each with its form’s values, and never gives these out', async () => {
  await consentTo(owner, 'aircallTeam');
  for (const key of keysOf().filter((one) => !findPart(one)!.hasConsent)) {
    expect(await connect(owner, toKeyRequest(key, typed(key))), key).toMatchObject({ status: 204 });
    const state = (await read(owner))[key];
    expect(state, key).toMatchObject({ connected: true, status: 'connected' });
    expect(JSON.stringify(state), key).not.toContain('secret');
  }
});

it('refuses what is incomplete, unknown or not allowed, and changes nothing', async () => {
  const ashby = { type: 'ashby', apiKey: 'k', extras: {} };
  const refused: [Member, object, number][] = [
    [owner, { ...ashby, apiKey: ' ' }, 400],
    [owner, { ...ashby, type: 'unheardOf' }, 400],
    [owner, { ...ashby, type: 'bullhorn' }, 400],
    [owner, { ...ashby, extras: 'none' }, 400],
    [owner, { type: 'cats', apiKey: 'k', extras: { dataCenter: 'XX' } }, 400],
    [owner, { type: 'act', apiKey: btoa('name:'), extras: { databaseName: 'd' } }, 400],
    [add('Viewer', teamId, 'Vera'), ashby, 403],
    [recruiter, { type: 'threeCXTeam', apiKey: 'k', extras: {} }, 403],
    [add('Owner'), ashby, 404],
  ];
  for (const [member, body, status] of refused) {
    expect(await connect(member, body), JSON.stringify(body)).toMatchObject({ status });
  }
  expect(Object.values(await read(owner)).filter((state) => (state as { $id?: string }).$id)).toEqual([]);
  expect((await connect(recruiter, ashby)).status).toBe(204);
});

it('keeps the address of each member in a calling system apart, and a connection that ended on the list', async () => {
  const own = { type: 'threeCXMember', apiKey: '', extras: { email: 'r@x.example' } };
  expect((await connect(recruiter, own)).code).toBe('team_part_disconnected');
  await connect(owner, toKeyRequest('threeCXTeam', typed('threeCXTeam')));
  await connect(recruiter, own);
  expect((await read(recruiter)).threeCXMember.connected).toBe(true);
  expect((await read(owner)).threeCXMember).toMatchObject({ connected: false, status: 'disconnected' });
  expect((await read(recruiter)).threeCXTeam.editable).toBe(false);
  // A member's part rests while the team's is disconnected.
  await disconnect(owner, 'threeCXTeam');
  expect((await read(recruiter)).threeCXMember.connected).toBe(false);
  await connect(owner, toKeyRequest('threeCXTeam', typed('threeCXTeam')));
  expect((await read(recruiter)).threeCXMember.connected).toBe(true);

  expect((await disconnect(recruiter, 'threeCXMember')).status).toBe(204);
  expect((await read(recruiter)).threeCXMember).toMatchObject({
    $id: expect.any(String),
    status: 'disconnected',
  });
  expect((await disconnect(recruiter, 'threeCXTeam')).status).toBe(403);
});

it('finds no records in a tracking system that was disconnected', async () => {
  store.insert(trackingRecords, {
    teamId,
    system: 'bullhorn',
    type: 'candidate',
    number: '7',
    name: 'Ada Byron',
    emails: [],
    phoneNumbers: [],
  });
  const search = async () =>
    (await ask(owner, 'GET', `${integrations.contacts.getContacts(teamId)}?hint=ada`)).content.deals.length;
  const activities = async () =>
    (await ask(owner, 'GET', integrations.activityTypes.getActivityTypes(teamId))).data.length;
  await consentTo(owner, 'bullhorn');
  expect([await search(), await activities()]).toEqual([1, 4]);
  await disconnect(owner, 'bullhorn');
  expect([await search(), await activities()]).toEqual([0, 0]);

  // Nobody is told that there is no Ada while the system can't be asked.
  store.update(connections, store.first(connections, { teamId, key: 'bullhorn' })!.$id, { status: 'error' });
  const path = `${integrations.contacts.getContacts(teamId)}?hint=ada`;
  expect(await ask(owner, 'GET', path)).toMatchObject({ status: 409, code: 'tracking_system_disconnected' });
  store.insert(connections, { teamId, key: 'loxo', status: 'connected' });
  expect((await ask(owner, 'GET', path)).content).toEqual({ deals: [] });
});

const install = (member: Member, query: Record<string, string>) =>
  ask(
    member,
    'GET',
    `${oauth.getOAuthInstallUrl}${new URLSearchParams({ teamId, originUrl: `${ORIGIN}/app?a=1`, ...query })}`,
  );

/** Presses a button of the consent page; returns the query of the address that follows. */
async function answer(url: string, choice: 'allow' | 'deny') {
  const { origin, pathname } = new URL(url);
  const response = await app.request(url, {
    method: 'POST',
    headers: { origin: 'http://localhost:5000', 'content-type': 'application/x-www-form-urlencoded' },
    body: `answer=${choice}`,
  });
  expect([origin, pathname.split('/')[1]]).toEqual(['http://localhost:5000', 'consent']);
  const back = new URL(response.headers.get('location')!);
  expect(back.origin + back.pathname).toBe(`${ORIGIN}/oauth-callback`);
  return Object.fromEntries(back.searchParams);
}

const take = (member: Member, code?: string, more = {}) =>
  ask(member, 'POST', oauth.authorizeToken, { code, teamId, ...more });

async function consentTo(member: Member, type: string) {
  const { url } = (await install(member, { type })).content;
  const { code } = await answer(url, 'allow');
  expect((await take(member, code, { type })).status).toBe(204);
}

it('connects with consent: a code works once, for the one who asked, and secrets stay out of the addresses', async () => {
  const extras = { domain: 'd', clientId: 'c', clientSecret: 'hidden-secret' };
  const asked = await install(owner, { type: 'invenias', extras: JSON.stringify(extras) });
  const { code, state } = await answer(asked.content.url, 'allow');
  expect(asked.content.url + state).not.toContain('hidden-secret');
  expect(JSON.parse(state!)).toEqual({
    accountId: owner.accountId,
    teamId,
    type: 'invenias',
    originUrl: `${ORIGIN}/app?a=1`,
    extras: {},
  });

  const colleague = add('Owner', teamId, 'Second');
  expect((await take(colleague, code)).status).toBe(400);
  expect((await take(owner, code, { type: 'bullhorn' })).status).toBe(400);
  expect((await read(owner)).invenias.connected).toBe(false);
  expect((await take(owner, code, { type: 'invenias' })).status).toBe(204);
  expect((await read(owner)).invenias.connected).toBe(true);
  expect((await take(owner, code)).status).toBe(400);
});

it('asks for consent only where it may lead back', async () => {
  const refused: [Member, Record<string, string>, number][] = [
    [owner, { type: 'bullhorn', originUrl: 'https://elsewhere.example/' }, 400],
    [owner, { type: 'ashby' }, 400],
    [owner, { type: 'invenias' }, 400],
    [recruiter, { type: 'aircallTeam' }, 403],
  ];
  for (const [member, query, status] of refused) {
    expect(await install(member, query), JSON.stringify(query)).toMatchObject({ status });
  }
  const { url } = (await install(owner, { type: 'slack' })).content;
  expect(await answer(url, 'deny')).toMatchObject({ error: 'access_denied' });
  const elsewhere = await app.request(url, {
    method: 'POST',
    headers: { origin: 'https://elsewhere.example' },
  });
  expect(elsewhere.status).toBe(403);
  // Rights are checked again when the code arrives.
  const { code } = await answer(url, 'allow');
  const viewer = store.first(roles, { teamId, name: 'Viewer' })!;
  const membership = store.first(memberships, { teamId, accountId: owner.accountId })!;
  store.update(memberships, membership.$id, { roleId: viewer.$id });
  expect((await ask(owner, 'POST', oauth.slack.authorizeSlackToken, { code, teamId })).status).toBe(403);
});

test('flags take only what they offer, from who may edit integrations', async () => {
  const set = (member: Member, key: string, value: string) =>
    ask(member, 'PUT', integrations.flags.useUpdateIntegrationFlag(teamId, 'crelate', key), { value });
  const statuses = [
    await set(owner, 'notesPushMode', 'manual'),
    await set(owner, 'updatedFields', '["occupation","salary"]'),
    await set(owner, 'attachTranscript', 'true'),
    await set(owner, 'notesPushMode', 'null'),
    await set(owner, 'updatedFields', '["nothing"]'),
    await set(owner, 'unheardOf', 'true'),
    await set(add('Viewer', teamId, 'Vera'), 'notesPushMode', 'manual'),
  ].map(({ status }) => status);
  expect(statuses).toEqual([204, 204, 204, 400, 400, 400, 403]);
  const { data } = await ask(owner, 'GET', integrations.useGetIntegrationsFlags(teamId, 'crelate'));
  expect(data.map(({ value }: { value: unknown }) => value)).toEqual([
    'manual',
    true,
    '["occupation","salary"]',
  ]);
});

test('a calendar and its settings are each member’s own', async () => {
  store.insert(connections, { teamId, key: 'googleCalendar', accountId: owner.accountId });
  expect((await read(owner)).googleCalendar).toMatchObject({ connected: true });
  expect((await read(recruiter)).googleCalendar).toMatchObject({ connected: false });

  const flag = integrations.flags.useUpdateIntegrationFlag(teamId, 'googleCalendar', 'importedEvents');
  expect((await ask(recruiter, 'PUT', flag, { value: 'all' })).status).toBe(204);
  const chosen = async (member: Member) =>
    (await ask(member, 'GET', integrations.useGetIntegrationsFlags(teamId, 'googleCalendar'))).data[0].value;
  expect(await chosen(recruiter)).toBe('all');
  expect(await chosen(owner)).not.toBe('all');
});
