import { type RefObject, useEffect, useRef } from 'react';

/** Key that leads to the buttons of a call, and back. Readers of a screen know it as the way to the next part. */
export const CALL_KEY = 'F6';

/** Marks the button of a call on which the key leads. */
export const MAIN_BUTTON = { 'data-main': '' };

/**
 * Lets members who use no pointer take a call wherever they are, with a dialog open too, since it doesn't wait. The
 * focus returns once the buttons are gone. It isn't taken from anybody, as they may be typing.
 */
export function useCallKey(frame: RefObject<HTMLElement | null>, callStatus: string): void {
  const before = useRef<HTMLElement>(null);
  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    const isWithin = (target: unknown) => target instanceof Node && frame.current?.contains(target);
    const follow = (event: KeyboardEvent) => {
      if (event.key !== CALL_KEY || event.repeat) return;
      event.preventDefault();
      if (isWithin(document.activeElement)) before.current?.focus();
      else frame.current?.querySelector<HTMLElement>('[data-main]')?.focus();
    };
    document.addEventListener('keydown', follow, { capture: true, signal });
    const leave = ({ target }: Event) => {
      if (!isWithin(target)) before.current = null;
    };
    const come = (event: FocusEvent) => {
      if (!isWithin(event.target)) return leave(event);
      if (!isWithin(event.relatedTarget)) before.current = event.relatedTarget as HTMLElement | null;
      // An open dialog would take the focus back.
      event.stopPropagation();
    };
    document.body.addEventListener('focusin', come, { signal });
    document.body.addEventListener('mousedown', leave, { signal });
    return () => listening.abort();
  }, [frame]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each state of a call has its own buttons
  useEffect(
    () => () => {
      if (document.activeElement === document.body) before.current?.focus();
    },
    [callStatus],
  );
}
