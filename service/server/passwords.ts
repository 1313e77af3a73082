import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { inTurn } from './in-turn.ts';
import { endSecrets } from './one-time-secrets.ts';
import { accounts } from './records.ts';
import { endSessions, readCaller } from './sessions.ts';
import { kind, type Store } from './store.ts';

export interface StoredPassword {
  salt: string;
  hash: string;
}

/** Passwords by account id, kept apart from the accounts so that no answer can carry them. */
export const passwords = kind<StoredPassword>('passwords');

const LENGTH = 32;
const deriveNow = promisify<string, string, number, Buffer>(scrypt);

/** Who sends a password: members whom a session or their browser shows, or strangers. */
type Sender = 'members' | 'strangers';

/**
 * Derivation that takes a while, as it has to, beside the thread that answers everybody. Each kind of sender has one at a time:
 * thousands that strangers send hold up neither members nor what else is worked on there, such as the tokens of requests.
 */
const derive = (password: string, salt: string, sender: Sender): Promise<Buffer> =>
  inTurn(`passwords of ${sender}`, () => deriveNow(password, salt, LENGTH));

const newSalt = () => randomBytes(16).toString('base64');

export async function hashPassword(password: string): Promise<StoredPassword> {
  const salt = newSalt();
  return { salt, hash: (await derive(password, salt, 'members')).toString('base64') };
}

/** Hash of a password while the service starts and nobody waits for an answer. */
export function hashAtStart(password: string): StoredPassword {
  const salt = newSalt();
  return { salt, hash: scryptSync(password, salt, LENGTH).toString('base64') };
}

export async function isPassword(
  password: string,
  { salt, hash }: StoredPassword,
  sender: Sender = 'members',
): Promise<boolean> {
  return timingSafeEqual(await derive(password, salt, sender), Buffer.from(hash, 'base64'));
}

/**
 * Sets a password. What let anybody in before ends with the old one, since it may be somebody else's: mailed links, and all
 * sessions but the one in which the password is changed. That one may have ended itself while the password was hashed.
 */
export function setPassword(
  store: Store,
  accountId: string,
  password: StoredPassword,
  sessionId?: string,
): void {
  store.transaction(() => {
    if (sessionId !== undefined) readCaller(store, sessionId);
    store.save(passwords, accountId, password);
    endSecrets(store, accountId);
    endSessions(store, accountId, sessionId);
    store.update(accounts, accountId, ({ prefs }) => ({
      passwordUpdate: new Date().toISOString(),
      prefs: { ...prefs, onboardingPasswordReset: true },
    }));
  });
}
