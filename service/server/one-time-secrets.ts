import { randomBytes } from 'node:crypto';
import { milliseconds } from 'date-fns/milliseconds';
import { digest } from './digest.ts';
import { Refusal } from './refusal.ts';
import { type Condition, field, kind, type Store } from './store.ts';

type Purpose = 'sign-in' | 'password' | 'email';

const oneTimeSecrets = kind<{ accountId: string; purpose: Purpose; digest: string; expires: number }>(
  'one-time-secrets',
);

export type Lifetime = { minutes: number } | { hours: number };

/** Time for which a mailed link works. Its mail tells it. */
export const linkLifetimes: Record<Purpose, Lifetime> = {
  'sign-in': { minutes: 15 },
  password: { hours: 1 },
  email: { hours: 24 },
};

/** Most links for one purpose that wait in somebody's mailbox. Anybody can have them mailed. */
const MOST_WAITING = 10;

function removeExpired(store: Store): void {
  const isExpired: Condition = [`${field('expires')} < ?`, Date.now()];
  for (const { $id } of store.findPage(oneTimeSecrets, [isExpired], { orderBy: 'id', limit: -1 })) {
    store.remove(oneTimeSecrets, $id);
  }
}

/**
 * Makes the secret of a mailed link. It works once, for its purpose, until it expires. Undefined while enough others wait
 * there, which all work.
 */
export function issueSecret(store: Store, purpose: Purpose, accountId: string): string | undefined {
  return store.transaction(() => {
    removeExpired(store);
    if (store.find(oneTimeSecrets, { accountId, purpose }).length >= MOST_WAITING) return undefined;
    const secret = randomBytes(32).toString('base64url');
    const expires = Date.now() + milliseconds(linkLifetimes[purpose]);
    store.insert(oneTimeSecrets, { accountId, purpose, digest: digest(secret), expires });
    return secret;
  });
}

/** Whether a secret would be taken now. */
export const isSecret = (store: Store, purpose: Purpose, secret: string): boolean =>
  (store.first(oneTimeSecrets, { purpose, digest: digest(secret) })?.expires ?? 0) >= Date.now();

/** Uses up a secret and gives the account for which it was made. */
export function redeemSecret(store: Store, purpose: Purpose, secret: string): string {
  const issued = store.transaction(() => {
    const found = store.first(oneTimeSecrets, { purpose, digest: digest(secret) });
    return found && store.remove(oneTimeSecrets, found.$id) ? found : undefined;
  });
  if (!issued || issued.expires < Date.now()) {
    throw new Refusal(400, 'invalid_or_expired_otp', 'This link was used before or has expired.');
  }
  return issued.accountId;
}

/** Ends the mailed links that let whoever opens them into the account. */
export function endSecrets(store: Store, accountId: string): void {
  for (const { $id, purpose } of store.find(oneTimeSecrets, { accountId })) {
    if (purpose !== 'email') store.remove(oneTimeSecrets, $id);
  }
}
