import { type SetStored, useStoredState } from './stored-state.ts';

export function jsonOrAny(text: string) {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** The stored value, or `initialValue` if there is none or the browser forbids storage. */
export function getLocalStorage<T>(key: string, initialValue: T): T;
export function getLocalStorage<T>(key: string): T | undefined;
export function getLocalStorage<T>(key: string, initialValue?: T) {
  try {
    const text = localStorage.getItem(key);
    return text ? (jsonOrAny(text) as T) : initialValue;
  } catch (error) {
    console.warn(`Error reading localStorage key "${key}":`, error);
    return initialValue;
  }
}

/** Stores strings as they are and other values as JSON. A full or forbidden storage is only logged. */
export function setLocalStorage(key: string, value: unknown) {
  try {
    if (value === undefined) localStorage.removeItem(key);
    else localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value));
  } catch (error) {
    console.warn(`Error setting localStorage key "${key}":`, error);
  }
}

/** State in local storage. Other components with the same key see a change when they mount again. */
export function useLocalStorage<T>(key: string, initialValue: T): [T, SetStored<T>];
export function useLocalStorage<T>(key: string): [T | undefined, SetStored<T | undefined>];
export function useLocalStorage<T>(key: string, initialValue?: T) {
  const [value, setValue] = useStoredState(
    () => getLocalStorage(key, initialValue),
    (next) => setLocalStorage(key, next),
  );
  return [value ?? getLocalStorage(key, initialValue), setValue];
}
