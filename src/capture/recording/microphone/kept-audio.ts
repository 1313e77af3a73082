import { countDays, type PassedDays } from '../../../core/count-days.ts';
import { beginWorkHere } from '../../../core/ongoing-work.ts';
import { getLocalStorage, setLocalStorage } from '../../../ui/local-storage.ts';
import { Logger } from '../../../ui/logger.ts';
import { whileNeeded } from '../../../ui/typed-text/page-guard.ts';
import {
  clear,
  type Known,
  listUnfinished,
  noteLeft,
  openDatabase,
  type Piece,
  type PieceDatabase,
  type Progress,
  read,
  store,
} from './piece-database.ts';

/*
 * The life of a piece of sound:
 * 1. recorded: the recorder hands it to `keepRun`, which keeps it in the window and stores it in the browser's database,
 * 2. waiting: until `nextPieces` chooses it for an append,
 * 3. sent: blob storage has it on its disk, and it is forgotten here,
 * 4. reported: nothing waits any more, and the service was asked to add it if the meeting had ended before.
 *
 * The database decides what waits, since all tabs share it. What it has no room for, or can't give back, stays in the window,
 * which asks before it is closed.
 */

/** What this page knows of the meetings that it records or sends. */
const meetings = new Map<string, Known>();

let database: PieceDatabase | undefined;
let opening: Promise<void> | undefined;
/** Why there is no database now. */
let problem: unknown = new Error('The database takes long to open.');

/** Longest wait for the database. Sound is kept in the window then, and stored once the database is open. */
const LONGEST_OPENING_MS = 3000;

function forgetDatabase(): void {
  database = undefined;
  problem = new Error('The browser has closed the database.');
  // It may have been emptied, too.
  for (const known of meetings.values()) known.isApart = true;
}

/** Begins to open the database, also after the browser has closed it, and waits a moment for that. */
async function open(): Promise<void> {
  if (database || opening) return;
  const isOpen = openDatabase(forgetDatabase).then(
    (opened) => {
      database = opened;
    },
    (error) => {
      problem = error;
    },
  );
  opening = isOpen.finally(() => {
    opening = undefined;
  });
  await Promise.race([opening, new Promise((resolve) => setTimeout(resolve, LONGEST_OPENING_MS))]);
}

let lastUse: Promise<unknown> = open();

/** Runs one use of the database at a time, since it may be closed and opened again meanwhile. */
function inTurn<Result>(use: () => Promise<Result>): Promise<Result> {
  const result = lastUse.then(use);
  lastUse = result.catch(() => {});
  return result;
}

function knownOf(teamId: string, meetingId: string): Known {
  const known = meetings.get(meetingId) ?? {
    teamId,
    meetingId,
    pieces: [],
    sent: [],
    isProgressNew: false,
    isApart: false,
  };
  meetings.set(meetingId, known);
  return known;
}

const isNumberless = ({ number }: Piece) => number === undefined;

/** Whether this window alone has some sound of a meeting, since the browser's database can't take it. */
export function isOnlyHere(meetingId: string): boolean {
  const known = meetings.get(meetingId);
  return Boolean(known?.isApart && known.pieces.some(isNumberless));
}

/** Has closing the window ask first, also after the recording. */
const keepPage = whileNeeded(beginWorkHere);

let isTold = false;

/** Stores what the database lacks of a meeting. Returns the database, unless it can't be used now. */
async function storeAll(known: Known): Promise<PieceDatabase | undefined> {
  try {
    await open();
    if (!database) throw problem;
    const isNew = known.isApart || known.isProgressNew || known.pieces.some(isNumberless);
    if (isNew) await store(database, known);
    Object.assign(known, { sent: [], isProgressNew: false, isApart: false });
    isTold = false;
    return database;
  } catch (error) {
    // It is tried again each second.
    if (!isTold) Logger.warn('Recordings are kept in the window only:', error);
    isTold = true;
    known.isApart = true;
    return undefined;
  } finally {
    keepPage([...meetings.keys()].some(isOnlyHere));
  }
}

const keep = (piece: Piece, teamId: string): Promise<unknown> => {
  const known = knownOf(teamId, piece.meetingId);
  // One write stores all that has come while the disk was busy. Written one by one, ever more would wait in the window.
  known.pieces.push(piece);
  return inTurn(() => storeAll(known));
};

/** Largest append that blob storage takes, in bytes. */
const LARGEST_APPEND = 3 * 1024 * 1024;
const MOST_PIECES = 200;
const KEPT_DAYS = 30;

/** Most bytes of a file's head. */
const LONGEST_HEAD = 4096;

/**
 * Position at which a file's head ends and its sound begins: WebM's first cluster or MP4's first fragment. A microphone that is
 * slow to begin has no sound in its first piece.
 */
function findSound(file: ArrayBuffer): number {
  const text = new TextDecoder('latin1').decode(file.slice(0, LONGEST_HEAD));
  const starts = [text.indexOf('\x1fC\xb6u'), text.indexOf('moof') - 4].filter((start) => start >= 0);
  return starts[0] ?? (file.byteLength < LONGEST_HEAD ? file.byteLength : 0);
}

/** Returns the function that keeps the sound of a recorder's run until blob storage has it. */
export function keepRun(teamId: string, meetingId: string, run: string): (audio: Blob) => Promise<void> {
  let head: ArrayBuffer | undefined;
  let size = 0;
  let lastRead: Promise<unknown> = Promise.resolve();

  const readAll = async (audio: Blob) => {
    const kept: Promise<unknown>[] = [];
    // After a sleep the browser hands out minutes at once, more than one append takes.
    for (let start = 0; start < audio.size; start += LARGEST_APPEND) {
      const bytes = await audio.slice(start, start + LARGEST_APPEND).arrayBuffer();
      const soundStart = head ? 0 : findSound(bytes);
      head ??= bytes.slice(0, soundStart);
      const piece = { meetingId, run, head, start: size, data: bytes.slice(soundStart) };
      size += piece.data.byteLength;
      kept.push(keep(piece, teamId));
    }
    return { kept };
  };
  return async (audio) => {
    const reading = lastRead.then(() => readAll(audio));
    // A piece that can't be read doesn't hold up the next.
    lastRead = reading.catch(() => {});
    await Promise.all((await reading).kept);
  };
}

interface NextPieces {
  pieces: Piece[];
  progress?: Progress;
}

/** What waits of a meeting, from its beginning, and how far its upload is. */
async function readWaiting(known: Known): Promise<Piece[]> {
  const stored = await storeAll(known);
  try {
    if (!stored) return known.pieces;
    const { pieces, progress } = await read(stored, known.meetingId, MOST_PIECES);
    known.progress = progress;
    // Another tab may have sent some.
    const first = pieces[0]?.number ?? Number.POSITIVE_INFINITY;
    known.pieces = known.pieces.filter(({ number = first }) => number >= first);
    return pieces;
  } catch (error) {
    // It stays there, for a later page to send.
    Logger.warn('Earlier sound can’t be read:', error);
    return known.pieces;
  }
}

/** Pieces of the next append: as many of one run as fit. */
export const nextPieces = (teamId: string, meetingId: string): Promise<NextPieces> =>
  inTurn(async () => {
    const known = knownOf(teamId, meetingId);
    const waiting = await readWaiting(known);
    const { progress } = known;
    // Two tabs may record the same meeting; each is a run of its own.
    const ofOneRun = waiting.filter(({ run }) => run === waiting[0]?.run).slice(0, MOST_PIECES);
    let size = 0;
    const tooMany = ofOneRun.findIndex(({ data }) => {
      size += data.byteLength;
      return size > LARGEST_APPEND;
    });
    return { pieces: tooMany < 0 ? ofOneRun : ofOneRun.slice(0, tooMany), progress };
  });

export const saveProgress = (progress: Progress, sent: Piece[] = []): Promise<void> =>
  inTurn(async () => {
    const known = knownOf(progress.teamId, progress.meetingId);
    const numbers = sent.flatMap(({ number }) => number ?? []);
    known.progress = { ...known.progress, ...progress, ...(sent.length > 0 && { leftOn: undefined }) };
    known.isProgressNew = true;
    known.sent.push(...numbers);
    known.pieces = known.pieces.filter(
      (piece) => !sent.includes(piece) && !numbers.includes(piece.number ?? Number.NaN),
    );
    await storeAll(known);
  });

/** Days that have passed on this computer, of which those count that a page was opened on. */
function countToday(): number {
  const passed = countDays(getLocalStorage<PassedDays>('passed-days'));
  setLocalStorage('passed-days', passed);
  return passed.days;
}

/** Progress of the meetings whose sound an earlier page has left here. */
export async function listUnsent(): Promise<Progress[]> {
  await opening;
  return inTurn(async () => {
    if (!database) return [];
    const today = countToday();
    const unsent: Progress[] = [];
    for (const progress of await listUnfinished(database)) {
      const { meetingId, leftOn } = progress;
      if (leftOn !== undefined && today - leftOn > KEPT_DAYS) {
        await clear(database, meetingId);
        continue;
      }
      if (leftOn === undefined) await noteLeft(database, meetingId, today);
      unsent.push(progress);
    }
    return unsent;
  });
}
