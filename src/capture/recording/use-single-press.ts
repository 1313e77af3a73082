import { useRef } from 'react';

const DOUBLE_PRESS_MS = 500;

/** Time of a click, and its number among quick clicks in one place. */
export type Press = Pick<MouseEvent, 'timeStamp' | 'detail'>;

/**
 * Wraps the actions of buttons that replace each other. The second click of a double click would otherwise press the
 * next button and undo the first action.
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
