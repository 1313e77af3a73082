import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { Account, Team } from '../src/core/records.ts';
import { kind, type Store } from './store.ts';

/** The records that every area works with; an area's own kinds stand in its route file. */

export const accounts = kind<Omit<Account, '$id'>>('accounts');
export const teams = kind<Omit<Team, '$id'>>('teams');

/** A team member; `inactive` while suspended, which takes every right in the team. */
export const memberships = kind<{ teamId: string; accountId: string; roleId: string; inactive: boolean }>(
  'memberships',
);

export const roles = kind<{
  teamId: string;
  name: string;
  description: string;
  /** Written out in full; "*" stands for all. */
  scopes: string[];
  type: 'predefined' | 'custom';
  status: 'draft' | 'published';
  createdBy?: { name: string };
}>('roles');

/** Kept apart from the account, so that no answer can carry it. The id is the account's. */
export const passwords = kind<{ salt: string; hash: string }>('passwords');

export const sessions = kind<{
  accountId: string;
  userAgent: string;
  /** The refresh tokens that were handed out and still count, by their digests, oldest first. */
  refreshTokens: { digest: string; endsAt?: number }[];
  lastUsed: string;
}>('sessions');

/** What a team or a member chose, by key; the id is the team's or `memberPreferencesId`. */
export const preferences = kind<{ values: Record<string, unknown> }>('preferences');

export const memberPreferencesId = (teamId: string, accountId: string) => teamId + accountId;

/** Raised whenever the terms or the privacy policy change; members are then asked to agree again. */
export const POLICY_VERSION = '1.0';

/** Changes some preferences of a team or a member; the others stay. */
export function savePreferences(store: Store, id: string, values: Record<string, unknown>): void {
  store.transaction(() => {
    store.save(preferences, id, { values: { ...store.get(preferences, id)?.values, ...values } });
  });
}

export function digest(text: string): string {
  return createHash('sha256').update(text).digest('base64url');
}

export function hashPassword(password: string): { salt: string; hash: string } {
  const salt = randomBytes(16).toString('base64');
  return { salt, hash: scryptSync(password, salt, 32).toString('base64') };
}

export function isPassword(password: string, stored: { salt: string; hash: string }): boolean {
  return timingSafeEqual(scryptSync(password, stored.salt, 32), Buffer.from(stored.hash, 'base64'));
}

export function setPassword(store: Store, accountId: string, password: string): void {
  store.transaction(() => {
    store.save(passwords, accountId, hashPassword(password));
    store.update(accounts, accountId, { passwordUpdate: new Date().toISOString() });
  });
}
