import { tasksOf } from '../server/text-tasks.ts';
import type { Merged } from './merge-edits.ts';

const thread = tasksOf<typeof import('./merge-edits.ts')>(new URL('./merge-edits.ts', import.meta.url));

/** Merges as `mergeWithStored` does, beside the process that answers. Without a basis, the text replaces the stored one. */
export async function mergeSent(basis: string[], text: string, stored: string): Promise<Merged> {
  if (basis.length === 0 || basis.includes(stored)) return { text, isDisputed: false };
  return thread.mergeWithStored(basis, text, stored);
}
