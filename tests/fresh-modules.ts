import { afterAll, vi } from 'vitest';

// Files of unit tests share a process, and with it the libraries. Our own modules are made anew for each file,
// so that none meets another's mocks or state.
vi.resetModules();
afterAll(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
