import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import { endSecrets } from './one-time-secrets.ts';
import { accounts } from './records.ts';
import { kind, type Store } from './store.ts';

export interface StoredPassword {
  salt: string;
  hash: string;
}

/** Passwords by account id, kept apart from the accounts so that no answer can carry them. */
export const passwords = kind<StoredPassword>('passwords');

export function hashPassword(password: string): StoredPassword {
  const salt = randomBytes(16).toString('base64');
  return { salt, hash: scryptSync(password, salt, 32).toString('base64') };
}

export function isPassword(password: string, stored: StoredPassword): boolean {
  return timingSafeEqual(scryptSync(password, stored.salt, 32), Buffer.from(stored.hash, 'base64'));
}

/** Sets a password. Links that were mailed before end with the old one, since somebody else may know them. */
export function setPassword(store: Store, accountId: string, password: string): void {
  store.transaction(() => {
    store.save(passwords, accountId, hashPassword(password));
    endSecrets(store, accountId);
    store.update(accounts, accountId, ({ prefs }) => ({
      passwordUpdate: new Date().toISOString(),
      prefs: { ...prefs, onboardingPasswordReset: true },
    }));
  });
}
