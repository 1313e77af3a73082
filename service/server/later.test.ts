/*
 * Checks with a faked clock how work outlives the requests that wait for it. Each test starts one
 * work, asks for it through `soon` or `findWork`, and moves the clock past the 20 seconds that a
 * request waits or the 30 seconds within which a page must ask again.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { findWork, Later } from './later.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Longer than one wait and one break together (20 + 30 seconds), so that a single step of this
 * length outlasts both.
 */
const MINUTE = 60_000;
const waiting = () => new AbortController();

it('goes on without the request that began it, and gives its outcome to whoever asks again', async () => {
  const work = new Later(() => new Promise((resolve) => setTimeout(() => resolve('Text'), MINUTE)));
  let asked: Promise<unknown> = work.soon(waiting().signal);
  // Asks at 0, 25 and 50 seconds. The first two requests give up at 20 and 45 seconds and get the
  // work itself; the third is waiting when the text comes at 60.
  for (let requests = 1; requests < 3; requests++) {
    await vi.advanceTimersByTimeAsync(25_000);
    expect(await asked).toBe(work);
    asked = findWork(work.id).soon(waiting().signal);
  }
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await asked).toBe('Text');
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(() => findWork(work.id)).toThrow('work_lost');
});

it('keeps work and outcome for a page whose line broke', async () => {
  const left = vi.fn();
  const work = new Later((signal) => {
    signal.addEventListener('abort', left);
    return new Promise((resolve) => setTimeout(() => resolve('Text'), MINUTE));
  });
  const first = work.soon(waiting().signal);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await first).toBe(work);
  const broken = waiting();
  // The id is already known here, so the abort at 25 seconds only starts a new break, up to 55.
  // The request at 45 stops that timer; without it, the work would be told to end five seconds
  // before its text.
  void findWork(work.id).soon(broken.signal);
  await vi.advanceTimersByTimeAsync(5000);
  broken.abort();
  await vi.advanceTimersByTimeAsync(20_000);
  // The service hasn't noticed yet that this one is broken, too.
  const unnoticed = findWork(work.id).soon(waiting().signal);
  await vi.advanceTimersByTimeAsync(15_000);
  expect(await unnoticed).toBe('Text');
  expect(left).not.toHaveBeenCalled();
  expect(await findWork(work.id).soon(waiting().signal)).toBe('Text');
});

it.each([
  ['closes the page', (request: AbortController) => request.abort()],
  ['doesn’t ask again', () => vi.advanceTimersByTimeAsync(MINUTE)],
])('tells its work once somebody %s', async (_, leave) => {
  const left = vi.fn();
  const work = new Later((signal) => {
    signal.addEventListener('abort', left);
    // Never settles, so that nothing but the signal can show that the work was left.
    return new Promise(() => {});
  });
  const request = waiting();
  void work.soon(request.signal);
  await vi.advanceTimersByTimeAsync(1000);
  expect(left).not.toHaveBeenCalled();
  await leave(request);
  expect(left).toHaveBeenCalled();
});
