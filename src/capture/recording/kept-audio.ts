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

/** A piece that blob storage has acknowledged, and where its data begins there. */
export interface SentPiece extends Piece {
  position: number;
  sentAt: number;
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

/** Storage that dies has written down by then what it acknowledged longer ago than this. */
const SETTLED_MS = 60_000;

/** Where pieces wait, in the order in which they were recorded, and stay a while after blob storage has them. */
interface Shelf {
  /** Also begins the meeting's progress, by which a later page finds the piece. */
  add(piece: Piece, teamId: string): Promise<unknown>;
  list(meetingId: string, most?: number): Promise<Piece[]>;
  listSent(meetingId: string): Promise<SentPiece[]>;
  progress(meetingId: string): Promise<Progress | undefined>;
  /** Writes progress down and puts the sent pieces aside, both or neither. Those of long ago are forgotten. */
  update(progress: Progress, sent: SentPiece[]): Promise<unknown>;
  /** Has sent pieces wait again, each in its old place. */
  takeBack(lost: SentPiece[]): Promise<unknown>;
  /** Forgets all sound of a meeting, or only what was sent. */
  clear(meetingId: string, isOnlySent?: boolean): Promise<unknown>;
  unfinished(): Promise<Progress[]>;
}

interface Schema extends DBSchema {
  pieces: { key: number; value: Piece; indexes: { meetingId: string } };
  sent: { key: number; value: SentPiece; indexes: { meetingId: string } };
  progress: { key: string; value: Progress };
}

/** The browser's database: what lies here outlives the page, and a browser or computer that dies. */
async function openDatabaseShelf(): Promise<Shelf> {
  const database = await openDB<Schema>('recordings', 2, {
    upgrade(changed) {
      if (!changed.objectStoreNames.contains('pieces')) {
        changed
          .createObjectStore('pieces', { keyPath: 'number', autoIncrement: true })
          .createIndex('meetingId', 'meetingId');
        changed.createObjectStore('progress', { keyPath: 'meetingId' });
      }
      changed.createObjectStore('sent', { keyPath: 'number' }).createIndex('meetingId', 'meetingId');
    },
  });
  const begin = () => {
    const change = database.transaction(['pieces', 'sent', 'progress'], 'readwrite', {
      durability: 'strict',
    });
    const [pieces, sent, progress] = [
      change.objectStore('pieces'),
      change.objectStore('sent'),
      change.objectStore('progress'),
    ];
    return { pieces, sent, progress, done: change.done };
  };
  return {
    async add(piece, teamId) {
      const { pieces, progress, done } = begin();
      void pieces.add(piece);
      const { meetingId } = piece;
      if (!(await progress.getKey(meetingId)))
        void progress.put({ meetingId, teamId, changedAt: Date.now() });
      await done;
    },
    list: (meetingId, most) => database.getAllFromIndex('pieces', 'meetingId', meetingId, most),
    listSent: (meetingId) => database.getAllFromIndex('sent', 'meetingId', meetingId),
    progress: (meetingId) => database.get('progress', meetingId),
    async update(entry, placed) {
      const { pieces, sent, progress, done } = begin();
      void progress.put(entry);
      for (const piece of placed) {
        void pieces.delete(piece.number ?? 0);
        void sent.put(piece);
      }
      let oldest = await sent.index('meetingId').openCursor(entry.meetingId);
      while (oldest && oldest.value.sentAt < Date.now() - SETTLED_MS) {
        void oldest.delete();
        oldest = await oldest.continue();
      }
      await done;
    },
    async takeBack(lost) {
      const { pieces, sent, done } = begin();
      for (const { position, sentAt, ...piece } of lost) {
        void pieces.put(piece);
        void sent.delete(piece.number ?? 0);
      }
      await done;
    },
    async clear(meetingId, isOnlySent = false) {
      const { pieces, sent, done } = begin();
      for (const store of isOnlySent ? [sent] : [pieces, sent]) {
        for (const number of await store.index('meetingId').getAllKeys(meetingId)) void store.delete(number);
      }
      await done;
    },
    async unfinished() {
      const waiting: Progress[] = [];
      for (const progress of await database.getAll('progress')) {
        const { meetingId } = progress;
        const pieces = await database.countFromIndex('pieces', 'meetingId', meetingId);
        const sent = await database.countFromIndex('sent', 'meetingId', meetingId);
        if (pieces + sent > 0 || progress.isUnreported) waiting.push(progress);
      }
      return waiting;
    },
  };
}

/** Takes over where the browser has no database for us, or no room in it. */
function memoryShelf(pieces: Piece[] = [], sent: SentPiece[] = [], known: Progress[] = []): Shelf {
  const progress = new Map(known.map((entry) => [entry.meetingId, entry]));
  let count = Math.max(0, ...pieces.map(({ number = 0 }) => number));
  return {
    async add(piece, teamId) {
      pieces.push({ ...piece, number: ++count });
      const { meetingId } = piece;
      if (!progress.has(meetingId)) progress.set(meetingId, { meetingId, teamId, changedAt: Date.now() });
    },
    list: async (meetingId, most) => pieces.filter((piece) => piece.meetingId === meetingId).slice(0, most),
    listSent: async (meetingId) => sent.filter((piece) => piece.meetingId === meetingId),
    progress: async (meetingId) => progress.get(meetingId),
    async update(entry, placed) {
      progress.set(entry.meetingId, entry);
      pieces = pieces.filter(({ number }) => !placed.some((piece) => piece.number === number));
      sent = [...sent, ...placed].filter(({ sentAt }) => sentAt >= Date.now() - SETTLED_MS);
    },
    async takeBack(lost) {
      sent = sent.filter((piece) => !lost.includes(piece));
      pieces = [...lost, ...pieces];
    },
    async clear(meetingId, isOnlySent = false) {
      pieces = pieces.filter((piece) => isOnlySent || piece.meetingId !== meetingId);
      sent = sent.filter((piece) => piece.meetingId !== meetingId);
    },
    unfinished: async () => [],
  };
}

/** A database that doesn't open, as some browsers' do at times, keeps no sound from being sent. */
const LONGEST_OPENING_MS = 3000;

let shelf = new Promise<Shelf>((resolve, reject) => {
  openDatabaseShelf().then(resolve, reject);
  setTimeout(() => reject(new Error('The database does not open')), LONGEST_OPENING_MS);
}).catch((error) => {
  Logger.warn('Recordings are kept in memory only:', error);
  return memoryShelf();
});

async function keep(piece: Piece, teamId: string): Promise<void> {
  const current = await shelf;
  try {
    await current.add(piece, teamId);
  } catch (error) {
    Logger.warn('Recordings are kept in memory from now on:', error);
    const { meetingId } = piece;
    // A database that is gone altogether tells nothing of what it holds; that is sent by a later page.
    const stored = await current.list(meetingId).catch(() => []);
    const sent = await current.listSent(meetingId).catch(() => []);
    const progress = await current.progress(meetingId).catch(() => undefined);
    const inMemory = memoryShelf(stored, sent, progress && [progress]);
    await inMemory.add(piece, teamId);
    shelf = Promise.resolve(inMemory);
    // Left there, the next page would send them a second time.
    await current.clear(meetingId).catch(Logger.warn);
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

export async function saveProgress(
  progress: Omit<Progress, 'changedAt'>,
  sent: SentPiece[] = [],
): Promise<void> {
  await (await shelf).update({ ...progress, changedAt: Date.now() }, sent);
}

/** What storage has acknowledged and may still lose, in its order there. */
export async function listSentPieces(meetingId: string): Promise<SentPiece[]> {
  const sent = await (await shelf).listSent(meetingId);
  return sent.sort((a, b) => a.position - b.position);
}

/** Has sent pieces that storage has lost wait again. */
export async function takeBack(lost: SentPiece[]): Promise<void> {
  await (await shelf).takeBack(lost);
}

/** For when the service has worked on what was sent, and discarded it. */
export async function forgetSent(meetingId: string): Promise<void> {
  await (await shelf).clear(meetingId, true);
}

/** The meetings of which sound still lies here or just arrived, as a page that was closed or reloaded leaves them. */
export async function listUnsent(): Promise<Progress[]> {
  const current = await shelf;
  const unfinished = await current.unfinished();
  const isOld = ({ changedAt }: Progress) => Date.now() - changedAt > KEPT_MS;
  for (const { meetingId } of unfinished.filter(isOld)) await current.clear(meetingId);
  return unfinished.filter((progress) => !isOld(progress));
}
