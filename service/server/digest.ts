import { createHash } from 'node:crypto';

/** Digest under which a secret is stored that only its holder may know. */
export function digest(text: string): string {
  return createHash('sha256').update(text).digest('base64url');
}
