/** The longest that a double click takes. */
const DOUBLE_CLICK_MS = 500;

const PRESSES = ['mousedown', 'mouseup', 'click', 'dblclick'] as const;

/** For where the first press of a double click puts something else under the pointer: the second does nothing. */
export function stopSecondPress(
  event: Pick<MouseEvent, 'detail' | 'preventDefault' | 'stopPropagation'>,
): void {
  if (event.detail < 2) return;
  event.preventDefault();
  event.stopPropagation();
}

/** Keeps the second press of a double click from what stood under the dialog that the first one closed. */
export function ignoreSecondPress(): void {
  const listening = new AbortController();
  for (const press of PRESSES) {
    addEventListener(press, stopSecondPress, { capture: true, signal: listening.signal });
  }
  setTimeout(() => listening.abort(), DOUBLE_CLICK_MS);
}
