import { createHash } from 'node:crypto';

/** What is stored of a secret that only its holder may know. */
export function digest(text: string): string {
  return createHash('sha256').update(text).digest('base64url');
}
