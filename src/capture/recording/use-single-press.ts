import { useRef } from 'react';

const DOUBLE_PRESS_MS = 500;

/** What a click tells of itself; the browser counts those that follow each other quickly in one place. */
export type Press = Pick<MouseEvent, 'timeStamp' | 'detail'>;

/**
 * Wraps what the buttons that take each other's place do. The second half of a double press meets the next
 * button, and would undo what the first one did.
 */
export function useSinglePress() {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  return (action: () => unknown) =>
    ({ timeStamp, detail }: Press) => {
      const isRepeated = detail > 1 || timeStamp - lastPress.current < DOUBLE_PRESS_MS;
      lastPress.current = timeStamp;
      if (!isRepeated) void action();
    };
}
