import { useCallback, useRef, useState } from 'react';

export type SetStored<T> = (next: T | ((previous: T) => T)) => void;

/** React state with a copy in a storage, which is read once and written at every change. */
export function useStoredState<T>(read: () => T, write: (value: T) => void): [T, SetStored<T>] {
  const [value, setValue] = useState(read);
  // The latest value and writer, so that a second change within one event builds on the first.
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
