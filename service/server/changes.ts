import { digest } from './digest.ts';
import { inTurn } from './in-turn.ts';
import { Refusal } from './refusal.ts';

// Optimistic locking: `changeStored` of the interface is the other half.

/** Number of the latest change. The first one is the time, so that the numbers go on after a restart. */
let latest = Date.now();
export const latestChange = (): number => latest;

/**
 * Numbers of the latest changes by the digests of their addresses, which can be long. What happened up to `forgotten` may have
 * been at any address.
 */
const known = new Map<string, number>();
let forgotten = latest;
const MOST_KNOWN = 10_000;

function remember(address: string): void {
  const key = digest(address);
  // The latest stand last.
  known.delete(key);
  known.set(key, ++latest);
  const [oldest] = known;
  if (!oldest || known.size <= MOST_KNOWN) return;
  known.delete(oldest[0]);
  forgotten = oldest[1];
}

async function makeAndRemember<Result>(address: string, make: () => Result): Promise<Awaited<Result>> {
  try {
    return await make();
  } finally {
    remember(address);
  }
}

/**
 * Makes a change. One that sends a whole list or record tells the latest change that its sender knew of before reading it:
 * it is refused if there was a later one at this address, which it would take back.
 */
export function makeChange<Result>(
  address: string,
  knownToSender: string | null,
  make: () => Result,
): Promise<Awaited<Result>> {
  if (knownToSender === null) return makeAndRemember(address, make);
  return inTurn(address, () => {
    if ((known.get(digest(address)) ?? forgotten) > Number(knownToSender))
      throw new Refusal(412, 'overtaken');
    return makeAndRemember(address, make);
  });
}
