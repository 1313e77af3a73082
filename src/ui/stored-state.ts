import { useCallback, useRef, useState } from 'react';

export type SetStored<T> = (next: T | ((previous: T) => T)) => void;

/** React state that a storage outlives. It is read once; every change is written at once. */
export function useStoredState<T>(read: () => T, write: (value: T) => void): [T, SetStored<T>] {
  const [value, setValue] = useState(read);
  // The latest value and writer, so that two changes within one event build on each other.
  const latest = useRef({ value, write });
  latest.current.write = write;
  const set = useCallback<SetStored<T>>((next) => {
    const changed = next instanceof Function ? next(latest.current.value) : next;
    latest.current.value = changed;
    latest.current.write(changed);
    setValue(() => changed);
  }, []);
  return [value, set];
}
