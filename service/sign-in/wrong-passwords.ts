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
 * Wrong tries by e-mail address, known or not; the latest stand last. Those from browsers in which the member has signed in
 * before count by themselves: else anybody could keep the member out.
 */
const wrongTries = new Map<string, WrongTries>();

function triesOf(email: string): WrongTries {
  const found = wrongTries.get(email);
  return found && Date.now() - found.latest < FORGOTTEN_AFTER_MS ? found : { count: 0, latest: 0 };
}

/** Refuses a try that comes too early: each wrong password beyond the first few doubles the wait. */
export function checkWait(email: string): void {
  const { count, latest } = triesOf(email);
  const wait = count < FREE_TRIES ? 0 : Math.min(2 ** (count - FREE_TRIES) * 1000, LONGEST_WAIT_MS);
  if (Date.now() < latest + wait) throw new Refusal(429, 'too_many_requests');
}

export function countWrongPassword(email: string): void {
  const count = triesOf(email).count + 1;
  wrongTries.delete(email);
  wrongTries.set(email, { count, latest: Date.now() });
  const [oldest] = wrongTries.keys();
  if (oldest !== undefined && wrongTries.size > MOST_ADDRESSES) wrongTries.delete(oldest);
}

export const forgetWrongPasswords = (email: string): void => void wrongTries.delete(email);
