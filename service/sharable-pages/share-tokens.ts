import { jwtVerify, SignJWT } from 'jose';
import { EXPIRY_OPTIONS } from '../../src/sharing/page-tables.ts';
import { Refusal } from '../server/refusal.ts';
import type { Store } from '../server/store.ts';

/** Key for share tokens alone, so that none of them passes for a session's token. */
const signingKey = (store: Store) => Buffer.from(store.secret('share-tokens'), 'base64');

export function readLifetime(expiresIn: string | undefined) {
  const lifetime = EXPIRY_OPTIONS.find(({ value }) => value === expiresIn);
  if (!lifetime) throw new Refusal(400, 'validation_error', 'This is no lifetime of a link.');
  return lifetime;
}

/** Token with which one page can be read, and nothing else. */
export function issueShareToken(store: Store, pageId: string, days: number): Promise<string> {
  return new SignJWT()
    .setProtectedHeader({ alg: 'HS256' })
    .setSubject(pageId)
    .setExpirationTime(`${days}d`)
    .sign(signingKey(store));
}

/** Checks a token for a page. Gives the time at which it expires, in milliseconds since 1970. */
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
