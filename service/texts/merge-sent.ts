import { beside } from '../server/beside.ts';
import { SHORT } from './change-text.ts';
import { type Merged, mergeWithStored } from './merge-edits.ts';

const thread = beside<typeof import('./merge-edits.ts')>(new URL('./merge-edits.ts', import.meta.url));

/** Merges as `mergeWithStored` does, beside the process that answers. Without a basis, the text replaces the stored one. */
export async function mergeSent(basis: string[], text: string, stored: string): Promise<Merged> {
  if (basis.length === 0 || basis.includes(stored)) return { text, isDisputed: false };
  const isShort = [...basis, text, stored].join('').length <= SHORT;
  return (isShort ? mergeWithStored : thread.mergeWithStored)(basis, text, stored);
}
