import { setTimeout as pause } from 'node:timers/promises';
import { currentAsker } from './beside.ts';
import { inTurn } from './in-turn.ts';

// Yields to the event loop within long work.

/** Time in which a request is read and answered. That takes several turns of the process, so that one is not enough. */
const ANSWER_MS = 2;

let last: Promise<unknown> = Promise.resolve();

/**
 * Waits until requests that have arrived were answered. Of several that wait, each goes on in a turn of its own, so that
 * their work doesn't add up. Members take turns, however much each of them does.
 */
export const letOthersWork = (accountId = currentAsker()): Promise<unknown> =>
  inTurn(`pauses of ${accountId}`, () => {
    last = last.then(() => pause(ANSWER_MS));
    return last;
  });

/** Time after which others' requests are answered in between. */
const LONGEST_TURN_MS = 10;

/** Lets others work where that is due. Gives the time since which this work goes on. */
export async function pauseIfDue(since: number): Promise<number> {
  if (performance.now() - since < LONGEST_TURN_MS) return since;
  await letOthersWork();
  return performance.now();
}

/** Works through a list, however long, some entries at a time, and lets others work in between. */
export async function inPortions<Entry, Result>(
  entries: Entry[],
  atOnce: number,
  work: (portion: Entry[], first: number) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  let since = performance.now();
  for (let first = 0; first < entries.length; first += atOnce) {
    since = await pauseIfDue(since);
    results.push(work(entries.slice(first, first + atOnce), first));
  }
  return results;
}
