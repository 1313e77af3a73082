import { beforeAll, expect, test } from 'vitest';
import { serviceInMemory } from '../tests/service-in-memory.ts';
import { meetings } from './meetings/meetings.ts';
import { makeSampleTeam } from './sample-team.ts';
import { accounts } from './server/records.ts';
import { openSession } from './server/sessions.ts';
import type { Member } from './teams/make-team.ts';

/** Routes that answer without a session, each with the reason why it may. */
const OPEN = {
  'GET /v1/ping': 'tells only that the service runs',
  'POST /v1/sessions/email-session': 'takes a password',
  'POST /v1/sessions/magic-link-request': 'mails a link to the account itself',
  'POST /v1/sessions/magic-link-session': 'takes the secret of a mailed link',
  'POST /v1/sessions/reset-password-request': 'mails a link to the account itself',
  'POST /v1/sessions/reset-password-confirmation': 'takes the secret of a mailed link',
  'GET /v1/teams/:teamId/sharable-pages/:referenceId/external': 'takes the token of a shared link',
  'GET /v1/teams/:teamId/sharable-pages/:referenceId/external/layout': 'takes the token of a shared link',
  'GET /v1/teams/:teamId/sharable-pages/:referenceId/external/datasource/:datasourceId/url':
    'takes the token of a shared link',
  'GET /v1/teams/:teamId/sharable-pages/:referenceId/external/datasource/:datasourceId/thumbnail':
    'takes the token of a shared link',
  'GET /consent/:requestId': 'stands for a page elsewhere; its address is a secret',
  'POST /consent/:requestId': 'stands for a page elsewhere; its address is a secret',
  'GET /inquiries/:inquiryId': 'stands for a page elsewhere; its address is a secret',
  'POST /inquiries/:inquiryId': 'stands for a page elsewhere; its address is a secret',
  'GET /billing-portal/:visitId': 'stands for a page elsewhere; its address is a secret',
  'GET /tracking-records/:recordId': 'stands for a page elsewhere; its address is a secret',
  'GET /outside-application': 'stands for a page elsewhere, and shows nothing of a team',
  'GET /calendar': 'stands for the calendars and video calls of people outside, on this machine alone',
  'GET /calendar/bot-picture/:meetingId': 'is what people in a video call see; its address is a secret',
  'POST /calendar/plan': 'stands for the calendars of people outside',
  'GET /webhook-files/:eventId/:fileId':
    "the event's id, which only its receivers and the team's owners know",
  'POST /calendar/end-call': 'stands for the video calls of people outside',
  'GET /outbox': 'stands for the mailboxes and phones of people outside, on this machine alone',
  'POST /outbox/call': 'stands for the phones of people outside',
  'POST /outbox/hang-up': 'stands for the phones of people outside',
  'GET /outbox/greeting/:callId': 'is what callers outside hear; its address is a secret',
  'POST /outbox/message/:callId': 'stands for the phones of people outside',
  'POST /outbox/code': 'stands for the phones of people outside',
  'POST /outbox/lock-out': 'stands for the systems outside',
  'GET /line/voice': 'is the same sound for everybody',
  'GET /recording-consents/:file': 'is the same sound for everybody',
};

const { app, store, stored, service, add } = serviceInMemory();
const routes = app.routes
  .filter(({ method }) => method !== 'ALL')
  .map(({ method, path }) => ({ method, path, name: `${method} ${path}` }));
const closedRoutes = routes.filter(({ name }) => !(name in OPEN));

/** Member with every right in another team than the sample one. */
let stranger: Member;
/** Ids of one record of each kind that the sample team has. */
let ids: string[];
/** Fields of all its records. Whatever an address or a body names, some record names too. */
let fields: Record<string, unknown>;

const readRecords = () =>
  store.query<{ kind: string; id: string; data: string }>(
    `SELECT kind, id, ifnull(long, data) AS data FROM records WHERE kind != 'secrets' ORDER BY kind, id`,
  );

beforeAll(async () => {
  await makeSampleTeam(service);
  for (const { $id } of store.find(accounts)) await openSession(store, $id);
  const records = readRecords();
  ids = [...new Map(records.map(({ kind, id }) => [kind, id])).values()];
  fields = Object.assign({}, ...records.map(({ data }) => JSON.parse(data)));
  stranger = add('Owner');
});

/** Addresses of a route with the sample team's records in them, except for what is given. */
function addressesOf(path: string, given: Record<string, string> = {}): string[] {
  const address = path.replace(/:(\w+)/g, (parameter, name) => {
    const value = given[name] ?? fields[name];
    return typeof value === 'string' ? encodeURIComponent(value) : parameter;
  });
  // Where no field has the parameter's name, any kind of record may be meant.
  return address.includes(':')
    ? ids.map((id) => address.replace(/:\w+/g, encodeURIComponent(id)))
    : [address];
}

/** Sends a request that names the sample team's records in the query and the body as well. */
async function send(method: string, address: string, accessToken?: string) {
  const texts = Object.entries(fields).filter(
    (field): field is [string, string] => typeof field[1] === 'string',
  );
  const headers = new Headers({ 'content-type': 'application/json' });
  if (accessToken) headers.set('x-access-token', accessToken);
  const answer = await app.request(`${address}?${new URLSearchParams(texts)}`, {
    method,
    headers,
    body: method === 'GET' ? undefined : JSON.stringify(fields),
  });
  return { status: answer.status, text: await answer.text() };
}

test('Signed out, nothing answers but what is open on purpose', async () => {
  const open: string[] = [];
  for (const { method, path, name } of routes) {
    const { status } = await send(method, addressesOf(path)[0]!);
    if (status !== 401) open.push(name);
  }
  expect(open.toSorted()).toEqual(Object.keys(OPEN).toSorted());
});

test('Every address of a team or an account turns strangers away before it looks at anything else', async () => {
  const wrong: string[] = [];
  const { access } = await stranger.signIn();
  for (const { method, path, name } of closedRoutes.filter(({ path }) => /:(team|account)Id/.test(path))) {
    const others = addressesOf(path)[0]!;
    const withOwnAccount = addressesOf(path, { accountId: stranger.accountId })[0]!;
    for (const address of path.includes(':teamId') ? [others, withOwnAccount] : [others]) {
      const { status, text } = await send(method, address, access);
      if (!/"code":"(team_not_found|forbidden)"/.test(text)) wrong.push(`${name}: ${status} ${text}`);
    }
  }
  expect(wrong).toEqual([]);
});

test("From the own team, the ids of another team's records neither show nor change anything", async () => {
  const own = { teamId: stranger.teamId, accountId: stranger.accountId };
  const readOthers = () => {
    // Parts of a meeting that was made in the own team name nothing but the meeting.
    const made = store.find(meetings, { teamId: stranger.teamId }).map(({ $id }) => $id);
    const names = [...Object.values(own), stranger.email, ...made];
    const isOwn = (text: string) =>
      names.some((one) => text.includes(one)) && !text.includes(String(fields.teamId));
    return [...readRecords().map((record) => Object.values(record).join(' ')), ...stored.keys()].filter(
      (text) => !isOwn(text),
    );
  };
  const countWrites = () => store.query<{ count: number }>('SELECT total_changes() AS count')[0]!.count;
  const othersIds = new Set(readOthers().map((text) => text.split(' ')[1]));
  const wrong: string[] = [];
  let before = readOthers();
  for (const { method, path, name } of closedRoutes) {
    for (const address of addressesOf(path, own)) {
      // Some routes end the session.
      const { access } = await stranger.signIn();
      const writes = countWrites();
      const { text } = await send(method, address, access);
      // What is written in the own team may name what was sent.
      const sent = method === 'GET' ? '' : JSON.stringify(fields);
      const shown = text.match(/\w{24,}/g)?.filter((id) => othersIds.has(id) && !sent.includes(id)) ?? [];
      if (shown.length > 0) wrong.push(`${name} shows ${shown}`);
      if (countWrites() === writes) continue;
      const after = readOthers();
      if (after.join() !== before.join()) wrong.push(`${name} changes something`);
      before = after;
    }
  }
  expect(wrong).toEqual([]);
});
