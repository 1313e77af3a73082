import { version } from '../../../package.json';

/** Version of the interface. */
export const APP_VERSION = version;

export const VERSION_MISMATCH_EVENT = 'version-mismatch';

type Listener = (payload: { serverVersion: string }) => void;

const listeners = new Map<string, Set<Listener>>();

export const eventEmitter = {
  on(event: string, listener: Listener): void {
    listeners.set(event, (listeners.get(event) ?? new Set()).add(listener));
  },
  off(event: string, listener: Listener): void {
    listeners.get(event)?.delete(listener);
  },
  emit(event: string, payload: { serverVersion: string }): void {
    for (const listener of listeners.get(event) ?? []) listener(payload);
  },
};

const ACCEPTED_VERSION = 'service-version';

/** Version of the service when this page was loaded, which its code fits. */
let expected: string | undefined;

/** Remembers the version for which the member reloads, so that it isn't reported again. */
export function setLocalVersion(version: string): void {
  sessionStorage.setItem(ACCEPTED_VERSION, version);
}

/** Reports when another version has replaced the service while the page is open. */
export function checkApiVersion(headers: Record<string, unknown>): void {
  const serverVersion = headers['x-service-version'];
  if (typeof serverVersion !== 'string' || serverVersion === '') return;
  expected ??= serverVersion;
  if (serverVersion === expected || serverVersion === sessionStorage.getItem(ACCEPTED_VERSION)) return;
  eventEmitter.emit(VERSION_MISMATCH_EVENT, { serverVersion });
}
