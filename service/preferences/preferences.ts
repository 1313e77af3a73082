import { kind, type Store } from '../server/store.ts';

/** Choices of a team or a member, by key; the id is the team's or `memberPreferencesId`. */
export const preferences = kind<{ values: Record<string, unknown> }>('preferences');

export const memberPreferencesId = (teamId: string, accountId: string) => teamId + accountId;

/** All choices of a team or a member. */
export function preferencesOf(store: Store, id: string): Record<string, unknown> {
  return store.get(preferences, id)?.values ?? {};
}

/** Changes some preferences of a team or a member; the others stay. */
export function savePreferences(store: Store, id: string, values: Record<string, unknown>): void {
  store.transaction(() => {
    store.save(preferences, id, { values: { ...preferencesOf(store, id), ...values } });
  });
}

/** Removes one choice; the others stay. */
export function forgetPreference(store: Store, id: string, key: string): void {
  const { [key]: _forgotten, ...values } = preferencesOf(store, id);
  store.update(preferences, id, { values });
}

/** Version of the terms and the privacy policy. Members are asked to agree again when it is raised. */
export const POLICY_VERSION = '1.0';
