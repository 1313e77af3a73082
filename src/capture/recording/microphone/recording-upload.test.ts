/*
 * Runs RecordingUpload against an imitation of append blobs and of the service that hands out
 * their addresses. Recorders pass single letters as pieces, the upload gets an address from the
 * mocked client and appends through the stubbed fetch, and the tests compare the text that has
 * gathered in the files. The content of the files, the origin, the lost answers and the leftovers
 * of an earlier page are shared state, which is set anew before each test. Sending goes on in the
 * background, so a test has to await the upload or poll before it looks at the files.
 */
import type { AxiosInstance } from 'axios';
// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { instance } from '../../../core/api/client.ts';
import { ServiceError } from '../../../core/api/errors.ts';
import type { Known, Piece, Progress } from './piece-database.ts';
import { RecordingUpload } from './recording-upload.ts';

/** Stored files as text, by their names: the runs, and the one file of pages from before an update. */
const files = new Map<string, string>();
/** Where storage is. */
let origin: string;
/** Number of the next answers of storage that get lost. */
let lostAnswers: number;
/** What a page from before an update has left in the browser. */
let left: { pieces: Piece[]; progress?: Progress } | undefined;

// While left is undefined, each write throws, as in a browser without a database. Only the last
// test sets it, and there a write drops the sent pieces and replaces the progress together.
vi.mock('./piece-database.ts', () => ({
  openDatabase: async () => ({}),
  store: async (_: object, { sent, progress }: Known) => {
    if (!left) throw new Error('There is no database.');
    left = { pieces: left.pieces.filter(({ number }) => !sent.includes(number!)), progress };
  },
  read: async () => left,
}));

const HEAD = '(head)';
const FIRST_SOUND = '\x1fC\xb6u';

/**
 * One queue serves all lock names, in the order of asking. A failed holder doesn't block the next
 * one, but its own caller still gets the rejection. Work that awaited another lock in here would
 * wait forever.
 */
let lastLocked: Promise<unknown> = Promise.resolve();
const request = (_: string, work: () => unknown) => (lastLocked = lastLocked.catch(() => {}).then(work));
vi.stubGlobal('navigator', { locks: { request } });
vi.spyOn(console, 'warn').mockReturnValue();
vi.spyOn(console, 'error').mockReturnValue();

/** The service, which makes a run's file as soon as it hears of the run. */
const giveAddress = async (path: string, config?: { params?: { run?: string } }) => {
  if (path.endsWith('/status')) return { data: { data: 'started' } };
  // #storeFormer asks without a file, which leads to the one file "old".
  const name = config?.params?.run ?? 'old';
  // Asking again must not empty a file, since the upload renews addresses in the middle of a run.
  files.set(name, files.get(name) ?? '');
  return { data: { data: `${origin}/${name}?sig=1` } };
};
const get = vi.spyOn(instance as AxiosInstance, 'get');

/**
 * To TextDecoder, latin1 means windows-1252, which differs from toBytes between 0x80 and 0x9f. No
 * byte here lies there, so a file's text has as many characters as the blob has bytes.
 */
const toText = async (body: BodyInit | null | undefined) =>
  new TextDecoder('latin1').decode(await (body as Blob).arrayBuffer());
const toBytes = (text: string) => Uint8Array.from(text, (letter) => letter.charCodeAt(0));

/** Append blobs, as far as the upload uses them. */
async function answer(address: string, { method, headers, body }: RequestInit): Promise<Response> {
  // After a change of origin, addresses handed out before fail like a dead network.
  if (!address.startsWith(origin)) throw new TypeError('Failed to fetch');
  const name = new URL(address).pathname.slice(1);
  const file = files.get(name);
  if (file === undefined) return new Response(null, { status: 404 });
  if (method === 'HEAD') return new Response(null, { headers: { 'content-length': String(file.length) } });
  const position = Number(new Headers(headers).get('x-ms-blob-condition-appendpos'));
  // An append counts only at the exact end of the file, so a repeated one is refused instead of
  // stored twice.
  if (position !== file.length) return new Response(null, { status: 412 });
  files.set(name, file + (await toText(body)));
  // The sound is stored before its answer gets lost, so only the file's length can tell the upload
  // that it arrived. The count goes on falling below zero, so that a value of 1 loses exactly one
  // answer.
  if (lostAnswers-- > 0) throw new TypeError('Failed to fetch');
  return new Response(null, { status: 201 });
}

beforeEach(() => {
  files.clear();
  origin = 'https://storage.example';
  lostAnswers = 0;
  left = undefined;
  // The reset also drops refusals that an earlier test has queued but not used up.
  get.mockReset().mockImplementation(giveAddress as never);
  vi.stubGlobal('fetch', (address: string, request: RequestInit) => answer(address, request));
});

/** Records one letter after the other. */
function startRecorder(upload: RecordingUpload) {
  const add = upload.addRun();
  let isFirst = true;
  return async (letters: string) => {
    for (const letter of letters) {
      // This waits until the piece is kept, not until it is sent. Only the first piece of a run
      // carries the head.
      await add(new Blob([toBytes(isFirst ? HEAD + FIRST_SOUND + letter : letter)]));
      isFirst = false;
    }
  };
}

/** Stored files that hold something, without the mark of the first sound. */
const heard = () => [...files.values()].filter(Boolean).map((file) => file.replace(FIRST_SOUND, ''));

it('stores each run of a recorder in a file of its own, and nothing twice when answers are lost', async () => {
  const upload = new RecordingUpload('team', 'runs');
  await upload.open();
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  // The append arrives without an answer, and the request for a new address fails too, so the
  // sender has to pause and try again. It then finds the file longer than expected and sends only
  // what is missing.
  lostAnswers = 1;
  get.mockRejectedValueOnce(new ServiceError('no_connection'));
  await record('cd');
  await vi.waitFor(() => expect(heard()).toEqual([`${HEAD}abcd`]));
  const again = startRecorder(upload);
  await again('ef');
  // The first recorder delivers a last piece after the second has begun. Its function is bound to
  // its own run, so the letter belongs behind "abcd".
  await record('g');
  await upload.finish();
  expect(heard()).toEqual([`${HEAD}abcdg`, `${HEAD}ef`]);
});

it('tells the service of a run that waits before it tells of the next one', async () => {
  const upload = new RecordingUpload('team', 'in-order');
  get
    .mockRejectedValueOnce(new ServiceError('no_connection'))
    .mockRejectedValueOnce(new ServiceError('no_connection'));
  await upload.open();
  await startRecorder(upload)('ab');
  await vi.waitFor(() => expect(get).toHaveBeenCalledTimes(2));
  const record = startRecorder(upload);
  // The first run still waits, so this must not ask for an address. Otherwise the second file
  // would be made first, and heard, which lists files in the order of their making, would show
  // them reversed.
  await upload.open();
  await record('cd');
  await upload.finish();
  expect(heard()).toEqual([`${HEAD}ab`, `${HEAD}cd`]);
});

it('begins another file for the rest where the service has discarded the beginning', async () => {
  const upload = new RecordingUpload('team', 'discarded');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  files.clear();
  await record('cd');
  await upload.finish();
  await record('ef');
  await upload.finish();
  // The append position now lies beyond the end of the run's file, so #put returns false and
  // #store begins another file with the head. #rests leads the later letters there as well, and
  // heard leaves out empty files.
  expect(heard()).toEqual([`${HEAD}cdef`]);
});

it('stores nothing twice when something on the way says that the file is not there', async () => {
  const upload = new RecordingUpload('team', 'behind-proxy');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  let denials = 2;
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) => {
    if (request.method === 'PUT' && denials-- > 0) {
      // The file still has its old length after the denial, so #put throws instead of beginning
      // another file. The append that gets through later loses its answer too, and must be
      // recognised by the length.
      lostAnswers = 1;
      return new Response(null, { status: 404 });
    }
    return answer(address, request);
  });
  await record('cd');
  await vi.waitFor(() => expect(heard().join()).toContain('cd'));
  // Waits until the sender has nothing left, so that a second copy would show in the files by now.
  await upload.keepSending();
  expect(heard()).toEqual([`${HEAD}abcd`]);
});

it('finds a service again that was started anew under another address', async () => {
  const upload = new RecordingUpload('team', 'moved');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  // Files are found by path alone, so their content is the same behind the new origin.
  origin = 'https://moved.example';
  await record('cd');
  await upload.finish();
  expect(heard()).toEqual([`${HEAD}abcd`]);
});

it('sends what is left when its member was suspended while the network was away', async () => {
  const upload = new RecordingUpload('team', 'suspended');
  const record = startRecorder(upload);
  await record('ab');
  await upload.finish();
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  get.mockRejectedValue(new ServiceError('no_connection'));
  await record('cd');
  await expect(upload.finish()).rejects.toThrow('no_connection');

  vi.stubGlobal('fetch', answer);
  // Only the address from before can work now. #renewAddress replaces it only after an answer, so
  // the failures above haven't lost it, and the sending that finish left running uses it.
  get.mockRejectedValue(new ServiceError('team_not_found', 404));
  await vi.waitFor(() => expect(heard()).toEqual([`${HEAD}abcd`]));
});

it('sends the last words of a member who was suspended just before the first address ended', async () => {
  // Only the date is faked, so the pauses between tries still run in real time.
  vi.useFakeTimers({ toFake: ['Date'] });
  get.mockImplementation((async (...asked: Parameters<typeof giveAddress>) => {
    const { data } = await giveAddress(...asked);
    return { data: { data: data.data.replace('?', `?ends=${Date.now() + 10 * 60_000}&`) } };
  }) as never);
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
    // Addresses last 10 minutes and are renewed after 5. The one from minute 0 is replaced at
    // minute 6 and the new one lasts until 16, so it still works at minute 12, when the service
    // refuses another. Without the renewal, the first would have ended at minute 10.
    vi.setSystemTime(Date.now() + 6 * 60_000);
  }
  expect(heard()).toEqual([`${HEAD}abcdef`]);
  vi.useRealTimers();
});

it('goes on sending whatever the service answers, also after the end, and says why it waits', async () => {
  const upload = new RecordingUpload('team', 'refused');
  const refusals = [
    new ServiceError('forbidden', 403),
    new ServiceError('too_many_requests', 429),
    new ServiceError('meeting_not_found', 404),
  ];
  // The call of open uses up the first refusal. The sender meets the other two, pausing for one
  // and then two seconds, before an address is given.
  for (const refusal of refusals) get.mockRejectedValueOnce(refusal);
  const record = startRecorder(upload);
  await upload.open();
  expect(upload.state.getState().trouble).toContain('kept on this computer');
  await record('ab');
  await upload.keepSending();
  expect(heard()).toEqual([`${HEAD}ab`]);
  expect(upload.state.getState().trouble).toBeUndefined();
});

it('tells a member nothing of what somebody else has left in this browser', async () => {
  await startRecorder(new RecordingUpload('team', 'left'))('ab');
  // No run is added to this second upload, so it treats the sound as left by somebody else and
  // also keeps quiet about final refusals.
  const upload = new RecordingUpload('team', 'left');
  const showAlert = vi.fn();
  upload.tellBy(showAlert);
  for (const refusal of [new ServiceError('forbidden', 403), new ServiceError('meeting_not_found', 404)]) {
    get.mockRejectedValueOnce(refusal);
  }
  await upload.keepSending();
  expect(heard()).toEqual([`${HEAD}ab`]);
  expect(showAlert).not.toHaveBeenCalled();
});

it.each<[string, string, string[]]>([
  ['goes on in its file', 'before', [`before${HEAD}cde`]],
  ['has arrived although its answer was lost', `before${HEAD}c`, [`before${HEAD}cde`]],
  ['can’t go on there, since another device has written since', 'before12', ['before12', `${HEAD}cde`]],
])('sends what a page from before an update has left, once: it %s', async (_, before, expected) => {
  files.set('old', before);
  const head = toBytes(HEAD).buffer;
  const piece = (number: number, data: string) => ({
    ...{ number, meetingId: 'updated', run: 'run', head },
    data: toBytes(data).buffer,
  });
  const ids = { teamId: 'team', meetingId: 'updated' };
  // Position 6 is the length of "before". The progress names another run, so the head is sent
  // along and the sound is "(head)cde".
  left = { pieces: [piece(1, 'c'), piece(2, 'de')], progress: { ...ids, position: 6, run: 'other' } };
  // The service takes once more what stands there already.
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) => {
    const position = Number(new Headers(request.headers).get('x-ms-blob-condition-appendpos'));
    const present = files.get(new URL(address).pathname.slice(1))?.slice(position) ?? '';
    const sent = request.method === 'PUT' ? await toText(request.body) : '';
    // In the second case "(head)c" stands behind byte 6 and the sound begins with it, so it is
    // accepted again. In the third, "12" stands there, so the append is refused and the pieces
    // begin a file of their own. A request for the length has no text and goes on to answer.
    if (!present || !sent.startsWith(present)) return answer(address, request);
    files.set('old', before.slice(0, position) + sent);
    return new Response(null, { status: 201 });
  });
  await new RecordingUpload('team', 'updated').keepSending();
  expect(heard()).toEqual(expected);
});
