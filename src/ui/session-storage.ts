import { jsonOrAny } from './local-storage.ts';
import { type SetStored, useStoredState } from './stored-state.ts';

export function getSessionStorage<T>(key: string, initialValue: T): T {
  try {
    const text = sessionStorage.getItem(key);
    return text === null ? initialValue : (jsonOrAny(text) as T);
  } catch (error) {
    console.warn(`Error reading sessionStorage key "${key}":`, error);
    return initialValue;
  }
}

/** Stores the value as JSON; null or undefined removes it. A full or forbidden storage is only logged. */
export function setSessionStorage(key: string, value: unknown) {
  try {
    if (value === null || value === undefined) sessionStorage.removeItem(key);
    else sessionStorage.setItem(key, JSON.stringify(value));
  } catch (error) {
    console.warn(`Error setting sessionStorage key "${key}":`, error);
  }
}

/** State in session storage: it survives a reload, but not the end of the browser session. */
export const useSessionStorage = <T>(key: string, initialValue: T): [T, SetStored<T>] =>
  useStoredState(
    () => getSessionStorage(key, initialValue),
    (value) => setSessionStorage(key, value),
  );
