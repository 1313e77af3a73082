import { finished, type Writable } from 'node:stream';
import { letOthersWork } from './let-others-work.ts';
import { Refusal } from './refusal.ts';

/** Most requests of a member that are worked on at once. A browser sends six. */
const MOST_AT_ONCE = 50;

/** Those of them that begin at once. Before each further one, others' requests are answered. */
const OF_BROWSER = 6;

/** Most others that wait. They hold nothing but what names them. */
const MOST_WAITING = 1000;

/** Requests of members: how many are worked on, and who waits for their places. */
const members = new Map<string, { atWork: number; waiting: (() => void)[] }>();

/**
 * Works on a member's request once there is a place for it, and says whether it had to wait. Its place is free again when the
 * answer has left: one that nobody reads stays in memory until then.
 */
export async function inPlace<Result>(
  accountId: string,
  answer: Writable | undefined,
  work: (hasWaited: boolean) => Promise<Result>,
): Promise<Result> {
  const requests = members.get(accountId) ?? { atWork: 0, waiting: [] };
  members.set(accountId, requests);
  const { waiting } = requests;
  const isFull = requests.atWork >= MOST_AT_ONCE;
  if (waiting.length >= MOST_WAITING) throw new Refusal(429, 'too_many_requests');
  if (isFull) await new Promise<void>((begin) => waiting.push(begin));
  else requests.atWork++;
  const leave = () => {
    const next = waiting.shift();
    if (next) next();
    else if (--requests.atWork === 0) members.delete(accountId);
  };
  try {
    const isOneOfMany = requests.atWork > OF_BROWSER;
    if (isOneOfMany) await letOthersWork(accountId);
    return await work(isFull || isOneOfMany);
  } finally {
    // What arrived together is worked on in one turn of the process, in which nobody else's request is.
    const leaveAfterTurn = () => void setImmediate(leave);
    if (answer) finished(answer, leaveAfterTurn);
    else leaveAfterTurn();
  }
}
