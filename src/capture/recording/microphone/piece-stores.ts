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

/** A piece that blob storage has acknowledged, and where its data begins there. */
export interface SentPiece extends Piece {
  position: number;
  sentAt: number;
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

/** Store of a meeting's pieces, in the order of recording. They stay a while after blob storage has them. */
export interface PieceStore {
  /** Adds a piece, and the meeting's progress if it is the first, so that a later page finds it. */
  add(piece: Piece, teamId: string): Promise<unknown>;
  list(most?: number): Promise<Piece[]>;
  listSent(): Promise<SentPiece[]>;
  readProgress(): Promise<Progress | undefined>;
  /** Saves the progress and marks pieces as sent, both or neither. Pieces that were sent long ago are forgotten. */
  update(progress: Progress, sent: SentPiece[]): Promise<unknown>;
  /** Lets sent pieces wait again, each in its old place. */
  takeBack(lost: SentPiece[]): Promise<unknown>;
  /** Forgets all sound, or only what was sent. */
  clear(isOnlySent?: boolean): Promise<unknown>;
}

/** Time after which blob storage has surely written an acknowledged piece to disk. */
const SETTLED_MS = 60_000;

/** Store in memory, for browsers without a database or without room in it. */
export class MemoryStore implements PieceStore {
  pieces: Piece[] = [];
  sent: SentPiece[] = [];
  progress?: Progress;
  #lastNumber = 0;

  /** Starts with the content of another store, as far as that could be read. */
  constructor(pieces: Piece[] = [], sent: SentPiece[] = [], progress?: Progress) {
    this.pieces = pieces;
    this.sent = sent;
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

  async listSent(): Promise<SentPiece[]> {
    return [...this.sent];
  }

  async readProgress(): Promise<Progress | undefined> {
    return this.progress;
  }

  async update(progress: Progress, placed: SentPiece[]): Promise<void> {
    this.progress = progress;
    this.pieces = this.pieces.filter(({ number }) => !placed.some((piece) => piece.number === number));
    this.sent = [...this.sent, ...placed].filter(({ sentAt }) => sentAt >= Date.now() - SETTLED_MS);
  }

  async takeBack(lost: SentPiece[]): Promise<void> {
    this.sent = this.sent.filter((piece) => !lost.includes(piece));
    this.pieces = [...lost, ...this.pieces];
  }

  async clear(isOnlySent = false): Promise<void> {
    if (!isOnlySent) this.pieces = [];
    this.sent = [];
  }
}

interface Schema extends DBSchema {
  pieces: { key: number; value: Piece; indexes: { meetingId: string } };
  sent: { key: number; value: SentPiece; indexes: { meetingId: string } };
  progress: { key: string; value: Progress };
}

export type PieceDatabase = IDBPDatabase<Schema>;

export async function openDatabase(): Promise<PieceDatabase> {
  return openDB<Schema>('recordings', 2, {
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
    const change = this.#database.transaction(['pieces', 'sent', 'progress'], 'readwrite', {
      durability: 'strict',
    });
    return {
      pieces: change.objectStore('pieces'),
      sent: change.objectStore('sent'),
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

  listSent(): Promise<SentPiece[]> {
    return this.#database.getAllFromIndex('sent', 'meetingId', this.#meetingId);
  }

  readProgress(): Promise<Progress | undefined> {
    return this.#database.get('progress', this.#meetingId);
  }

  async update(entry: Progress, placed: SentPiece[]): Promise<void> {
    const { pieces, sent, progress, done } = this.#begin();
    void progress.put(entry);
    for (const piece of placed) {
      void pieces.delete(piece.number ?? 0);
      void sent.put(piece);
    }
    let oldest = await sent.index('meetingId').openCursor(this.#meetingId);
    while (oldest && oldest.value.sentAt < Date.now() - SETTLED_MS) {
      void oldest.delete();
      oldest = await oldest.continue();
    }
    await done;
  }

  async takeBack(lost: SentPiece[]): Promise<void> {
    const { pieces, sent, done } = this.#begin();
    for (const { position, sentAt, ...piece } of lost) {
      void pieces.put(piece);
      void sent.delete(piece.number ?? 0);
    }
    await done;
  }

  async clear(isOnlySent = false): Promise<void> {
    const { pieces, sent, done } = this.#begin();
    for (const store of isOnlySent ? [sent] : [pieces, sent]) {
      const numbers = await store.index('meetingId').getAllKeys(this.#meetingId);
      for (const number of numbers) void store.delete(number);
    }
    await done;
  }

  /** Adds the content of a store in memory behind the pieces of earlier pages: all of it or nothing. */
  async takeIn(memory: MemoryStore): Promise<void> {
    if (!memory.progress) return;
    const { pieces, sent, progress, done } = this.#begin();
    const hasOlder = (await pieces.index('meetingId').getKey(this.#meetingId)) !== undefined;
    // An interrupted append held the very first pieces, so its progress stays with them.
    const older = hasOlder ? await progress.get(this.#meetingId) : undefined;
    const isUnreported = older?.isUnreported || memory.progress.isUnreported;
    void progress.put({ ...(older ?? memory.progress), isUnreported });
    for (const { number: _, ...piece } of memory.sent) {
      // Waiting and sent pieces are numbered together.
      const number = await pieces.add(piece);
      void pieces.delete(number);
      void sent.add({ ...piece, number });
    }
    for (const { number: _, ...piece } of memory.pieces) void pieces.add(piece);
    await done;
  }
}

/** Progress of all meetings with sound that lies in the database or has just been sent. */
export async function listUnfinished(database: PieceDatabase): Promise<Progress[]> {
  const unfinished: Progress[] = [];
  for (const progress of await database.getAll('progress')) {
    const { meetingId } = progress;
    const pieces = await database.countFromIndex('pieces', 'meetingId', meetingId);
    const sent = await database.countFromIndex('sent', 'meetingId', meetingId);
    if (pieces + sent > 0 || progress.isUnreported) unfinished.push(progress);
  }
  return unfinished;
}
