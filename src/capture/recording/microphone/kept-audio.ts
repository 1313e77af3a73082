import { Logger } from '../../../ui/logger.ts';
import {
  DatabaseStore,
  listUnfinished,
  MemoryStore,
  openDatabase,
  type Piece,
  type PieceDatabase,
  type PieceStore,
  type Progress,
  type SentPiece,
} from './piece-stores.ts';

/** Open, and with room for more. */
let database: PieceDatabase | undefined;
/** The meetings that are kept in memory, since there was no database when their sound came. */
const inMemory = new Map<string, MemoryStore>();

const opening = openDatabase().then(
  (opened) => {
    database = opened;
  },
  (error) => Logger.warn('Recordings are kept in memory only:', error),
);

/** A database that takes its time, as some browsers' do, or never opens, keeps no sound from being sent. */
const LONGEST_OPENING_MS = 3000;

let lastUse: Promise<unknown> = Promise.race([
  opening,
  new Promise((resolve) => setTimeout(resolve, LONGEST_OPENING_MS)),
]);

/** One use waits for the other, since the sound of a meeting may move between them. */
function inTurn<Result>(use: () => Promise<Result>): Promise<Result> {
  const result = lastUse.then(use);
  lastUse = result.catch(() => {});
  return result;
}

function storeOf(meetingId: string): PieceStore {
  const memory = inMemory.get(meetingId);
  if (memory) return memory;
  if (database) return new DatabaseStore(database, meetingId);
  const store = new MemoryStore();
  inMemory.set(meetingId, store);
  return store;
}

/** Brings what was kept in memory to the database, if that has opened since. */
async function moveToDatabase(meetingId: string): Promise<void> {
  const memory = inMemory.get(meetingId);
  if (!database || !memory) return;
  try {
    await new DatabaseStore(database, meetingId).takeIn(memory);
    inMemory.delete(meetingId);
  } catch (error) {
    Logger.warn('Recordings stay in memory:', error);
    database = undefined;
  }
}

/** Brings what the database holds to memory, as far as it can still tell. */
async function moveToMemory(meetingId: string): Promise<void> {
  const store = storeOf(meetingId);
  database = undefined;
  // What a database that is gone altogether holds is sent by a later page.
  const pieces = await store.list().catch(() => []);
  const sent = await store.listSent().catch(() => []);
  const progress = await store.readProgress().catch(() => undefined);
  inMemory.set(meetingId, new MemoryStore(pieces, sent, progress));
  // Left there, the next page would send them a second time.
  await store.clear().catch(Logger.warn);
}

const keep = (piece: Piece, teamId: string) =>
  inTurn(async () => {
    try {
      await storeOf(piece.meetingId).add(piece, teamId);
    } catch (error) {
      Logger.warn('Recordings are kept in memory from now on:', error);
      await moveToMemory(piece.meetingId);
      await storeOf(piece.meetingId).add(piece, teamId);
    }
  });

/** Storage takes a few megabytes with one append. */
const LARGEST_APPEND = 3 * 1024 * 1024;
const MOST_PIECES = 200;
const KEPT_MS = 30 * 24 * 3_600_000;

/** Where a file's description ends and its sound begins: at WebM's first cluster or MP4's first fragment. */
function findSound(file: ArrayBuffer): number {
  const text = new TextDecoder('latin1').decode(file.slice(0, 4096));
  return Math.max(text.indexOf('\x1fC\xb6u'), text.indexOf('moof') - 4, 0);
}

/** Keeps the sound of one run of a recorder until storage has it. */
export function keepRun(teamId: string, meetingId: string): (audio: Blob) => Promise<void> {
  const run = crypto.randomUUID();
  let head: ArrayBuffer | undefined;
  let lastKept = Promise.resolve();

  const keepAll = async (audio: Blob) => {
    // A browser that slept hands out minutes at once, more than one append takes.
    for (let start = 0; start < audio.size; start += LARGEST_APPEND) {
      const bytes = await audio.slice(start, start + LARGEST_APPEND).arrayBuffer();
      const soundStart = head ? 0 : findSound(bytes);
      head ??= bytes.slice(0, soundStart);
      await keep({ meetingId, run, head, data: bytes.slice(soundStart) }, teamId);
    }
  };
  return (audio) => {
    // One piece that couldn't be kept doesn't hold up the next.
    lastKept = lastKept.catch(() => {}).then(() => keepAll(audio));
    return lastKept;
  };
}

interface NextPieces {
  pieces: Piece[];
  progress?: Progress;
  /** Another run's pieces wait behind them. */
  isRunOver: boolean;
}

/** The pieces of the next append: those of one that was interrupted, else as many of one run as fit. */
export const nextPieces = (meetingId: string): Promise<NextPieces> =>
  inTurn(async () => {
    // No append is under way now, which would tell the store of its pieces.
    await moveToDatabase(meetingId);
    const store = storeOf(meetingId);
    const progress = await store.readProgress();
    const waiting = await store.list(MOST_PIECES);
    // Two tabs may record the same meeting; each is a run of its own.
    const ofOneRun = waiting.filter(({ run }) => run === waiting[0]?.run);
    let size = 0;
    const tooMany = ofOneRun.findIndex(({ data }) => {
      size += data.byteLength;
      return size > LARGEST_APPEND;
    });
    const fitting = tooMany < 0 ? ofOneRun.length : tooMany;
    return {
      pieces: ofOneRun.slice(0, progress?.sending ?? fitting),
      progress,
      isRunOver: ofOneRun.length < waiting.length,
    };
  });

export const saveProgress = (progress: Omit<Progress, 'changedAt'>, sent: SentPiece[] = []) =>
  inTurn(() => storeOf(progress.meetingId).update({ ...progress, changedAt: Date.now() }, sent));

/** What storage has acknowledged and may still lose, in its order there. */
export async function listSentPieces(meetingId: string): Promise<SentPiece[]> {
  const sent = await inTurn(() => storeOf(meetingId).listSent());
  return sent.sort((a, b) => a.position - b.position);
}

/** Has sent pieces of a meeting that storage has lost wait again. */
export const takeBack = (meetingId: string, lost: SentPiece[]) =>
  inTurn(() => storeOf(meetingId).takeBack(lost));

/** For when the service has worked on what was sent, and discarded it. */
export const forgetSent = (meetingId: string) => inTurn(() => storeOf(meetingId).clear(true));

/** The meetings of which sound still lies here or just arrived, as a page that was closed or reloaded leaves them. */
export async function listUnsent(): Promise<Progress[]> {
  await opening;
  return inTurn(async () => {
    if (!database) return [];
    const unfinished = await listUnfinished(database);
    const isOld = ({ changedAt }: Progress) => Date.now() - changedAt > KEPT_MS;
    for (const { meetingId } of unfinished.filter(isOld))
      await new DatabaseStore(database, meetingId).clear();
    return unfinished.filter((progress) => !isOld(progress));
  });
}
