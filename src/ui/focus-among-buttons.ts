import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef } from 'react';

/** Whether a button still waits for the outcome of its press. */
const isBusy = (button: Element) =>
  button.isConnected && button.matches(':disabled, [aria-disabled=true], [aria-busy=true]');

/**
 * Props of a box whose buttons replace one another, as "Disconnect" comes where "Connect" was. When one goes that was pressed by a
 * key, the first that is left gets the focus. After a click, or when it goes by itself, the next key isn't meant for a button.
 */
export function useFocusAmongButtons() {
  const box = useRef<HTMLDivElement>(null);
  const pressed = useRef<Element>(null);
  useLayoutEffect(() => {
    if (!pressed.current || isBusy(pressed.current)) return;
    const isGone = !pressed.current.isConnected && document.activeElement === document.body;
    const next = isGone ? box.current?.querySelector('button') : null;
    next?.focus();
    // One that only tells of the outcome to come goes in its turn.
    pressed.current = next && isBusy(next) ? next : null;
  });
  return {
    ref: box,
    onClickCapture: ({ target, detail }: MouseEvent) => {
      pressed.current = detail === 0 && target instanceof Element ? target.closest('button') : null;
    },
    // A key that is held a little longer would press the next button, too.
    onKeyDown: (event: KeyboardEvent) => {
      if (event.repeat && event.key === 'Enter' && event.target instanceof HTMLButtonElement)
        event.preventDefault();
    },
  };
}
