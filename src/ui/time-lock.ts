import { useCallback, useEffect, useState } from 'react';

interface TimeLock {
  timeoutPassed: boolean;
  /** Milliseconds until the lock ends. */
  timeLeft: number;
}

/** The lock's state by its stored expiry time; undefined when there is none. */
function readLock(key: string): TimeLock | undefined {
  const expiry = sessionStorage.getItem(key);
  if (expiry === null) return undefined;
  const timeLeft = Date.parse(expiry) - Date.now();
  if (timeLeft > 0) return { timeoutPassed: false, timeLeft };
  sessionStorage.removeItem(key);
  return { timeoutPassed: true, timeLeft: 0 };
}

/**
 * Keeps an action from being repeated for `timeout` seconds. The expiry time lies in session storage, so the
 * lock survives a reload and holds for every screen that uses the same key.
 */
export function useSessionStorageWithTimeout(key: string, timeout: number) {
  const [lock, setLock] = useState<TimeLock>(
    () => readLock(key) ?? { timeoutPassed: true, timeLeft: timeout * 1000 },
  );

  useEffect(() => {
    const check = () =>
      setLock((shown) => {
        const stored = readLock(key);
        // A lock that another screen has seen end, or that a logout took away, is over here too.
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
