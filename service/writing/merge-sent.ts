import { beside } from '../server/beside.ts';
import { type Merged, mergeWithStored } from './merge-edits.ts';

const thread = beside<typeof import('./merge-edits.ts')>(new URL('./merge-edits.ts', import.meta.url));

/** Characters of texts that are merged sooner than a thread could be asked. */
const SHORT = 10_000;

/**
 * The text to be stored when one is sent, with what somebody else has written since. `basis` holds the texts in whose
 * place it was written: the one that was stored then, and later ones that were sent without an answer. Without any, the
 * text takes the stored one's place.
 */
export async function mergeSent(basis: string[], text: string, stored: string): Promise<Merged> {
  if (basis.length === 0 || basis.includes(stored)) return { text, isDisputed: false };
  const isShort = [...basis, text, stored].join('').length <= SHORT;
  return (isShort ? mergeWithStored : thread.mergeWithStored)(basis, text, stored);
}
