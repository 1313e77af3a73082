import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { endSecrets } from './one-time-secrets.ts';
import { accounts } from './records.ts';
import { kind, type Store } from './store.ts';

export interface StoredPassword {
  salt: string;
  hash: string;
}

/** Passwords by account id, kept apart from the accounts so that no answer can carry them. */
export const passwords = kind<StoredPassword>('passwords');

const LENGTH = 32;
/** Derivation that takes a while, as it has to, beside the thread that answers everybody. */
const derive = promisify<string, string, number, Buffer>(scrypt);

const newSalt = () => randomBytes(16).toString('base64');

export async function hashPassword(password: string): Promise<StoredPassword> {
  const salt = newSalt();
  return { salt, hash: (await derive(password, salt, LENGTH)).toString('base64') };
}

/** Hash of a password while the service starts and nobody waits for an answer. */
export function hashAtStart(password: string): StoredPassword {
  const salt = newSalt();
  return { salt, hash: scryptSync(password, salt, LENGTH).toString('base64') };
}

export async function isPassword(password: string, { salt, hash }: StoredPassword): Promise<boolean> {
  return timingSafeEqual(await derive(password, salt, LENGTH), Buffer.from(hash, 'base64'));
}

/** Sets a password. Links that were mailed before end with the old one, since somebody else may know them. */
export function setPassword(store: Store, accountId: string, password: StoredPassword): void {
  store.transaction(() => {
    store.save(passwords, accountId, password);
    endSecrets(store, accountId);
    store.update(accounts, accountId, ({ prefs }) => ({
      passwordUpdate: new Date().toISOString(),
      prefs: { ...prefs, onboardingPasswordReset: true },
    }));
  });
}
