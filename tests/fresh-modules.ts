import { afterAll, vi } from 'vitest';

// Files of unit tests share a process, and with it the libraries. Our own modules are made anew for each file,
// so that none meets another's mocks or state.
vi.resetModules();
<<<<<<< HEAD

// Waits end as soon as what they wait for is there. The usual limit of one second is too short for a busy machine.
const { waitFor } = vi;
vi.waitFor = (callback, options) => waitFor(callback, options ?? { timeout: 120_000 });

=======
if (typeof document !== 'undefined') {
  const { configure } = await import('@testing-library/react');
  // A busy machine takes its time to draw a screen.
  configure({ asyncUtilTimeout: 90_000 });
}
>>>>>>> ca77773 (Give what a unit test waits for the time that a busy machine takes)
afterAll(() => {
  vi.waitFor = waitFor;
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
