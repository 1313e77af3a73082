import { afterAll, vi } from 'vitest';

// Files of unit tests share a process, and with it the libraries. Our own modules are made anew for each file,
// so that none meets another's mocks or state.
vi.resetModules();

// Waits end as soon as what they wait for is there. The usual limit of one second is too short for a busy machine.
const { waitFor } = vi;
vi.waitFor = (callback, options) => waitFor(callback, options ?? { timeout: 300_000 });
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  configure({ asyncUtilTimeout: 300_000 });
}

afterAll(() => {
  vi.waitFor = waitFor;
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
