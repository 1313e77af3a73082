import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { everySecond } from './every-second.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['later', () => Promise.reject(new Error('disk full'))],
  [
    'at once',
    () => {
      throw new Error('disk full');
    },
  ],
])('goes on after work that fails %s, and tells of it once', async (_, fail) => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  told.mockClear();
  const work = vi.fn(fail);
  const stop = everySecond(work);
  await vi.advanceTimersByTimeAsync(3000);
  expect(work).toHaveBeenCalledTimes(3);
  expect(told).toHaveBeenCalledOnce();
  stop();
  await vi.advanceTimersByTimeAsync(3000);
  expect(work).toHaveBeenCalledTimes(3);
});
