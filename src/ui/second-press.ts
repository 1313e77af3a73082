/** The longest that a double click takes. */
const DOUBLE_CLICK_MS = 500;

const PRESSES = ['mousedown', 'mouseup', 'click', 'dblclick'] as const;

/** Keeps the second press of a double click from what stood under the dialog that the first one closed. */
export function ignoreSecondPress(): void {
  const listening = new AbortController();
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2) return;
    event.preventDefault();
    event.stopPropagation();
  };
  for (const press of PRESSES) {
    addEventListener(press, ignore, { capture: true, signal: listening.signal });
  }
  setTimeout(() => listening.abort(), DOUBLE_CLICK_MS);
}
