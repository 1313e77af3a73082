import { isTextHeld } from './held-text.ts';

const guards = new Set<() => void>();

/** Lets the browser ask before the page is closed or reloaded, until the returned function is called. */
export function guardPage(): () => void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  const release = () => {
    removeEventListener('beforeunload', ask);
    guards.delete(release);
  };
  addEventListener('beforeunload', ask);
  guards.add(release);
  return release;
}

/** Whether something that is not saved yet would be lost with the page. */
export const isPageNeeded = () => isTextHeld() || guards.size > 0;
