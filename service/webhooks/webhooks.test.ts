/*
 * Follows webhooks from their creation to the events, deliveries and files that come of them.
 * Webhooks are managed through the endpoints, while meetings are completed by complete, which
 * writes the records and the event itself. Each test gets a new owner and team in a store that all
 * of them share.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { WebhookDelivery } from '../../src/webhooks/webhooks.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import type { Member } from '../teams/make-team.ts';
import { FROM_SAMPLE } from '../writing/reading/kept-parts.ts';
import { tellWebhooks, webhooks, writeEvent } from './webhooks.ts';

const { service, store, ask, add } = serviceInMemory();
const paths = endpoints.v1.teams.webhooks;
const NEW = { name: 'CRM', url: 'https://crm.example/webhooks', eventTypes: ['meeting.completed'] };

let teamId: string;
let owner: Member;

beforeEach(() => {
  owner = add('Owner');
  teamId = owner.teamId;
});

const create = async (content = {}) =>
  (await ask(owner, 'POST', paths.subscriptions.createSubscription(teamId), { ...NEW, ...content })).data;
/**
 * Sends a whole webhook, as the endpoint requires. A test that wants it to stay disabled has to
 * say so in each change, because the default here is enabled.
 */
const change = (id: string, content: object) =>
  ask(owner, 'PUT', paths.subscriptions.updateSubscription(teamId, id), {
    ...NEW,
    status: 'enabled',
    rollSecret: false,
    ...content,
  });
const deliveriesTo = async (id: string): Promise<WebhookDelivery[]> =>
  (
    await ask(
      owner,
      'GET',
      `${paths.deliveries.listDeliveries(teamId)}?page=0&limit=100&subscriptionId=${id}`,
    )
  ).data.deliveries;

const RESUME = {
  $id: 'cv',
  filename: 'resume.pdf',
  filetype: 'application/pdf',
  uploadedBy: '',
  $createdAt: '',
};

const PAY = makeNote('Pay', { combinedNote: '<p>Wants 170k.</p>' });

const complete = async (name: string, meeting = {}, meetingNotes = [PAY]) => {
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'completed', description: name, documents: [RESUME], ...meeting },
    contents: {
      meetingNotes,
      speechData: [{ speaker: 'Ada', text: 'I want 170k.', start: 0, end: 900 }],
    },
  });
  // The recording has to be stored before the event is written, or the payload would name none.
  store.insert(recordings, { $id, name: `recordings/${$id}/a.webm`, contentType: 'audio/webm', duration: 9 });
  tellWebhooks(service, $id, await writeEvent(service, 'meeting.completed', $id));
};

it('tells only webhooks that chose the event', async () => {
  const [chosen, other] = [await create(), await create()];
  // Written to the store directly, since the endpoint refuses an empty list of events.
  store.update(webhooks, other.$id, { eventTypes: [] });
  await complete('First');
  expect([await deliveriesTo(chosen.$id), await deliveriesTo(other.$id)]).toEqual([[expect.anything()], []]);
});

it('tells active webhooks of a meeting, and tries again at the address as it is by then', async () => {
  const good = await create();
  // An address ending in 503 is answered with that status, which makes the delivery fail.
  const bad = await create({ url: 'https://crm.example/503' });
  const off = await create();
  await change(off.$id, { status: 'disabled' });
  await complete('First');
  await complete('Second');
  // Leaves no trace below: the good webhook has two deliveries after three meetings.
  await complete('Private', { private: true });

  expect(await deliveriesTo(off.$id)).toEqual([]);
  expect(await deliveriesTo(good.$id)).toMatchObject([{ state: 'delivered' }, { state: 'delivered' }]);
  // Deliveries come newest first, so this is the one about the second meeting.
  const [newest, ...older] = await deliveriesTo(bad.$id);
  expect([newest, older.length]).toMatchObject([
    { state: 'failed', attempts: 1, lastAttemptResponseStatus: 503 },
    1,
  ]);
  const event = await ask(owner, 'GET', paths.events.getEvent(teamId, newest!.eventId));
  expect(event.data.payload).toMatchObject({
    meeting: { name: 'Second' },
    summary: expect.stringContaining('Wants 170k.'),
    notes: [{ name: 'Pay', text: '<p>Wants 170k.</p>' }],
    transcript: [{ speaker: 'Ada', text: 'I want 170k.' }],
    attachments: [{ name: 'resume.pdf', type: 'application/pdf' }],
  });

  // The failed delivery goes to the new address when it is retried, which shows that the address
  // is read at that time and not kept with the delivery.
  await change(bad.$id, { url: 'https://crm.example/webhooks/2024' });
  const retry = () => ask(owner, 'POST', paths.deliveries.retryDelivery(teamId, newest!.$id));
  // The first retry delivers it as attempt 2. The second finds it delivered and sends nothing, so
  // the count stays at 2 instead of reaching 3.
  await retry();
  // Pressed twice.
  expect((await retry()).data).toMatchObject({ state: 'delivered', attempts: 2 });
  expect((await deliveriesTo(bad.$id))[0]).toMatchObject({
    state: 'delivered',
    attempts: 2,
    lastAttemptResponseStatus: 200,
  });
});

it('tells of a meeting with a sample talk only what is people’s own', async () => {
  const { $id } = await create();
  // Only the first note is marked as coming from the sample. It stays in the list with an empty
  // text, while the unmarked one is told in full.
  const meetingNotes = [
    makeNote('Pay', { combinedNote: `${FROM_SAMPLE}<p>Wants 170k.</p>` }),
    makeNote('Notice', { combinedNote: '<p>Four weeks.</p>' }),
  ];
  await complete('Sample', { hasSampleTalk: true }, meetingNotes);
  const [delivery] = await deliveriesTo($id);
  const { payload } = (await ask(owner, 'GET', paths.events.getEvent(teamId, delivery!.eventId))).data;
  expect(payload).toMatchObject({
    summary: expect.stringContaining('Four weeks.'),
    notes: [{ text: '' }, { text: '<p>Four weeks.</p>' }],
    transcript: [],
    recording: null,
  });
  // Searches the whole payload, as the amount could also slip in through the summary or the
  // transcript.
  expect(JSON.stringify(payload)).not.toContain('170k');
});

it('hands out a meeting’s files for a day, unless it becomes private or is deleted', async () => {
  const { $id: webhookId } = await create();
  await complete('Salary talk');
  const [delivery] = await deliveriesTo(webhookId);
  const { payload } = (await ask(owner, 'GET', paths.events.getEvent(teamId, delivery!.eventId))).data;
  const { $id } = store.first(meetings, { teamId })!;
  // Asks without a member, like a receiver that only has the address. Gives the storage address it
  // is sent on to, or the status if there is none.
  const read = async ({ url }: { url: string }) => {
    const { status, headers } = await ask(undefined, 'GET', url);
    return headers.get('location') ?? status;
  };
  expect(await read(payload.recording)).toContain(`${$id}/a.webm`);
  expect(await read(payload.attachments[0])).toContain(`${$id}/cv`);
  expect(await read({ url: payload.attachments[0].url.replace(/cv$/, 'other') })).toBe(404);
  // The second change lifts the privacy again, so that the deletion alone has to block the file.
  for (const change of [{ private: true }, { private: false, deletionId: 'd' }]) {
    store.update(meetings, $id, change);
    expect(await read(payload.recording)).toBeGreaterThan(400);
  }
  // The meeting is restored first, so the 404 can only come from the time: 25 hours are one more
  // than the day the address works.
  store.update(meetings, $id, { deletionId: null });
  vi.useFakeTimers({ now: Date.now() + 25 * 3_600_000, toFake: ['Date'] });
  expect(await read(payload.recording)).toBe(404);
  vi.useRealTimers();
});

it('neither shows nor sends again what was made private meanwhile', async () => {
  const { $id } = await create({ url: 'https://crm.example/503' });
  // Hosted by a contributor, so that the owner is not the host and loses access once the meeting
  // is private.
  await complete('Salary talk', { accountId: add('Contributor', teamId).accountId });
  const [delivery] = await deliveriesTo($id);
  store.update(meetings, store.first(meetings, { teamId })!.$id, { private: true });
  const refusal = { code: 'event_private' };
  expect(await ask(owner, 'GET', paths.events.getEvent(teamId, delivery!.eventId))).toMatchObject(refusal);
  const retry = await ask(owner, 'POST', paths.deliveries.retryDelivery(teamId, delivery!.$id));
  expect(retry).toMatchObject(refusal);
});

it('keeps a webhook’s secret until a new one is asked for', async () => {
  const { $id, secret } = await create();
  await change($id, { name: 'Renamed', status: 'disabled' });
  expect(store.get(webhooks, $id)).toMatchObject({ name: 'Renamed', status: 'disabled', secret });
  await change($id, { status: 'disabled', rollSecret: true });
  expect(store.get(webhooks, $id)).toMatchObject({
    status: 'disabled',
    secret: expect.not.stringMatching(secret),
  });
});

it('is the owners’ matter, and takes safe addresses alone', async () => {
  const { $id } = await create();
  const one = paths.subscriptions.getSubscription(teamId, $id);
  // An admin of this team lacks the permission, and an owner of another team is no member here.
  for (const member of [add('Admin', teamId), add('Owner')]) {
    const { status } = await ask(member, 'GET', one);
    expect([403, 404]).toContain(status);
  }
  const foreign = add('Owner');
  // Here the stranger's own team is in the path, so the permission holds and it is the webhook
  // that isn't found.
  const path = paths.subscriptions.getSubscription(foreign.teamId, $id);
  expect((await ask(foreign, 'GET', path)).status).toBe(404);
  // Each case spoils one field of an otherwise valid change, so a 400 can't have another cause.
  // The message names the case that failed.
  for (const wrong of [
    { url: 'http://crm.example/' },
    { url: 'https://' },
    { name: ' ' },
    { eventTypes: [] },
    { eventTypes: ['meeting.deleted'] },
  ]) {
    expect((await change($id, wrong)).status, JSON.stringify(wrong)).toBe(400);
  }
  expect((await ask(owner, 'DELETE', one)).status).toBe(204);
  expect((await ask(owner, 'GET', one)).status).toBe(404);
});
