import { Refusal } from '../server/refusal.ts';

// Rate limit for sign-in.

const FREE_TRIES = 5;
const LONGEST_WAIT_MS = 60_000;
const FORGOTTEN_AFTER_MS = 3_600_000;
const MOST_ADDRESSES = 10_000;

interface WrongTries {
  count: number;
  latest: number;
}

/**
 * Whose tries count together: those that strangers make with an address, known or not, those from a browser in which the
 * member has signed in before, and those within a session. Else anybody could keep a member out. What is sent stands last, so
 * that it can name none of the others.
 */
export type Trier = `stranger as ${string}` | `browser of ${string}` | `session ${string}`;

/** Wrong tries; the latest stand last. */
const wrongTries = new Map<Trier, WrongTries>();

function triesOf(trier: Trier): WrongTries {
  const found = wrongTries.get(trier);
  return found && Date.now() - found.latest < FORGOTTEN_AFTER_MS ? found : { count: 0, latest: 0 };
}

/** Refuses a try that comes too early: each wrong password beyond the first few doubles the wait. */
export function checkWait(trier: Trier): void {
  const { count, latest } = triesOf(trier);
  const wait = count < FREE_TRIES ? 0 : Math.min(2 ** (count - FREE_TRIES) * 1000, LONGEST_WAIT_MS);
  if (Date.now() < latest + wait) throw new Refusal(429, 'too_many_requests');
}

export function countWrongPassword(trier: Trier): void {
  const count = triesOf(trier).count + 1;
  wrongTries.delete(trier);
  wrongTries.set(trier, { count, latest: Date.now() });
  const [oldest] = wrongTries.keys();
  if (oldest !== undefined && wrongTries.size > MOST_ADDRESSES) wrongTries.delete(oldest);
}

export const forgetWrongPasswords = (trier: Trier): void => void wrongTries.delete(trier);
