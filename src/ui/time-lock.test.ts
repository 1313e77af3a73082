// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatTimeLeft, useSessionStorageWithTimeout } from './time-lock.ts';

beforeEach(() => {
  vi.useFakeTimers();
  sessionStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
});

const lock = () => renderHook(() => useSessionStorageWithTimeout('resend', 300)).result;

test('holds for its time, also for a screen that opens later', () => {
  const first = lock();
  expect(first.current).toMatchObject({ timeoutPassed: true, timeLeft: 300_000 });
  act(() => first.current.startTimer());
  act(() => vi.advanceTimersByTime(210_000));

  const second = lock();
  expect(second.current).toMatchObject({ timeoutPassed: false, timeLeft: 90_000 });

  // Whichever screen sees the end first, the other must not stay locked.
  act(() => vi.advanceTimersByTime(90_000));
  expect(first.current.timeoutPassed).toBe(true);
  expect(second.current.timeoutPassed).toBe(true);
  expect(sessionStorage.getItem('resend')).toBeNull();
});

test('shows the time left in whole seconds', () => {
  expect([300_000, 299_500, 59_999, 600_000].map(formatTimeLeft)).toEqual([
    '05:00',
    '04:59',
    '00:59',
    '10:00',
  ]);
});
