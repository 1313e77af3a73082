import { kind, type Store } from '../server/store.ts';

/** What a team or a member chose, by key; the id is the team's or `memberPreferencesId`. */
export const preferences = kind<{ values: Record<string, unknown> }>('preferences');

export const memberPreferencesId = (teamId: string, accountId: string) => teamId + accountId;

/** Everything that a team or a member chose so far. */
export function preferencesOf(store: Store, id: string): Record<string, unknown> {
  return store.get(preferences, id)?.values ?? {};
}

/** Changes some preferences of a team or a member; the others stay. */
export function savePreferences(store: Store, id: string, values: Record<string, unknown>): void {
  store.transaction(() => {
    store.save(preferences, id, { values: { ...preferencesOf(store, id), ...values } });
  });
}

/** Takes one back; all else of the team or member stays. */
export function forgetPreference(store: Store, id: string, key: string): void {
  const { [key]: _forgotten, ...values } = preferencesOf(store, id);
  store.update(preferences, id, { values });
}

/** Raised whenever the terms or the privacy policy change; members are then asked to agree again. */
export const POLICY_VERSION = '1.0';
