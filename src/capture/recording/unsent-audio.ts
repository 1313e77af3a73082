import { type DBSchema, openDB } from 'idb';
import { Logger } from '../../ui/logger.ts';

/** A stretch of recorded sound, about a second long. */
export interface Piece {
  /** Counts up over all recordings of this browser. */
  number?: number;
  meetingId: string;
  /** The recorder's run that it belongs to, and the beginning of that run's file. */
  run: string;
  head: ArrayBuffer;
  data: ArrayBuffer;
}

/** How far a meeting's recording has come in blob storage. */
export interface Progress {
  meetingId: string;
  teamId: string;
  /** The blob's length before the next append, and the run that it ends with; unknown before the first. */
  position?: number;
  run?: string;
  /** How many pieces an append under way holds. It may have arrived although its answer did not. */
  sending?: number;
  /** The service hasn't been asked yet whether the meeting ended before all of this arrived. */
  isUnreported?: boolean;
  changedAt: number;
}

/** Where pieces wait, in the order in which they were recorded, until blob storage has them. */
interface Shelf {
  add(piece: Piece): Promise<unknown>;
  list(meetingId: string, most?: number): Promise<Piece[]>;
  progress(meetingId: string): Promise<Progress | undefined>;
  /** Writes progress down and forgets the pieces that storage has, both or neither. */
  update(progress: Progress, sent: Piece[]): Promise<unknown>;
  unfinished(): Promise<Progress[]>;
}

interface Schema extends DBSchema {
  pieces: { key: number; value: Piece; indexes: { meetingId: string } };
  progress: { key: string; value: Progress };
}

/** The browser's database: what lies here outlives the page. */
async function openDatabaseShelf(): Promise<Shelf> {
  const database = await openDB<Schema>('recordings', 1, {
    upgrade(created) {
      created
        .createObjectStore('pieces', { keyPath: 'number', autoIncrement: true })
        .createIndex('meetingId', 'meetingId');
      created.createObjectStore('progress', { keyPath: 'meetingId' });
    },
  });
  return {
    add: (piece) => database.add('pieces', piece),
    list: (meetingId, most) => database.getAllFromIndex('pieces', 'meetingId', meetingId, most),
    progress: (meetingId) => database.get('progress', meetingId),
    async update(progress, sent) {
      const change = database.transaction(['pieces', 'progress'], 'readwrite');
      for (const { number } of sent) if (number) void change.objectStore('pieces').delete(number);
      void change.objectStore('progress').put(progress);
      await change.done;
    },
    async unfinished() {
      const waiting: Progress[] = [];
      for (const progress of await database.getAll('progress')) {
        const pieces = await database.countFromIndex('pieces', 'meetingId', progress.meetingId);
        if (pieces > 0 || progress.isUnreported) waiting.push(progress);
      }
      return waiting;
    },
  };
}

/** Takes over where the browser has no database for us, or no room in it. */
function memoryShelf(pieces: Piece[] = [], known: Progress[] = []): Shelf {
  const progress = new Map(known.map((entry) => [entry.meetingId, entry]));
  return {
    add: async (piece) => pieces.push(piece),
    list: async (meetingId, most) => pieces.filter((piece) => piece.meetingId === meetingId).slice(0, most),
    progress: async (meetingId) => progress.get(meetingId),
    async update(entry, sent) {
      progress.set(entry.meetingId, entry);
      pieces = pieces.filter((piece) => !sent.includes(piece));
    },
    unfinished: async () => [],
  };
}

let shelf = openDatabaseShelf().catch((error) => {
  Logger.warn('Unsent recordings are kept in memory only:', error);
  return memoryShelf();
});

async function keep(piece: Piece): Promise<void> {
  const current = await shelf;
  try {
    await current.add(piece);
  } catch (error) {
    Logger.warn('Unsent recordings are kept in memory from now on:', error);
    const { meetingId } = piece;
    // A database that is gone altogether tells nothing of what it holds; that is sent by a later page.
    const stored = await current.list(meetingId).catch(() => []);
    const progress = await current.progress(meetingId).catch(() => undefined);
    shelf = Promise.resolve(memoryShelf([...stored, piece], progress && [progress]));
    // Left there, the next page would send them a second time.
    if (progress) await current.update(progress, stored).catch(Logger.warn);
  }
}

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
export function keepRun(meetingId: string): (audio: Blob) => Promise<void> {
  const run = crypto.randomUUID();
  let head: ArrayBuffer | undefined;
  let lastKept = Promise.resolve();

  const keepAll = async (audio: Blob) => {
    // A browser that slept hands out minutes at once, more than one append takes.
    for (let start = 0; start < audio.size; start += LARGEST_APPEND) {
      const bytes = await audio.slice(start, start + LARGEST_APPEND).arrayBuffer();
      const soundStart = head ? 0 : findSound(bytes);
      head ??= bytes.slice(0, soundStart);
      await keep({ meetingId, run, head, data: bytes.slice(soundStart) });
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
export async function nextPieces(meetingId: string): Promise<NextPieces> {
  const current = await shelf;
  const progress = await current.progress(meetingId);
  const waiting = await current.list(meetingId, MOST_PIECES);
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
}

export async function saveProgress(progress: Omit<Progress, 'changedAt'>, sent: Piece[] = []): Promise<void> {
  await (await shelf).update({ ...progress, changedAt: Date.now() }, sent);
}

/** The meetings of which sound is still waiting here or just arrived, as a page that was closed or reloaded leaves them. */
export async function listUnsent(): Promise<Progress[]> {
  const current = await shelf;
  const unfinished = await current.unfinished();
  const isOld = ({ changedAt }: Progress) => Date.now() - changedAt > KEPT_MS;
  for (const old of unfinished.filter(isOld)) await current.update(old, await current.list(old.meetingId));
  return unfinished.filter((progress) => !isOld(progress));
}
