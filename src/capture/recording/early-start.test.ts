// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { useEarlyStart } from './early-start.tsx';

afterEach(() => void vi.useRealTimers());

it('holds back a meeting until its start, but never one that has begun since the page was opened', () => {
  vi.useFakeTimers({ now: 0 });
  const drawn: boolean[] = [];
  const { rerender } = renderHook(
    ({ start }) => drawn.push(useEarlyStart('m1', new Date(start).toISOString()).isEarly),
    { initialProps: { start: 5000 } },
  );
  expect(drawn.at(-1)).toBe(true);
  act(() => vi.advanceTimersByTime(5000));
  expect(drawn.at(-1)).toBe(false);

  vi.advanceTimersByTime(5000);
  rerender({ start: 6000 });
  expect(drawn.at(-1)).toBe(false);
});
