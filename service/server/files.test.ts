import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import fs from 'node:fs/promises';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { createApp } from '../app.ts';
import { noteSender } from '../meetings/held-meetings.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { discardRecording } from '../processing/discard-recording.ts';
import { recordingName, recordings } from '../recordings/recordings.ts';
import { addMember, makeTeam } from '../teams/make-team.ts';
import { workFor } from './beside.ts';
import { isDiskFull } from './disk-full.ts';
import { Files, savedAs } from './files.ts';
import { readSettings } from './settings.ts';
import { Store } from './store.ts';

const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-files-'));
const settings = { ...readSettings({}), dataFolder };
const store = new Store(':memory:');
const files = new Files(settings, store);
const app = createApp({ store, files, settings });

beforeAll(() => files.write('talks/hello', Buffer.from('Hello, Anna')));
afterEach(() => {
  vi.restoreAllMocks();
  syncBuiltinESMExports();
});
afterAll(() => rmSync(dataFolder, { recursive: true, force: true }));

/** Sends a request as a page does, which always tells the length of what it sends. */
function send(address: string, method = 'GET', headers: Record<string, string> = {}, body?: string) {
  const length: Record<string, string> = body === undefined ? {} : { 'content-length': String(body.length) };
  return app.request(address, { method, headers: { ...length, ...headers }, body });
}

const code = (answer: Response) => [answer.status, answer.headers.get('x-ms-error-code')];

const FORM = { 'x-ms-blob-type': 'BlockBlob' };

it('names a file whose name was cut within a character', () => {
  expect(savedAs('Plan 🎉'.slice(0, 6))).toBe("attachment; filename*=UTF-8''Plan");
});

it('adds each block once and in its place, also where a try broke off within it', async () => {
  const address = files.address('talks/call', 'append');
  const append = (text: string, position: number) =>
    send(`${address}&comp=appendblock`, 'PUT', { 'x-ms-blob-condition-appendpos': String(position) }, text);
  expect(code(await append('Good', 0))).toEqual([404, 'BlobNotFound']);
  const create = () => send(address, 'PUT', { 'x-ms-blob-type': 'AppendBlob' });
  expect((await create()).status).toBe(201);
  expect((await append('Good', 0)).status).toBe(201);
  expect((await append('Good mor', 0)).status).toBe(201);
  expect((await append('Good', 0)).status).toBe(201);
  expect(code(await create())).toEqual([409, 'BlobAlreadyExists']);
  // Another device has written there, or something before it is missing.
  for (const [text, position] of [
    ['evening', 5],
    ['ning', 9],
  ] as const) {
    expect(code(await append(text, position))).toEqual([412, 'AppendPositionConditionNotMet']);
  }
  await Promise.all([append('ning', 8), append('ning', 8)]);
  expect(String(await files.read('talks/call'))).toBe('Good morning');
});

it('has one block of each sender in memory at a time, whichever files they are for', async () => {
  const names = ['talks/one', 'talks/two', 'talks/three'];
  for (const name of names) await files.create(name);
  let [atOnce, most] = [0, 0];
  const append = files.append.bind(files);
  vi.spyOn(files, 'append').mockImplementation(async (...given) => {
    most = Math.max(most, ++atOnce);
    return append(...given).finally(() => atOnce--);
  });
  const add = (name: string) =>
    send(
      `${files.address(name, 'append')}&comp=appendblock`,
      ...(['PUT', { 'x-ms-blob-condition-appendpos': '0' }, 'Hello'] as const),
    );
  const answers = await Promise.all(names.map(add));
  expect([most, ...answers.map(({ status }) => status)]).toEqual([1, 201, 201, 201]);
});

it('reads whole files and ranges, and lets none of them run as a page', async () => {
  const address = files.address('talks/hello', 'read', { contentType: 'text/html', download: 'a.mp4' });
  const whole = await send(address);
  expect(await whole.text()).toBe('Hello, Anna');
  expect(Object.fromEntries(whole.headers)).toMatchObject({
    'content-type': 'text/html',
    'content-disposition': savedAs('a.mp4'),
    'content-security-policy': expect.stringMatching(/default-src 'none'.* sandbox$/),
    'x-content-type-options': 'nosniff',
  });
  for (const [range, text, shown] of [
    ['bytes=0-4', 'Hello', 'bytes 0-4/11'],
    ['bytes=7-', 'Anna', 'bytes 7-10/11'],
    ['bytes=-2', 'na', 'bytes 9-10/11'],
    ['bytes=7-100', 'Anna', 'bytes 7-10/11'],
  ] as const) {
    const part = await send(address, 'GET', { range });
    expect([part.status, await part.text(), part.headers.get('content-range')]).toEqual([206, text, shown]);
  }
  expect(code(await send(address, 'GET', { range: 'bytes=11-' }))).toEqual([416, 'InvalidRange']);
  expect((await send(address, 'HEAD')).headers.get('content-length')).toBe('11');
});

it('stores whole files, and replaces none where the sender wants no other', async () => {
  const address = files.address('talks/upload', 'store');
  const once = { ...FORM, 'if-none-match': '*' };
  expect(code(await send(address, 'PUT', { ...once, 'content-length': '9' }, 'short'))).toEqual([
    400,
    'IncompleteBody',
  ]);
  expect(await files.exists('talks/upload')).toBe(false);
  expect((await send(address, 'PUT', once, 'first')).status).toBe(201);
  expect(code(await send(address, 'PUT', once, 'second'))).toEqual([409, 'BlobAlreadyExists']);
  expect(String(await files.read('talks/upload'))).toBe('first');
  expect((await send(address, 'PUT', FORM, 'third')).status).toBe(201);
  expect(String(await files.read('talks/upload'))).toBe('third');
});

it('does nothing else, whoever asks', async () => {
  const [read, append, store] = (['read', 'append', 'store'] as const).map((access) =>
    files.address('talks/mine', access),
  ) as [string, string, string];
  const other = files.address('talks/hello', 'read');
  const refused: [string, string, Record<string, string>?][] = [
    [read, 'PUT', FORM],
    [append, 'PUT', FORM],
    [store, 'PUT', { 'x-ms-blob-type': 'AppendBlob' }],
    [store, 'PUT', { ...FORM, 'x-ms-copy-source': other }],
    [store, 'PUT', { 'x-ms-blob-type': 'PageBlob', 'x-ms-blob-content-length': '1000000000' }],
    [`${store}&comp=lease`, 'PUT', { 'x-ms-lease-action': 'acquire' }],
    [`${store}&comp=block&blockid=AA`, 'PUT'],
    [`${read}&comp=metadata`, 'GET'],
    [store, 'DELETE'],
    [store, 'POST'],
    [read.replace('/talks/mine', '/talks/hello'), 'GET'],
    [read.replace('/talks/mine', '/talks/%2e%2e/%2e%2e/noterra.sqlite'), 'GET'],
    [read.replace('access=read', 'access=store'), 'PUT', FORM],
    [read.replace('?', '?access=store&'), 'PUT', FORM],
    [read.split('?')[0]!, 'GET'],
  ];
  for (const [address, method, headers] of refused) {
    const { status } = await send(address, method, headers, method === 'GET' ? undefined : 'x');
    expect([400, 403, 404], `${method} ${address}`).toContain(status);
  }
  expect(await files.exists('talks/mine')).toBe(false);
  vi.useFakeTimers({ now: Date.now() + 11 * 60_000, toFake: ['Date'] });
  expect(code(await send(other))).toEqual([403, 'AuthenticationFailed']);
  vi.useRealTimers();
});

it('opens a file for as long as its member may see the meeting', async () => {
  const teamId = makeTeam(store, 'Team');
  const [owner, colleague] = ['Owner', 'Viewer'].map((role) =>
    addMember(store, teamId, {
      name: role,
      email: `${role}@noterra.example`,
      role: role as 'Owner' | 'Viewer',
    }),
  );
  const { $id } = makeMeeting(store, owner!);
  const name = `recordings/${$id}/local`;
  await files.write(name, Buffer.from('Hello'));
  const addresses = [owner, colleague].map((member) =>
    workFor(member!.accountId, () => files.address(name, 'read')),
  );
  const ask = async () => Promise.all(addresses.map(async (address) => (await send(address)).status));
  expect(await ask()).toEqual([200, 200]);
  const added = workFor(colleague!.accountId, () => files.address(name, 'append'));
  store.update(meetings, $id, { private: true });
  expect(await ask()).toEqual([200, 403]);
  const headers = { 'x-ms-blob-condition-appendpos': '5' };
  const add = async () => (await send(`${added}&comp=appendblock`, 'PUT', headers, ', Ada')).status;
  expect(await add()).toBe(403);
  // The last words of a recording that was going on.
  noteSender($id, colleague!.accountId, Date.now());
  expect(await add()).toBe(201);
  expect((await send(added)).status).toBe(403);
});

it('leaves nothing of what finds no room, and the last room to everything else', async () => {
  const address = files.address('talks/large', 'store');
  const size = readdirSync(path.join(dataFolder, 'files', 'talks')).length;
  const disk = { bavail: 60, bsize: 2 ** 20 } as Awaited<ReturnType<typeof fs.statfs>>;
  vi.spyOn(fs, 'statfs').mockResolvedValue(disk);
  syncBuiltinESMExports();
  expect(code(await send(address, 'PUT', FORM, 'x'))).toEqual([507, 'DiskFull']);
  await expect(files.write('talks/large', Buffer.alloc(1))).rejects.toSatisfy(isDiskFull);
  await files.create('talks/growing');
  await expect(files.append('talks/growing', Buffer.alloc(1), 0)).rejects.toSatisfy(isDiskFull);
  expect(readdirSync(path.join(dataFolder, 'files', 'talks')).length).toBe(size + 1);
  expect(readdirSync(path.join(dataFolder, 'unfinished-files'))).toEqual([]);
});

it('removes nothing before what the data says by then lasts', async () => {
  await files.write('talks/heard', Buffer.from('Hello'));
  const { promise, reject } = Promise.withResolvers<void>();
  vi.spyOn(store, 'lasts').mockReturnValueOnce(promise);
  const removed = files.remove('talks/heard');
  await files.write('talks/other', Buffer.from('Hello'));
  expect(await files.exists('talks/heard')).toBe(true);
  reject(new Error('The disk is broken.'));
  await expect(removed).rejects.toThrow('broken');
  expect(await files.exists('talks/heard')).toBe(true);
  await files.remove('talks/heard');
  expect(await files.exists('talks/heard')).toBe(false);
});

it('discards no sound that was added to a recording after it was heard', async () => {
  const service = { store, files, settings };
  const anna = addMember(store, makeTeam(store, 'Team'), {
    name: 'Anna',
    email: 'a@d.example',
    role: 'Owner',
  });
  const meeting = makeMeeting(store, anna);
  const { $id } = meeting;
  savePreferences(store, memberPreferencesId(anna.teamId, anna.accountId), { discardAudioRecording: true });
  const name = recordingName($id, 'local');
  await files.write(name, Buffer.from('heard'));
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 1, appended: 4 });
  expect(await discardRecording(service, meeting)).toBe(false);
  expect(await files.size(name)).toBe(5);

  store.update(recordings, $id, { appended: 5 });
  const { promise, resolve } = Promise.withResolvers<void>();
  const lasts = vi.spyOn(store, 'lasts').mockReturnValueOnce(promise);
  const isGone = discardRecording(service, meeting);
  await vi.waitFor(() => expect(lasts).toHaveBeenCalled());
  const isAdded = files.append(name, Buffer.from('late'), 5).catch(() => false);
  for (const place of ['talks/one', 'talks/two']) await files.write(place, Buffer.from('Hello'));
  resolve();
  expect(await isGone).toBe(true);
  // Its sender is told, and sends it again.
  expect(await isAdded).toBe(false);
});

it('stores nothing that is larger than its address allows', async () => {
  const address = files.address('talks/small', 'store', { largest: 3 });
  expect(code(await send(address, 'PUT', FORM, 'four'))).toEqual([413, 'RequestBodyTooLarge']);
  expect((await send(address, 'PUT', FORM, 'two')).status).toBe(201);
});

it('lets nobody take room with what never arrives', async () => {
  const disk = { bavail: 64 * 2 ** 20 + 10, bsize: 1 };
  vi.spyOn(fs, 'statfs').mockResolvedValue(disk as Awaited<ReturnType<typeof fs.statfs>>);
  syncBuiltinESMExports();
  const { promise: isBegun, resolve: begin } = Promise.withResolvers<void>();
  const { promise: isSent, resolve: send } = Promise.withResolvers<void>();
  async function* arrive() {
    begin();
    await isSent;
    yield Buffer.from('Good night');
  }
  const receive = (name: string) => files.receive(name, arrive(), { length: 10, isNew: true });
  const first = receive('talks/first');
  await isBegun;
  await files.write('talks/second', Buffer.from('Good night'));
  disk.bavail -= 10;
  send();
  await expect(first).rejects.toSatisfy(isDiskFull);
});

it('has long requests wait on the disk until they have arrived, and others go first', async () => {
  const anna = addMember(store, makeTeam(store, 'Team'), {
    name: 'Anna',
    email: 'anna@long.example',
    role: 'Owner',
  });
  const address = endpoints.v1.teams.setVocabularyList(anna.teamId);
  const { access } = await anna.signIn();
  const list = JSON.stringify(Array.from({ length: 8000 }, (_, number) => ({ term: `Name ${number}` })));
  const put = (body: BodyInit) => {
    const headers = { 'x-access-token': access, 'content-length': String(list.length) };
    return app.request(address, { method: 'PUT', headers, body, duplex: 'half' } as RequestInit);
  };
  const piece = Buffer.from(list.slice(0, 1000));
  void put(new ReadableStream({ start: (controller) => controller.enqueue(piece) }));
  const unfinished = path.join(dataFolder, 'unfinished-files');
  const waiting = () => readdirSync(unfinished).map((name) => statSync(path.join(unfinished, name)).size);
  await vi.waitFor(() => expect(waiting()).toEqual([1000]));
  expect((await put(list)).status).toBe(204);
  expect((await put(`${list.slice(0, -1)} `)).status).toBe(400);
  expect(waiting()).toEqual([1000]);
});
