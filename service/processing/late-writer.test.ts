/*
 * Runs two writers over one in-memory store on a fake clock: one for texts that haven't failed
 * yet, the other for those that have. `addDue` makes a meeting that lacks a text, and a text
 * counts as written once its entry in `dueTexts` is gone. The tests move the clock, then look at
 * the calls of the mocks or at what is still due.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { ModelFailure } from '../models/model-server.ts';
import { currentAsker } from '../server/beside.ts';
import { Store } from '../server/store.ts';
import { startLateWriter, TurnOver } from './late-writer.ts';

const MINUTE = 60_000;

const store = new Store(':memory:');
/**
 * The entry has to go: a writer calls `write` again for as long as the meeting is ready.
 */
const done = async (meetingId: string) => void store.remove(dueTexts, meetingId);
const write = vi.fn(done);
const giveUp = vi.fn(async (meetingId: string) => {
  store.update(dueTexts, meetingId, { isGivenUp: true });
});
let stops: (() => void)[] = [];

const addDue = (status: 'completed' | 'summarize' = 'completed', accountId = 'a') => {
  const { $id } = makeMeeting(store, { teamId: 't', accountId, name: 'Anna' }, { meeting: { status } });
  writeLater(store, $id, 'transcrpt');
  return $id;
};
const writings = (meetingId: string) => write.mock.calls.filter(([id]) => id === meetingId).length;

beforeEach(() => {
  // Comes before the writers start, so that they run on the fake clock from their first look.
  vi.useFakeTimers();
  write.mockReset().mockImplementation(done);
  giveUp.mockClear();
  const work = { store, texts: ['transcrpt'] as const, write, giveUp };
  stops = [false, true].map((isRetrying) => startLateWriter({ ...work, isRetrying }));
});
afterEach(() => {
  for (const stop of stops) stop();
  vi.useRealTimers();
  for (const { $id } of store.find(dueTexts)) store.remove(dueTexts, $id);
});

it('writes what is due of completed meetings, and leaves notes to the one who writes these', async () => {
  const ids = [addDue(), addDue()];
  addDue('summarize');
  // This meeting is completed, but the kind of its text isn't among the writers' `texts`.
  store.update(dueTexts, addDue(), { from: 'summarize' });
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(write.mock.calls).toEqual(ids.map((id) => [id]));
});

it("counts what it writes as work of each meeting's owner", async () => {
  const askers: unknown[] = [];
  write.mockImplementation(async (id) => {
    askers.push(currentAsker());
    return done(id);
  });
  for (const owner of ['ada', 'ben']) addDue('completed', owner);
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(askers).toEqual(['ada', 'ben']);
});

/**
 * For a full disk, `planRetry` counts no failure and only waits 15 seconds, so the text is not
 * given up.
 */
const full = Object.assign(new Error('database or disk is full'), { code: 'ERR_SQLITE_ERROR', errcode: 13 });

// `minutes` bounds the minute in which a text is given up. For a server that is away it takes six
// failures: pauses of 0.25 + 1 + 3 + 5 + 5 minutes and five hangs of half a minute make 16.75,
// which falls in minute 16.
it.each([
  {
    why: 'a server that is away',
    error: new ModelFailure(503, 'model_away'),
    minutes: [10, 16],
    isTried: true,
  },
  {
    why: 'a missing model',
    error: new ModelFailure(503, 'model_not_set_up'),
    minutes: [1, 2],
    isTried: true,
  },
  { why: 'a refusal', error: new ModelFailure(422, 'model_refused'), minutes: [1, 2], isTried: false },
  { why: 'a full disk', error: full, minutes: [], isTried: true },
])(
  'goes on without what fails because of $why, and holds nobody else up',
  async ({ error, minutes: [earliest, latest], isTried }) => {
    const bad = addDue();
    // A model may hang before it fails, each time but the first.
    write.mockImplementation(async (id) => {
      if (id !== bad) return done(id);
      // After a full disk the text stays with the first writer, where a hang would hold up the
      // good ones.
      if (writings(bad) > 1 && error !== full)
        await new Promise((resolve) => setTimeout(resolve, MINUTE / 2));
      throw error;
    });
    let givenUpAfter: number | undefined;
    for (let minute = 0; minute < 40; minute++) {
      const good = addDue();
      await vi.advanceTimersByTimeAsync(2000);
      expect(writings(good)).toBe(1);
      await vi.advanceTimersByTimeAsync(MINUTE - 2000);
      if (giveUp.mock.calls.length > 0) givenUpAfter ??= minute;
    }
    expect(giveUp).toHaveBeenCalledTimes(earliest === undefined ? 0 : 1);
    if (earliest !== undefined) expect(givenUpAfter).toBeGreaterThanOrEqual(earliest);
    if (latest !== undefined) expect(givenUpAfter).toBeLessThanOrEqual(latest);
    // Once the cause is gone, the text follows by itself, unless only another model could write it.
    write.mockImplementation(done);
    // The longest pause is 60 minutes, so a text that is still to be tried gets its turn within
    // this time.
    await vi.advanceTimersByTimeAsync(61 * MINUTE);
    expect(store.get(dueTexts, bad) === undefined).toBe(isTried);
  },
);

it('gives the others their turn while one takes long', async () => {
  const [long, short] = [addDue(), addDue()];
  write.mockImplementation(async (id) => {
    // `TurnOver` isn't counted as a failure, so the text stays with the same writer, which comes
    // back to it at its next look.
    if (id === long && writings(long) <= 2) throw new TurnOver();
    return done(id);
  });
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(write.mock.calls).toEqual([[long], [short], [long], [long]]);
});

it('lets owners take turns, whoever lacks more texts', async () => {
  write.mockImplementation(async (id) => {
    await new Promise((resolve) => setTimeout(resolve, MINUTE));
    return done(id);
  });
  const [first, second, third] = ['ada', 'ada', 'ada'].map((owner) => addDue('completed', owner));
  await vi.advanceTimersByTimeAsync(MINUTE / 2);
  const other = addDue('completed', 'ben');
  await vi.advanceTimersByTimeAsync(5 * MINUTE);
  // Each writing outlasts `LOOK_MS`, so the writer looks anew after it. Ben has had no turn by
  // then and sorts before Ada, though her texts were due earlier.
  expect(write.mock.calls).toEqual([[first], [other], [second], [third]]);
});
