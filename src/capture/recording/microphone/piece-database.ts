import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

/** Piece of recorded sound, about a second long. */
export interface Piece {
  /** Number in the order of recording, given by the database. */
  number?: number;
  meetingId: string;
  /** Run of the recorder to which the piece belongs, and the beginning of that run's file. */
  run: string;
  head: ArrayBuffer;
  /** Bytes of sound before it in its run. Pieces that a page from before an update has left don't tell them. */
  start?: number;
  data: ArrayBuffer;
}

/** Progress of a meeting's recording in blob storage. How far each run is, its file there tells. */
export interface Progress {
  meetingId: string;
  teamId: string;
  /**
   * Length of the one blob to which pages from before an update append, before their next append, and the run with which it
   * ends.
   */
  position?: number;
  run?: string;
  /** Whether the service must still be asked if the meeting had ended before all of this arrived. */
  isUnreported?: boolean;
  /** Day, as `countDays` counts, on which a page found this left here. Nothing was sent since. */
  leftOn?: number;
}

interface Schema extends DBSchema {
  pieces: { key: number; value: Piece; indexes: { meetingId: string } };
  progress: { key: string; value: Progress };
}

/** The browser's database of recordings. It outlives the page, and a crash of the browser or computer. */
export type PieceDatabase = IDBPDatabase<Schema>;

/** Opens the database. The browser closes it by itself on a full disk, and is then to be asked again. */
export async function openDatabase(onClosed: () => void): Promise<PieceDatabase> {
  // A higher version would have to wait until all pages from before an update are closed.
  return openDB<Schema>('recordings', 2, {
    terminated: onClosed,
    upgrade(changed) {
      if (changed.objectStoreNames.contains('pieces')) return;
      changed
        .createObjectStore('pieces', { keyPath: 'number', autoIncrement: true })
        .createIndex('meetingId', 'meetingId');
      changed.createObjectStore('progress', { keyPath: 'meetingId' });
    },
  });
}

function begin(database: PieceDatabase) {
  const change = database.transaction(['pieces', 'progress'], 'readwrite', { durability: 'strict' });
  // Whoever is told by a failed request doesn't wait for the end.
  change.done.catch(() => {});
  return {
    pieces: change.objectStore('pieces'),
    progress: change.objectStore('progress'),
    done: change.done,
  };
}

/** What a page knows of a meeting's sound. */
export interface Known {
  teamId: string;
  meetingId: string;
  /** Pieces that this page has recorded and storage doesn't have yet. They have numbers where the database has them, too. */
  pieces: Piece[];
  /** Numbers of pieces that storage has and that may still lie in the database. */
  sent: number[];
  progress?: Progress;
  /** Whether the database lacks the progress. */
  isProgressNew: boolean;
  /** Whether the database couldn't be used since it was last brought up to this. */
  isApart: boolean;
}

/** Brings the database up to what a page knows: all of it or nothing. */
export async function store(database: PieceDatabase, known: Known): Promise<void> {
  const { teamId, meetingId } = known;
  const { pieces, progress, done } = begin(database);
  const before = await progress.get(meetingId);
  // A later page finds the sound by this.
  if (known.isProgressNew || !before) void progress.put({ ...before, teamId, meetingId, ...known.progress });
  // Without any progress, the database is new or was emptied, and its numbers are others.
  for (const number of before ? known.sent : []) void pieces.delete(number);
  const missing = known.pieces.filter(({ number }) => number === undefined || !before);
  const adding = missing.map(({ number: _, ...piece }) => pieces.add(piece));
  const [numbers] = await Promise.all([Promise.all(adding), done]);
  for (const [index, piece] of missing.entries()) piece.number = numbers[index];
}

export async function read(database: PieceDatabase, meetingId: string, most: number) {
  const [pieces, progress] = await Promise.all([
    database.getAllFromIndex('pieces', 'meetingId', meetingId, most),
    database.get('progress', meetingId),
  ]);
  return { pieces, progress };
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

/** Notes that sound was found left here, whatever another page has sent of it meanwhile. */
export async function noteLeft(database: PieceDatabase, meetingId: string, leftOn: number): Promise<void> {
  const { progress, done } = begin(database);
  const latest = await progress.get(meetingId);
  if (latest) void progress.put({ ...latest, leftOn });
  await done;
}

/** Deletes a meeting's sound, whether or not storage has it. */
export async function clear(database: PieceDatabase, meetingId: string): Promise<void> {
  const { pieces, done } = begin(database);
  const numbers = await pieces.index('meetingId').getAllKeys(meetingId);
  for (const number of numbers) void pieces.delete(number);
  await done;
}
