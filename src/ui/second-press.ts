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

const STATES = ['aria-label', 'aria-pressed', 'aria-checked', 'aria-selected', 'aria-expanded'];

/** What a control says of itself: its words and its state. */
const readControl = (control: Element | null) =>
  control && [control.textContent, ...STATES.map((name) => control.getAttribute(name))].join('\n');

/** Whether the event is a press on a checkbox or switch, each of which undoes the one before. */
const isOnSwitch = ({ target }: Event) => target instanceof HTMLInputElement && target.type === 'checkbox';

/**
 * Ignores the second press of a double click that would do something else than the first one: another control has just
 * come under the pointer, as "Connect" does where "Disconnect" was, or the same one has become its opposite, as "Pause"
 * becomes "Resume".
 */
export function guardDoubleClicks(): void {
  let pressed: Element | null = null;
  let said: string | null = null;
  const remember = (event: MouseEvent) => {
    if (event.detail > 1) return;
    pressed = findControl(event);
    said = readControl(pressed);
  };
  const check = (event: MouseEvent) => {
    const control = findControl(event);
    const isAnother = control !== null && (control !== pressed || readControl(control) !== said);
    if (isAnother || isOnSwitch(event)) stopSecondPress(event);
  };
  addEventListener('mousedown', remember, { capture: true });
  addEventListener('click', check, { capture: true });
}
