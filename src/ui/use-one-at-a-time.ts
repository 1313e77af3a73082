import { useRef } from 'react';

/** The action, which ignores calls while an earlier one is under way: a button pressed twice acts once. */
export function useOneAtATime<Values extends unknown[]>(
  action: (...values: Values) => Promise<unknown>,
): (...values: Values) => Promise<void> {
  const isRunning = useRef(false);
  return async (...values) => {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      await action(...values);
    } finally {
      isRunning.current = false;
    }
  };
}
