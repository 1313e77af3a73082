import { setTimeout as pause } from 'node:timers/promises';

// Yields to the event loop within long work.

/** Time in which a request is read and answered. That takes several turns of the process, so that one is not enough. */
const ANSWER_MS = 2;

let last: Promise<unknown> = Promise.resolve();

/**
 * Waits until requests that have arrived were answered. Of several that wait, each goes on in a turn of its own, so that
 * their work doesn't add up.
 */
export function letOthersWork(): Promise<unknown> {
  last = last.then(() => pause(ANSWER_MS));
  return last;
}
