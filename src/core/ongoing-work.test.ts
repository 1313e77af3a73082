// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { keepAwake } from './ongoing-work.ts';

test('the screen stays on until the work ends, also once the page was hidden', async () => {
  const release = vi.fn();
  const request = vi.fn(async () => ({ release }));
  Object.defineProperty(navigator, 'wakeLock', { value: { request } });
  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const turn = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  visibility.mockReturnValue('visible');

  const letSleep = keepAwake();
  turn('hidden');
  expect(request).toHaveBeenCalledTimes(1);
  turn('visible');
  expect(request).toHaveBeenCalledTimes(2);
  letSleep();
  await vi.waitFor(() => expect(release).toHaveBeenCalledTimes(1));
  turn('visible');
  expect(request).toHaveBeenCalledTimes(2);
});
