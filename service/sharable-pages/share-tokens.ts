import { jwtVerify, SignJWT } from 'jose';
import { EXPIRY_OPTIONS } from '../../src/sharing/page-tables.ts';
import { Refusal } from '../server/refusal.ts';
import type { Store } from '../server/store.ts';

/** A key of its own: no share token passes for a session's, and no session's for a share token. */
const signingKey = (store: Store) => Buffer.from(store.secret('share-tokens'), 'base64');

export function readLifetime(expiresIn: string | undefined) {
  const lifetime = EXPIRY_OPTIONS.find(({ value }) => value === expiresIn);
  if (!lifetime) throw new Refusal(400, 'validation_error', 'This is no lifetime of a link.');
  return lifetime;
}

/** Lets whoever holds it read one page, and nothing else. */
export function issueShareToken(store: Store, pageId: string, days: number): Promise<string> {
  return new SignJWT()
    .setProtectedHeader({ alg: 'HS256' })
    .setSubject(pageId)
    .setExpirationTime(`${days}d`)
    .sign(signingKey(store));
}

/** When a token for this page ends, in milliseconds since 1970. */
export async function checkShareToken(store: Store, token: string | null, pageId: string): Promise<number> {
  try {
    const { payload } = await jwtVerify(token ?? '', signingKey(store), {
      algorithms: ['HS256'],
      subject: pageId,
      requiredClaims: ['exp'],
    });
    return payload.exp! * 1000;
  } catch {
    throw new Refusal(403, 'share_link_refused', 'This link is not valid, or its time is over.');
  }
}
