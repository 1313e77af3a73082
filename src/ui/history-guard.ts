const guards: (() => void)[] = [];

// Listens from the start, and so hears of each step before the router, which would open the page it leads to.
window.addEventListener('popstate', (event) => {
  const guard = guards.at(-1);
  if (!guard) return;
  event.stopImmediatePropagation();
  guard();
});

/** Takes the place of every step through the history, until the returned function is called. The latest one counts. */
export function guardHistory(guard: () => void): () => void {
  guards.push(guard);
  return () => {
    const index = guards.lastIndexOf(guard);
    if (index >= 0) guards.splice(index, 1);
  };
}
