/*
 * Runs small functions in a real pool of three threads to check results, limits, turns between
 * members and calls back to the main process. The tests share that pool, so each one ends the work
 * it has blocked before the next begins. Blocked work sleeps in `Atomics.wait` on shared memory
 * until a test changes the first number and notifies.
 */
import { expect, it, vi } from 'vitest';
import { atHome } from './at-home.ts';
import { beside, Threads, workFor } from './beside.ts';
import { Refusal } from './refusal.ts';

/**
 * `hold` sets its second number to tell that it has begun, and waits on the first. `ask` imports
 * by full address, since a `data:` module can't resolve relative ones.
 */
const code = `
  export const double = async (number) => number * 2;
  export const wait = (end) => Atomics.wait(end, 0, 0);
  export const hold = (state) => {
    state[1] = 1;
    Atomics.notify(state, 1);
    return Atomics.wait(state, 0, 0);
  };
  export const fail = () => { throw new Error('no') };
  export const neverEnd = () => { for (;;); };
  export const fillMemory = () => { const all = []; for (;;) all.push([all.length]); };
  export const ask = (name) => import(${JSON.stringify(new URL('./at-home.ts', import.meta.url).href)})
    .then(({ atHome }) => atHome(name)('Ada'));
  export const fillBuffers = () => { const all = []; for (;;) all.push(new Uint8Array(1e7).fill(1)); };
`;

interface Work {
  double(number: number): Promise<number>;
  wait(end: Int32Array): string;
  hold(state: Int32Array): string;
  fail(): void;
  ask(name: string): string;
  neverEnd(): void;
  fillMemory(): void;
  fillBuffers(): void;
}

const threads = new Threads({ most: 3, seconds: 0.5, megabytes: 500, waitMs: 60_000 });
const work = beside<Work>(new URL(`data:text/javascript,${encodeURIComponent(code)}`), threads);

it('gives what the function gives, and refuses what takes too much time or memory', async () => {
  // Processor time, memory outside the heap and the heap itself have separate bounds, but passing
  // any of them gives the same refusal.
  const tooMuch = [work.neverEnd, work.fillBuffers, work.fillMemory].map((endless) =>
    expect(endless()).rejects.toThrow('takes_too_long'),
  );
  expect(await Promise.all([1, 2, 3, 4, 5].map(work.double))).toEqual([2, 4, 6, 8, 10]);
  await Promise.all(tooMuch);
  await expect(work.fail()).rejects.toThrow('no');
  expect(await work.double(6)).toBe(12);
});

it('lets nobody wait for all that another member has begun', async () => {
  const end = new Int32Array(new SharedArrayBuffer(4));
  const begun = workFor('ada', () => Array.from({ length: 6 }, () => work.wait(end)));
  expect(await workFor('carl', () => Promise.all([1, 2, 3].map(work.double)))).toEqual([2, 4, 6]);
  // The value must change before the notice: waits that are still queued then return at once
  // instead of sleeping for good.
  end[0] = 1;
  Atomics.notify(end, 0);
  await Promise.all(begun);
});

it('lets members take turns, whoever has asked for more', async () => {
  const begun: string[] = [];
  const ends: Int32Array[] = [];
  const all: Promise<string>[] = [];
  const ask = (member: string, times: number) => {
    for (let time = 0; time < times; time++) {
      const state = new Int32Array(new SharedArrayBuffer(8));
      all.push(workFor(member, () => work.hold(state)));
      // `waitAsync` gives a plain string instead of a promise if the number has already changed,
      // hence `Promise.resolve`.
      void Promise.resolve(Atomics.waitAsync(state, 1, 0).value).then(() => {
        begun.push(member);
        ends.push(state);
      });
    }
  };
  const endOne = () => {
    const state = ends.shift()!;
    state[0] = 1;
    Atomics.notify(state, 0);
  };
  ask('ada', 3);
  ask('bea', 3);
  ask('carl', 1);
  // Sorted, because threads may report their start in any order. With three threads, a member gets
  // at most two.
  await vi.waitFor(() => expect(begun.toSorted()).toEqual(['ada', 'ada', 'bea']));
  endOne();
  await vi.waitFor(() => expect(begun[3]).toBe('carl'));
  // One of the seven has ended above. The rest begin only as others end, so each round waits for
  // one that has begun.
  for (let ended = 1; ended < 7; ended++) {
    await vi.waitFor(() => expect(ends.length).toBeGreaterThan(0));
    endOne();
  }
  await Promise.all(all);
});

it('has threads ask what is kept at home, and gives others their turn meanwhile', async () => {
  const { promise: isFree, resolve: free } = Promise.withResolvers<void>();
  atHome('greet', async (name: string) => {
    await isFree;
    return `Hello, ${name}`;
  });
  atHome('refuse', async () => {
    throw new Refusal(409, 'overtaken');
  });
  const greetings = Promise.all([1, 2, 3, 4].map(() => work.ask('greet')));
  // Four calls wait on three threads, yet this one runs, since a thread gives up its turn while it
  // waits for home.
  expect(await work.double(2)).toBe(4);
  free();
  expect(await greetings).toEqual(Array(4).fill('Hello, Ada'));
  await expect(work.ask('refuse')).rejects.toMatchObject({ status: 409, code: 'overtaken' });
  // The refusal crosses between threads as plain data twice, and is rebuilt as a `Refusal` each
  // time.
  await expect(work.ask('refuse')).rejects.toBeInstanceOf(Refusal);
  expect(await Promise.all([1, 2, 3, 4, 5].map(work.double))).toEqual([2, 4, 6, 8, 10]);
});
