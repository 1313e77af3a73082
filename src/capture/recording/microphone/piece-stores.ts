import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

/** Piece of recorded sound, about a second long. */
export interface Piece {
  /** Number in the order of recording, given by the store. */
  number?: number;
  meetingId: string;
  /** Run of the recorder to which the piece belongs, and the beginning of that run's file. */
  run: string;
  head: ArrayBuffer;
  data: ArrayBuffer;
}

/** Progress of a meeting's recording in blob storage. */
export interface Progress {
  meetingId: string;
  teamId: string;
  /** Length of the blob before the next append, and the run with which it ends; unknown before the first. */
  position?: number;
  run?: string;
  /** Number of pieces in an append under way. It may have arrived although its answer was lost. */
  sending?: number;
  /** Whether the service must still be asked if the meeting had ended before all of this arrived. */
  isUnreported?: boolean;
  changedAt: number;
}

/** Store of a meeting's pieces, in the order of recording, until blob storage has them. */
export interface PieceStore {
  /** Adds a piece, and the meeting's progress if it is the first, so that a later page finds it. */
  add(piece: Piece, teamId: string): Promise<unknown>;
  list(most?: number): Promise<Piece[]>;
  readProgress(): Promise<Progress | undefined>;
  /** Saves the progress and forgets pieces that were sent, both or neither. */
  update(progress: Progress, sent: Piece[]): Promise<unknown>;
  clear(): Promise<unknown>;
}

/** Store in memory, for browsers without a database or without room in it. */
export class MemoryStore implements PieceStore {
  pieces: Piece[] = [];
  progress?: Progress;
  #lastNumber = 0;

  /** Starts with the content of another store, as far as that could be read. */
  constructor(pieces: Piece[] = [], progress?: Progress) {
    this.pieces = pieces;
    this.progress = progress;
    this.#lastNumber = pieces.at(-1)?.number ?? 0;
  }

  async add(piece: Piece, teamId: string): Promise<void> {
    this.pieces.push({ ...piece, number: ++this.#lastNumber });
    this.progress ??= { meetingId: piece.meetingId, teamId, changedAt: Date.now() };
  }

  async list(most?: number): Promise<Piece[]> {
    return this.pieces.slice(0, most);
  }

  async readProgress(): Promise<Progress | undefined> {
    return this.progress;
  }

  async update(progress: Progress, sent: Piece[]): Promise<void> {
    this.progress = progress;
    this.pieces = this.pieces.filter(({ number }) => !sent.some((piece) => piece.number === number));
  }

  async clear(): Promise<void> {
    this.pieces = [];
  }
}

interface Schema extends DBSchema {
  pieces: { key: number; value: Piece; indexes: { meetingId: string } };
  progress: { key: string; value: Progress };
}

export type PieceDatabase = IDBPDatabase<Schema>;

export async function openDatabase(): Promise<PieceDatabase> {
  // A higher version would have to wait until all pages from before an update are closed.
  return openDB<Schema>('recordings', 2, {
    upgrade(changed) {
      if (changed.objectStoreNames.contains('pieces')) return;
      changed
        .createObjectStore('pieces', { keyPath: 'number', autoIncrement: true })
        .createIndex('meetingId', 'meetingId');
      changed.createObjectStore('progress', { keyPath: 'meetingId' });
    },
  });
}

/** Store in the browser's database. It outlives the page, and a crash of the browser or computer. */
export class DatabaseStore implements PieceStore {
  readonly #database: PieceDatabase;
  readonly #meetingId: string;

  constructor(database: PieceDatabase, meetingId: string) {
    this.#database = database;
    this.#meetingId = meetingId;
  }

  #begin() {
    const change = this.#database.transaction(['pieces', 'progress'], 'readwrite', {
      durability: 'strict',
    });
    return {
      pieces: change.objectStore('pieces'),
      progress: change.objectStore('progress'),
      done: change.done,
    };
  }

  async add(piece: Piece, teamId: string): Promise<void> {
    const { pieces, progress, done } = this.#begin();
    void pieces.add(piece);
    const meetingId = this.#meetingId;
    if (!(await progress.getKey(meetingId))) void progress.put({ meetingId, teamId, changedAt: Date.now() });
    await done;
  }

  list(most?: number): Promise<Piece[]> {
    return this.#database.getAllFromIndex('pieces', 'meetingId', this.#meetingId, most);
  }

  readProgress(): Promise<Progress | undefined> {
    return this.#database.get('progress', this.#meetingId);
  }

  async update(entry: Progress, sent: Piece[]): Promise<void> {
    const { pieces, progress, done } = this.#begin();
    void progress.put(entry);
    for (const { number = 0 } of sent) void pieces.delete(number);
    await done;
  }

  async clear(): Promise<void> {
    const { pieces, done } = this.#begin();
    const numbers = await pieces.index('meetingId').getAllKeys(this.#meetingId);
    for (const number of numbers) void pieces.delete(number);
    await done;
  }

  /** Adds the content of a store in memory behind the pieces of earlier pages: all of it or nothing. */
  async takeIn(memory: MemoryStore): Promise<void> {
    if (!memory.progress) return;
    const { pieces, progress, done } = this.#begin();
    const hasOlder = (await pieces.index('meetingId').getKey(this.#meetingId)) !== undefined;
    // An interrupted append held the very first pieces, so its progress stays with them.
    const older = hasOlder ? await progress.get(this.#meetingId) : undefined;
    const isUnreported = older?.isUnreported || memory.progress.isUnreported;
    void progress.put({ ...(older ?? memory.progress), isUnreported });
    for (const { number: _, ...piece } of memory.pieces) void pieces.add(piece);
    await done;
  }
}

/** Progress of all meetings with sound that lies in the database, or of which the service doesn't know yet. */
export async function listUnfinished(database: PieceDatabase): Promise<Progress[]> {
  const unfinished: Progress[] = [];
  for (const progress of await database.getAll('progress')) {
    const { meetingId } = progress;
    const pieces = await database.countFromIndex('pieces', 'meetingId', meetingId);
    if (pieces > 0 || progress.isUnreported) unfinished.push(progress);
  }
  return unfinished;
}
