/** Longest duration of a double click. */
const DOUBLE_CLICK_MS = 500;

const PRESSES = ['mousedown', 'mouseup', 'click', 'dblclick'] as const;

/** Ignores the second press of a double click, where the first has moved something under the pointer. */
export function stopSecondPress(
  event: Pick<MouseEvent, 'detail' | 'preventDefault' | 'stopPropagation'>,
): void {
  if (event.detail < 2) return;
  event.preventDefault();
  event.stopPropagation();
}

/** Ignores the second press of a double click anywhere, after the first one has opened or closed a dialog. */
export function ignoreSecondPress(): void {
  const listening = new AbortController();
  for (const press of PRESSES) {
    addEventListener(press, stopSecondPress, { capture: true, signal: listening.signal });
  }
  setTimeout(() => listening.abort(), DOUBLE_CLICK_MS);
}

/** Keeps a menu open that was opened by a double press, whose second half falls on the backdrop beside it. */
export function keepMenusOpen(): void {
  const checkPress = (event: MouseEvent) => {
    if (event.target instanceof Element && event.target.matches('.MuiBackdrop-root')) stopSecondPress(event);
  };
  addEventListener('click', checkPress, { capture: true });
}
