interface Guard {
  instead: () => void;
  onlySteps: boolean;
}

const guards: Guard[] = [];

// Listens from the start, and so hears of each step before the router, which would open the page it leads to.
window.addEventListener('popstate', (event) => {
  const isNewAddress = event.state === null;
  // A later return to it is a step like any other.
  if (isNewAddress) history.replaceState({}, '');
  const guard = guards.at(-1);
  if (!guard || (isNewAddress && guard.onlySteps)) return;
  event.stopImmediatePropagation();
  guard.instead();
});

/**
 * Takes the place of every step through the history, until the returned function is called. The latest one counts.
 * With `onlySteps`, a new address that the page is given from outside the router is opened all the same.
 */
export function guardHistory(instead: () => void, { onlySteps = false } = {}): () => void {
  const guard = { instead, onlySteps };
  guards.push(guard);
  return () => {
    const index = guards.indexOf(guard);
    if (index >= 0) guards.splice(index, 1);
  };
}
