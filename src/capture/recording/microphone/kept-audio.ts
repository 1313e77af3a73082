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
} from './piece-stores.ts';

/*
 * The life of a piece of sound:
 * 1. recorded: the recorder hands it to `keepRun`, which stores it here,
 * 2. waiting: until `nextPieces` chooses it for an append,
 * 3. sending: `sending` in the progress says how many pieces the append under way holds,
 * 4. sent: blob storage has it on its disk, and it is forgotten here,
 * 5. reported: nothing waits any more, and the service was asked to add it if the meeting had ended before.
 */

/** The browser's database, once it is open and as long as it has room. */
let database: PieceDatabase | undefined;
/** Stores of the meetings whose sound came while there was no database. */
const inMemory = new Map<string, MemoryStore>();

const opening = openDatabase().then(
  (opened) => {
    database = opened;
  },
  (error) => Logger.warn('Recordings are kept in memory only:', error),
);

/** Longest wait for the database. Sound is kept in memory then, and moved once the database is open. */
const LONGEST_OPENING_MS = 3000;

let lastUse: Promise<unknown> = Promise.race([
  opening,
  new Promise((resolve) => setTimeout(resolve, LONGEST_OPENING_MS)),
]);

/** Runs one use of the stores at a time, since a meeting's sound may move from one to the other. */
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

/** Moves a meeting's sound from memory to the database, if that is open by now. */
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

/** Moves a meeting's sound from the database to memory. What can't be read stays there, for a later page to send. */
async function moveToMemory(meetingId: string): Promise<void> {
  const store = storeOf(meetingId);
  database = undefined;
  try {
    const pieces = await store.list();
    inMemory.set(meetingId, new MemoryStore(pieces, await store.readProgress()));
    // The next page would send pieces that are left there a second time.
    await store.clear();
  } catch (error) {
    Logger.warn('The recording could not be moved to memory:', error);
  }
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

/** Largest append that blob storage takes, in bytes. */
const LARGEST_APPEND = 3 * 1024 * 1024;
const MOST_PIECES = 200;
const KEPT_MS = 30 * 24 * 3_600_000;

/** Position at which a file's head ends and its sound begins: WebM's first cluster or MP4's first fragment. */
function findSound(file: ArrayBuffer): number {
  const text = new TextDecoder('latin1').decode(file.slice(0, 4096));
  return Math.max(text.indexOf('\x1fC\xb6u'), text.indexOf('moof') - 4, 0);
}

/** Begins a run of a recorder. Returns the function that keeps its sound until blob storage has it. */
export function keepRun(teamId: string, meetingId: string): (audio: Blob) => Promise<void> {
  const run = crypto.randomUUID();
  let head: ArrayBuffer | undefined;
  let lastKept = Promise.resolve();

  const keepAll = async (audio: Blob) => {
    // After a sleep the browser hands out minutes at once, more than one append takes.
    for (let start = 0; start < audio.size; start += LARGEST_APPEND) {
      const bytes = await audio.slice(start, start + LARGEST_APPEND).arrayBuffer();
      const soundStart = head ? 0 : findSound(bytes);
      head ??= bytes.slice(0, soundStart);
      await keep({ meetingId, run, head, data: bytes.slice(soundStart) }, teamId);
    }
  };
  return (audio) => {
    // A piece that couldn't be kept doesn't hold up the next.
    lastKept = lastKept.catch(() => {}).then(() => keepAll(audio));
    return lastKept;
  };
}

interface NextPieces {
  pieces: Piece[];
  progress?: Progress;
  /** Whether pieces of another run wait behind them. */
  isRunOver: boolean;
}

/** Pieces of the next append: those of an interrupted one, or else as many of one run as fit. */
export const nextPieces = (meetingId: string): Promise<NextPieces> =>
  inTurn(async () => {
    // No append is under way now that would mark its pieces as sent in the other store.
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

export const saveProgress = (progress: Omit<Progress, 'changedAt'>, sent: Piece[] = []) =>
  inTurn(() => storeOf(progress.meetingId).update({ ...progress, changedAt: Date.now() }, sent));

/** Progress of the meetings whose sound an earlier page has left here. */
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
