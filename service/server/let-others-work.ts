import { setImmediate as nextTurn } from 'node:timers/promises';

let last: Promise<unknown> = Promise.resolve();

/**
 * Waits until requests that have arrived were answered. Of several that wait, each goes on in a turn of its own, so that
 * their work doesn't add up.
 */
export function letOthersWork(): Promise<unknown> {
  last = last.then(() => nextTurn());
  return last;
}
