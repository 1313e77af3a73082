import { useCallback, useEffect, useState } from 'react';

interface TimeLock {
  timeoutPassed: boolean;
  /** Milliseconds until the lock ends. */
  timeLeft: number;
}

/** Reads a lock's state from its stored expiry time; undefined when there is none. */
function readLock(key: string): TimeLock | undefined {
  const expiry = sessionStorage.getItem(key);
  if (expiry === null) return undefined;
  const timeLeft = Date.parse(expiry) - Date.now();
  if (timeLeft > 0) return { timeoutPassed: false, timeLeft };
  sessionStorage.removeItem(key);
  return { timeoutPassed: true, timeLeft: 0 };
}

/**
 * Locks an action for `timeout` seconds after `startTimer`. The expiry time is in session storage, so that the lock
 * survives a reload and applies to every screen with the same key.
 */
export function useSessionStorageWithTimeout(key: string, timeout: number) {
  const [lock, setLock] = useState<TimeLock>(
    () => readLock(key) ?? { timeoutPassed: true, timeLeft: timeout * 1000 },
  );

  useEffect(() => {
    const check = () =>
      setLock((shown) => {
        const stored = readLock(key);
        // The stored lock is gone when another screen has noticed its end, or after a logout: it is over here
        // too.
        return stored ?? (shown.timeoutPassed ? shown : { timeoutPassed: true, timeLeft: 0 });
      });
    check();
    const timer = setInterval(check, 1000);
    return () => clearInterval(timer);
  }, [key]);

  const startTimer = useCallback(() => {
    sessionStorage.setItem(key, new Date(Date.now() + timeout * 1000).toISOString());
    setLock({ timeoutPassed: false, timeLeft: timeout * 1000 });
  }, [key, timeout]);

  return { ...lock, startTimer };
}

/** Milliseconds as "mm:ss". */
export function formatTimeLeft(milliseconds: number): string {
  return new Date(milliseconds).toISOString().slice(14, 19);
}
