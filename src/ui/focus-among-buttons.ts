import { type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef } from 'react';

/**
 * Props of a box whose buttons replace one another, as "Disconnect" comes where "Connect" was. When the focused one goes,
 * the first that is left gets the focus.
 */
export function useFocusAmongButtons() {
  const box = useRef<HTMLDivElement>(null);
  const focused = useRef<Element>(null);
  useLayoutEffect(() => {
    if (!focused.current || focused.current.isConnected) return;
    focused.current = null;
    if (document.activeElement === document.body) box.current?.querySelector('button')?.focus();
  });
  return {
    ref: box,
    onFocus: ({ target }: FocusEvent) => {
      focused.current = target;
    },
    // Isn't called for an element that was taken away.
    onBlur: () => {
      focused.current = null;
    },
    // A key that is held a little longer would press the next button, too.
    onKeyDown: (event: KeyboardEvent) => {
      if (event.repeat && event.key === 'Enter' && event.target instanceof HTMLButtonElement)
        event.preventDefault();
    },
  };
}
