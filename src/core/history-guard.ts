type Redirect = () => void;

let redirect: Redirect | undefined;

// Listens from the start, and so hears of each step before the router, which would open the page it leads to.
window.addEventListener('popstate', (event) => {
  if (!redirect) return;
  event.stopImmediatePropagation();
  redirect();
});

/** Takes the place of every step through the history, until the returned function is called. */
export function guardHistory(next: Redirect): () => void {
  redirect = next;
  return () => {
    if (redirect === next) redirect = undefined;
  };
}
