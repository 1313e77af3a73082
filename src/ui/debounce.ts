import { useEffect, useState } from 'react';

/** Tells a search that was overtaken by a newer one from a search that failed. */
export function isCancellation(error: unknown): boolean {
  return error instanceof Error && ['AbortError', 'CanceledError'].includes(error.name);
}

/**
 * Holds calls back until they have paused for `delay` milliseconds. Only the newest call counts: it cancels
 * the one before, also when that is already under way, through the signal that the function receives last.
 */
export function debounce<Values extends unknown[], Result>(
  call: (...values: [...Values, AbortSignal]) => Promise<Result>,
  delay: number,
): (...values: Values) => Promise<Result> {
  let latest = new AbortController();
  return (...values) => {
    latest.abort();
    latest = new AbortController();
    const { signal } = latest;
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => call(...values, signal).then(resolve, reject), delay);
      signal.addEventListener('abort', () => {
        clearTimeout(timer);
        reject(signal.reason);
      });
    });
  };
}

/** The value, once it has stayed the same for `delay` milliseconds. */
export function useDebounce<Value>(value: Value, delay: number): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return settled;
}
