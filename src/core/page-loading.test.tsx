// @vitest-environment happy-dom
import { act, render, renderHook } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { lazyPage, useIsPageSlow } from './page-loading.ts';

afterEach(() => {
  vi.useRealTimers();
});

test('a page whose code takes long says so until it is there', async () => {
  vi.useFakeTimers();
  const code = Promise.withResolvers<{ Notes: () => string }>();
  const Notes = lazyPage(() => code.promise, 'Notes');
  const isSlow = renderHook(useIsPageSlow).result;
  render(
    <Suspense>
      <Notes />
    </Suspense>,
  );
  expect(isSlow.current).toBe(false);
  act(() => vi.advanceTimersByTime(300));
  expect(isSlow.current).toBe(true);
  await act(async () => code.resolve({ Notes: () => 'Notes' }));
  expect(isSlow.current).toBe(false);
});
