// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import type { Known, Piece, Progress } from './piece-database.ts';

/** The browser's database, as far as recordings use it. It outlives pages. */
const disk = {
  pieces: [] as Piece[],
  progress: new Map<string, Progress>(),
  last: 0,
  isFull: false,
  isFree: Promise.resolve(),
  writes: 0,
};
/** Has the browser close the database, as Chromium does once it finds no room. */
let close = () => {};

// The fake keeps its state in `disk`, outside the module, so a page opened later finds what an
// earlier one stored.
vi.mock('./piece-database.ts', () => ({
  openDatabase: async (onClosed: () => void) => {
    if (disk.isFull) throw new Error('QuotaExceededError');
    close = onClosed;
    return {};
  },
  store: async (_: object, { meetingId, teamId, pieces, sent, progress }: Known) => {
    if (disk.isFull) {
      // The page's `forgetDatabase` runs before the failure arrives, so its next attempt has to
      // open the database again, which fails too while the disk is full.
      close();
      throw new Error('UnknownError');
    }
    disk.writes++;
    disk.progress.set(meetingId, progress ?? disk.progress.get(meetingId) ?? { meetingId, teamId });
    disk.pieces = disk.pieces.filter(({ number }) => !sent.includes(number!));
    for (const piece of pieces.filter(({ number }) => number === undefined)) {
      // The number is set on the page's own object, since `isOnlyHere` counts pieces without one;
      // the disk gets a copy.
      piece.number = ++disk.last;
      disk.pieces.push({ ...piece });
    }
    // Waiting comes after the changes, so a test can hold a write open while more sound arrives.
    await disk.isFree;
  },
  read: async (_: object, id: string) => ({
    pieces: disk.pieces.filter(({ meetingId }) => meetingId === id),
    progress: disk.progress.get(id),
  }),
  listUnfinished: async () => [...disk.progress.values()],
  noteLeft: async (_: object, meetingId: string, leftOn: number) =>
    disk.progress.set(meetingId, { ...disk.progress.get(meetingId)!, leftOn }),
  clear: async (_: object, id: string) => {
    disk.pieces = disk.pieces.filter(({ meetingId }) => meetingId !== id);
    disk.progress.delete(id);
  },
}));
vi.spyOn(console, 'warn').mockReturnValue();

beforeEach(() => {
  // `last` runs on across tests, so they may compare order but not fixed numbers.
  Object.assign(disk, { pieces: [], progress: new Map(), isFull: false });
  localStorage.clear();
});

/** Opens another page. */
async function openPage() {
  // Evaluates the module anew, with no known meetings and no open database, while `disk` and
  // `localStorage` stay as after a reload.
  vi.resetModules();
  return import('./kept-audio.ts');
}

const textOf = (pieces: Piece[]) => pieces.map(({ data }) => new TextDecoder().decode(data)).join('');

/** Whether the browser asks before it closes the page. */
const asksFirst = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));

it('keeps the order of what is recorded while the disk is full, and asks before the window takes it away', async () => {
  const page = await openPage();
  const keep = page.keepRun('team', 'meeting', 'run');
  const record = async (text: string) => {
    for (const letter of text) await keep(new Blob([letter]));
  };
  // The microphone is slow to begin.
  await keep(new Blob(['(head)']));
  await record('ab');
  expect([page.isOnlyHere('meeting'), asksFirst()]).toEqual([false, false]);
  disk.isFull = true;
  await record('cd');
  expect([page.isOnlyHere('meeting'), asksFirst()]).toEqual([true, true]);

  // Storage may have room all the same.
  const { pieces } = await page.nextPieces('team', 'meeting');
  // "(head)" is missing because `findSound` sees no sound in those six bytes and takes them all as
  // head, which leaves the first piece empty.
  expect(textOf(pieces)).toBe('abcd');
  // The first two pieces are the empty one and "a", so one byte counts as sent. The disk is still
  // full, so their numbers wait in `sent` until a write succeeds.
  await page.saveProgress({ teamId: 'team', meetingId: 'meeting', position: 1 }, pieces.slice(0, 2));
  await record('e');
  disk.isFull = false;
  // This one write adds "c" to "f" in order, deletes the two sent pieces and stores the position.
  await record('f');
  expect([page.isOnlyHere('meeting'), asksFirst()]).toEqual([false, false]);

  const next = await (await openPage()).nextPieces('team', 'meeting');
  expect(textOf(next.pieces)).toBe('bcdef');
  expect(next.progress?.position).toBe(1);
});

it('writes at once what has come while the disk was busy', async () => {
  const page = await openPage();
  const keep = page.keepRun('team', 'meeting', 'run');
  await keep(new Blob(['(head)']));
  const { promise, resolve } = Promise.withResolvers<void>();
  Object.assign(disk, { isFree: promise, writes: 0 });
  const kept = Promise.all(['a', 'b', 'c', 'd'].map((letter) => keep(new Blob([letter]))));
  await vi.waitFor(() => expect(disk.writes).toBe(1));
  // Lets "b", "c" and "d" be read and queued behind the held write. The second write then takes
  // all three, and the remaining turns find nothing new.
  await new Promise((next) => setTimeout(next));
  resolve();
  await kept;
  expect([textOf(disk.pieces), disk.writes]).toEqual(['abcd', 2]);
});

it('deletes what nobody could send once a month has passed, whatever the clock says', async () => {
  // Only the date is faked, since opening the database relies on a real `setTimeout`.
  vi.useFakeTimers({ toFake: ['Date'] });
  const openOn = async (day: number) => {
    vi.setSystemTime((20_000 + day) * 86_400_000);
    return (await (await openPage()).listUnsent()).length;
  };
  vi.setSystemTime(20_000 * 86_400_000);
  await (await openPage()).keepRun('team', 'meeting', 'run')(new Blob(['a']));
  expect([await openOn(0), await openOn(400), await openOn(1), await openOn(-3000)]).toEqual([1, 1, 1, 1]);
  const left = [];
  for (let day = 1; day <= 33; day++) left.push(await openOn(day));
  vi.useRealTimers();
  // Index 29 is day 30, so the sound must still be listed on days 1 to 29. If it were never
  // deleted, `indexOf` would give -1 and fail here too.
  expect(left.indexOf(0)).toBeGreaterThanOrEqual(29);
  expect(disk.pieces).toEqual([]);
});
