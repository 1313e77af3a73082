import { useRef } from 'react';

/** Makes an action ignore calls while it is running, so that a button pressed twice acts once. */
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
