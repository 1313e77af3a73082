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

/** What a press acts upon: buttons, links, the entries of menus and lists, and the backdrop that closes a menu. */
const CONTROLS = 'button, a, [role="button"], [role^="menuitem"], [role="option"], .MuiBackdrop-root';

const findControl = ({ target }: Event) => (target instanceof Element ? target.closest(CONTROLS) : null);

/**
 * Ignores the second press of a double click that falls on another control than the first one: that control has
 * only just come under the pointer, as "Connect" does where "Disconnect" was.
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null;
  const remember = (event: MouseEvent) => {
    if (event.detail < 2) pressed = findControl(event);
  };
  const check = (event: MouseEvent) => {
    const control = findControl(event);
    if (control && control !== pressed) stopSecondPress(event);
  };
  addEventListener('mousedown', remember, { capture: true });
  addEventListener('click', check, { capture: true });
}
