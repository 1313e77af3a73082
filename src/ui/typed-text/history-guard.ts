interface Guard {
  instead: () => void;
  onlySteps: boolean;
}

const guards: Guard[] = [];

// Registered before the router's own listener, so that a step can be stopped before the router opens its
// page.
window.addEventListener('popstate', (event) => {
  const isNewAddress = event.state === null;
  // Marks the new address as known, so that a later return to it counts as a step.
  if (isNewAddress) history.replaceState({}, '');
  const guard = guards.at(-1);
  if (!guard || (isNewAddress && guard.onlySteps)) return;
  event.stopImmediatePropagation();
  guard.instead();
});

/**
 * Calls `instead` on every step through the history, which then opens no page, until the returned function is called.
 * Of several guards the latest counts. With `onlySteps`, an address that is set from outside the router still opens.
 */
export function guardHistory(instead: () => void, { onlySteps = false } = {}): () => void {
  const guard = { instead, onlySteps };
  guards.push(guard);
  return () => {
    const index = guards.indexOf(guard);
    if (index >= 0) guards.splice(index, 1);
  };
}

/** Number that the router has given the current page of the history. */
const position = (): number => history.state?.idx ?? 0;

/** Takes back every step away from this page and calls `explain`, until the returned function is called. */
export function holdPage(explain: () => void): () => void {
  const here = position();
  return guardHistory(() => {
    const way = here - position();
    // The return to this page is a step too, by which the guard must still be there.
    if (way === 0) explain();
    else history.go(way);
  });
}
