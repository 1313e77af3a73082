import type { AxiosInstance } from 'axios';
// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { instance } from '../../../core/api/client.ts';
import { ServiceError } from '../../../core/api/errors.ts';
import { RecordingUpload } from './recording-upload.ts';

/** The stored recording as text; none before it is made. */
let blob: string | undefined;
/** Where storage is. */
let origin: string;
/** Number of the next answers of storage that get lost. */
let lostAnswers: number;

const HEAD = '(head)';
const FIRST_SOUND = '\x1fC\xb6u';

let lastLocked: Promise<unknown> = Promise.resolve();
const request = (_: string, work: () => unknown) => (lastLocked = lastLocked.catch(() => {}).then(work));
vi.stubGlobal('navigator', { locks: { request } });
vi.spyOn(console, 'warn').mockReturnValue();
vi.spyOn(console, 'error').mockReturnValue();
vi.spyOn(instance as AxiosInstance, 'get').mockImplementation(async (path) => ({
  data: { data: path.endsWith('/status') ? 'started' : `${origin}/recording?sig=1` },
}));

const toText = async (body: BodyInit | null | undefined) =>
  new TextDecoder('latin1').decode(await (body as Blob).arrayBuffer());
const toBytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));

/** An append blob, as far as the upload uses one. */
async function answer(address: string, { method, headers, body }: RequestInit): Promise<Response> {
  if (!address.startsWith(origin)) throw new TypeError('Failed to fetch');
  const sent = new Headers(headers);
  if (method === 'PUT' && !address.includes('comp=appendblock')) {
    if (blob !== undefined) return new Response(null, { status: 409 });
    blob = '';
    return new Response(null, { status: 201 });
  }
  if (blob === undefined) return new Response(null, { status: 404 });
  if (method === 'HEAD') return new Response(null, { headers: { 'content-length': String(blob.length) } });
  if (method === 'PUT') {
    if (sent.get('x-ms-blob-condition-appendpos') !== String(blob.length))
      return new Response(null, { status: 412 });
    blob += await toText(body);
    if (lostAnswers-- > 0) throw new TypeError('Failed to fetch');
    return new Response(null, { status: 201 });
  }
  const [start = 0, end = 0] = sent.get('Range')?.match(/\d+/g)?.map(Number) ?? [];
  if (start >= blob.length) return new Response(null, { status: 416 });
  return new Response(toBytes(blob.slice(start, end + 1)), { status: 206 });
}

beforeEach(() => {
  blob = undefined;
  origin = 'https://storage.example';
  lostAnswers = 0;
  vi.stubGlobal('fetch', (address: string, request: RequestInit) => answer(address, request));
});

/** Records one letter after the other. */
function startRecorder(upload: RecordingUpload) {
  const add = upload.addRun();
  let isFirst = true;
  return async (letters: string) => {
    for (const letter of letters) {
      await add(new Blob([toBytes(isFirst ? HEAD + FIRST_SOUND + letter : letter)]));
      isFirst = false;
    }
  };
}

/** Stored sound without the beginnings of files. */
const heard = () => blob?.replaceAll(HEAD, '').replaceAll(FIRST_SOUND, '');

it.each<[string, () => void, string]>([
  ['has all that was sent', () => {}, 'abcdef'],
  ['holds what another device has added', () => (blob += '12'), 'abcd12ef'],
  ['was emptied by somebody', () => (blob = undefined), 'ef'],
])('brings all sound to a storage that %s', async (name, happen, expected) => {
  const upload = new RecordingUpload('team', name);
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  await record('cd');
  await upload.finish();
  happen();
  await record('ef');
  await upload.finish();
  expect(heard()).toBe(expected);
});

it('sends only what the service has not heard when it has discarded the rest', async () => {
  const upload = new RecordingUpload('team', 'discarded');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  blob = undefined;
  const addresses = vi.mocked((instance as AxiosInstance).get).getMockImplementation()!;
  vi.mocked((instance as AxiosInstance).get).mockImplementation(async (path, ...options) => {
    if (path.includes('type=local')) throw new ServiceError('recording_discarded', 404);
    return addresses(path, ...options);
  });
  await record('cd');
  await upload.finish();
  vi.mocked((instance as AxiosInstance).get).mockImplementation(addresses);
  expect(blob).toBe(`${HEAD}cd`);
});

it('finds a service again that was started anew under another address', async () => {
  const upload = new RecordingUpload('team', 'moved');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  origin = 'https://moved.example';
  await record('cd');
  await upload.finish();
  expect(heard()).toBe('abcd');
});

it('sends what is left when its member was suspended while the network was away', async () => {
  const upload = new RecordingUpload('team', 'suspended');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  const get = vi.mocked((instance as AxiosInstance).get);
  const addresses = get.getMockImplementation()!;
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  get.mockRejectedValue(new ServiceError('no_connection'));
  await record('cd');
  await expect(upload.finish()).rejects.toThrow('no_connection');

  vi.stubGlobal('fetch', answer);
  get.mockRejectedValue(new ServiceError('team_not_found', 404));
  await vi.waitFor(() => expect(heard()).toBe('abcd'));
  get.mockImplementation(addresses);
});

it('sends the last words of a member who was suspended just before the first address ended', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const get = vi.mocked((instance as AxiosInstance).get);
  const addresses = get.getMockImplementation()!;
  get.mockImplementation(async (path, ...options) => {
    const { data } = (await addresses(path, ...options)) as { data: { data: string } };
    return { data: { data: data.data.replace('?', `?ends=${Date.now() + 10 * 60_000}&`) } };
  });
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) =>
    Number(/ends=(\d+)/.exec(address)?.[1]) < Date.now()
      ? new Response(null, { status: 403 })
      : answer(address, request),
  );
  const upload = new RecordingUpload('team', 'long');
  const record = startRecorder(upload);
  for (const letters of ['ab', 'cd', 'ef']) {
    if (letters === 'ef') get.mockRejectedValue(new ServiceError('team_not_found', 404));
    await record(letters);
    // Only that the rest has arrived can't be told any more.
    await upload.finish().catch(() => {});
    vi.setSystemTime(Date.now() + 6 * 60_000);
  }
  expect(heard()).toBe('abcdef');
  get.mockImplementation(addresses);
  vi.useRealTimers();
});

it('tells a member nothing of what somebody else has left in this browser', async () => {
  await startRecorder(new RecordingUpload('team', 'left'))('ab');
  const upload = new RecordingUpload('team', 'left');
  const showAlert = vi.fn();
  upload.tellBy(showAlert);
  const get = vi.mocked((instance as AxiosInstance).get);
  for (const refusal of [new ServiceError('forbidden', 403), new ServiceError('meeting_not_found', 404)]) {
    get.mockRejectedValueOnce(refusal);
    await upload.keepSending();
  }
  expect(showAlert).not.toHaveBeenCalled();
  await upload.finish();
  expect(heard()).toBe('ab');
});

it('sends nothing twice when an answer is lost, also when another device has written since', async () => {
  const upload = new RecordingUpload('team', 'answers');
  await upload.open();
  const record = startRecorder(upload);
  await record('a');
  await upload.finish();
  lostAnswers = 1;
  vi.mocked((instance as AxiosInstance).get).mockRejectedValueOnce(new ServiceError('no_connection'));
  await record('b');
  await vi.waitFor(() => expect(heard()).toBe('ab'));
  blob += '12';
  await record('cd');
  await upload.keepSending();
  expect(heard()).toBe('ab12cd');
});
