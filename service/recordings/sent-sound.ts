import { daysPassed } from '../server/days-passed.ts';
import { type Files, isStorageAway, LONGEST_BLOCK } from '../server/files.ts';
import { inTurn } from '../server/in-turn.ts';
import type { Service } from '../server/routing.ts';
import { field, kind, type Store } from '../server/store.ts';
import { addDifference, type Difference, findDifference } from './differences.ts';
import { madeOf, recordingFolder, recordingName, recordings } from './recordings.ts';

/*
 * A meeting's sound is stored as it was sent, and as it is played. Some days after the last of it has come, the first is
 * dropped: the finished recording and a small file with the difference make it again, byte by byte. Whoever needs it, as for
 * sound that comes later, has it brought back first, and finds it as if it had never been away.
 */

const SOURCES = ['local', 'upload'] as const;
type Source = (typeof SOURCES)[number];

/** Meetings, by their ids, whose sound may be stored twice. */
export const doubledSounds = kind<{
  /** Day, as `daysPassed` counts, on which a page or a call may have sent more. */
  day: number;
}>('doubled-sounds', { isOfMeeting: true });

type DroppedSound = Partial<Record<Source, { size: number; fingerprint: string }>>;

/** Files that were sent and are stored no more, by the ids of their meetings. */
const droppedSounds = kind<DroppedSound>('dropped-sounds', { isOfMeeting: true });

/** Days for which sound stays as it was sent. Most of what comes late comes within them. */
const DAYS_AS_SENT = 2;

/** Bytes above which a file stays as it was sent: what recorders append comes back at once, and uploads are compared in memory. */
const LARGEST = { local: LONGEST_BLOCK, upload: 512 * 1024 * 1024 };

const differenceName = (meetingId: string, source: Source) =>
  `${recordingName(meetingId, source)}-difference`;

/** Has a recorded meeting's sound stay as it was sent for some days from now on. */
export function expectSound(store: Store, meetingId: string): void {
  store.transaction(() => {
    if (store.get(recordings, meetingId)) store.save(doubledSounds, meetingId, { day: daysPassed(store) });
    else store.remove(doubledSounds, meetingId);
  });
}

/** Forgets what was sent of a meeting whose recording is discarded. */
export function forgetSent(store: Store, meetingId: string): void {
  store.remove(doubledSounds, meetingId);
  store.remove(droppedSounds, meetingId);
}

/** Bytes that have arrived of a meeting's sound, whether or not they are still stored as they were sent. */
export async function sizeOfSent({ store, files }: Service, meetingId: string, source: Source) {
  const size = await files.size(recordingName(meetingId, source));
  return Math.max(size, store.get(droppedSounds, meetingId)?.[source]?.size ?? 0);
}

/** Meetings whose sound was sent long ago and may be stored twice. */
export const findDoubled = (store: Store, limit: number): string[] =>
  store
    .findPage(doubledSounds, [[`${field('day')} <= ?`, daysPassed(store) - DAYS_AS_SENT]], {
      orderBy: 'place',
      limit,
    })
    .map(({ $id }) => $id);

/** Does something with the files that were sent while nobody else does. */
export const withSent = <Result>(meetingId: string, work: () => Promise<Result>) =>
  inTurn(`sound of ${meetingId}`, work);

const fingerprintOf = async (file: Buffer) =>
  Buffer.from(await crypto.subtle.digest('SHA-256', file as Buffer<ArrayBuffer>)).toString('base64');

/** Makes a file again as it was sent, piece by piece. */
async function* makeAgain(files: Files, finished: Buffer, meetingId: string, source: Source) {
  const difference = String(await files.read(differenceName(meetingId, source)));
  yield* addDifference(finished, JSON.parse(difference) as Difference);
}

async function isSame(pieces: AsyncIterable<Buffer>, file: Buffer): Promise<boolean> {
  let size = 0;
  for await (const piece of pieces) {
    if (!piece.equals(file.subarray(size, size + piece.length))) return false;
    size += piece.length;
  }
  return size === file.length;
}

/** Drops a file that was sent, if little but the finished recording is needed to make it again. Says whether it did. */
async function dropFile({ store, files }: Service, meetingId: string, source: Source): Promise<boolean> {
  const name = recordingName(meetingId, source);
  const recording = store.get(recordings, meetingId);
  const version = await files.version(name);
  if (!recording || !version) return false;
  const size = await files.size(name);
  if (size === 0 || size > LARGEST[source]) return false;
  const sent = await files.read(name);
  const fingerprint = await fingerprintOf(sent);
  const known = store.get(droppedSounds, meetingId)?.[source];
  if (known && known.fingerprint !== fingerprint) throw new Error('Another file stands in its place.');
  const finished = await files.read(recording.name);
  // An uploaded file ends the recording.
  const start = source === 'upload' ? Math.max(0, finished.length - sent.length) : 0;
  const difference = await findDifference(sent, finished, start);
  if (!difference) return false;
  const text = Buffer.from(JSON.stringify(difference));
  await files.write(differenceName(meetingId, source), text, 'application/json');
  if (!(await isSame(makeAgain(files, finished, meetingId, source), sent))) {
    throw new Error('It can’t be made again.');
  }
  const isKnown = store.lastingTransaction(() => {
    // The meeting may have been erased meanwhile.
    if (!store.get(recordings, meetingId)) return false;
    store.save(droppedSounds, meetingId, { [source]: { size: sent.length, fingerprint } });
    return true;
  });
  if (isKnown) await files.remove(name, version);
  return isKnown;
}

/** Drops the recordings that were finished before the last sound came. Nobody plays them any more. */
async function dropFormer({ store, files }: Service, meetingId: string): Promise<void> {
  const { name: current = '' } = store.get(recordings, meetingId) ?? {};
  const made = madeOf(current);
  if (!made) return;
  for (const name of await files.namesIn(recordingFolder(meetingId))) {
    const before = madeOf(name);
    const isHeld = before && before.appended <= made.appended && before.uploaded <= made.uploaded;
    if (isHeld && name !== current) await files.remove(name);
  }
}

/**
 * Drops what was sent of a meeting whose recording holds all of it, unless more may come. Each step leaves all sound in its
 * place or to be made again, so that it can be done anew at any time.
 */
export const dropSent = (service: Service, meetingId: string): Promise<void> =>
  withSent(meetingId, async () => {
    const { store } = service;
    const doubled = store.get(doubledSounds, meetingId);
    if (!doubled || doubled.day > daysPassed(store) - DAYS_AS_SENT) return;
    let isDropped = false;
    for (const source of SOURCES) isDropped = (await dropFile(service, meetingId, source)) || isDropped;
    await dropFormer(service, meetingId);
    // Storage that crashes may bring back what it has just removed, so that it is looked for once more.
    if (isDropped) expectSound(store, meetingId);
    else store.remove(doubledSounds, meetingId);
  });

/** Files as they were sent. Where the finished recording is damaged, it stands for them, so that late sound follows it. */
async function makeAllAgain({ store, files }: Service, meetingId: string): Promise<[Source, Buffer][]> {
  const dropped: DroppedSound = store.get(droppedSounds, meetingId) ?? {};
  const recording = store.get(recordings, meetingId);
  if (!recording || !(await files.exists(recording.name))) return [];
  const finished = await files.read(recording.name);
  const made: [Source, Buffer][] = [];
  try {
    for (const source of SOURCES) {
      const known = dropped[source];
      if (!known) continue;
      const pieces: Buffer[] = [];
      for await (const piece of makeAgain(files, finished, meetingId, source)) pieces.push(piece);
      const file = Buffer.concat(pieces);
      if ((await fingerprintOf(file)) !== known.fingerprint)
        throw new Error('The finished file has changed.');
      made.push([source, file]);
    }
    return made;
  } catch (error) {
    if (isStorageAway(error)) throw error;
    console.error(`What was sent to meeting ${meetingId} can't be made again:`, error);
    return [[dropped.upload ? 'upload' : 'local', finished]];
  }
}

/** Adds what a file that recorders append to doesn't hold yet, however often that is tried. */
export async function appendOnce(files: Files, name: string, block: Buffer): Promise<void> {
  for (let isThere = false; !isThere; ) {
    const size = await files.size(name);
    isThere =
      (size > 0 && (await files.read(name)).includes(block)) || (await files.append(name, block, size));
  }
}

/**
 * Has all that was sent of an ended meeting's sound in its place, byte by byte, and keeps it there for some days. Whoever is
 * about to read it, or to add to it, calls this first.
 */
export async function bringBackSent(service: Service, meetingId: string): Promise<void> {
  const { store, files } = service;
  if (!store.get(recordings, meetingId)) return;
  await withSent(meetingId, async () => {
    const isDropped = store.get(droppedSounds, meetingId) !== undefined;
    for (const [source, file] of isDropped ? await makeAllAgain(service, meetingId) : []) {
      const name = recordingName(meetingId, source);
      if (source === 'local') await appendOnce(files, name, file);
      else await files.write(name, file, 'application/octet-stream');
    }
    store.transaction(() => {
      store.remove(droppedSounds, meetingId);
      expectSound(store, meetingId);
    });
  });
}
