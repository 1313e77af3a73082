import { useEffect, useState } from 'react';

/** Whether a request was cancelled, as by a newer search, and didn't fail. */
export function isCancellation(error: unknown): boolean {
  return error instanceof Error && ['AbortError', 'CanceledError'].includes(error.name);
}

/**
 * Delays a function until there was no further call for `delay` milliseconds. Each call cancels the previous one; if
 * that is running already, through the signal that the function gets as its last argument.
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

/** The latest value that stayed the same for `delay` milliseconds. */
export function useDebounce<Value>(value: Value, delay: number): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(value), delay);
    return () => clearTimeout(timer);
  }, [value, delay]);
  return settled;
}
