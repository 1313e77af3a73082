import { inTurn } from './in-turn.ts';
import { Refusal } from './refusal.ts';

// Optimistic locking: `changeStored` of the interface is the other half.

/** Number of the latest change. The first one is the time, so that the numbers go on after a restart. */
let latest = Date.now();
export const latestChange = (): number => latest;

/** Numbers of the latest changes by their addresses. What happened up to `forgotten` may have been at any address. */
const known = new Map<string, number>();
let forgotten = latest;
const MOST_KNOWN = 10_000;

async function makeAndRemember<Result>(address: string, make: () => Result): Promise<Awaited<Result>> {
  try {
    return await make();
  } finally {
    if (known.size >= MOST_KNOWN) {
      known.clear();
      forgotten = latest;
    }
    known.set(address, ++latest);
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
    if ((known.get(address) ?? forgotten) > Number(knownToSender)) throw new Refusal(412, 'overtaken');
    return makeAndRemember(address, make);
  });
}
