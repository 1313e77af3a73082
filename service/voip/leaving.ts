import { callerIds } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { freeSeats } from './calling-packages.ts';
import { numbersOf } from './phone-numbers.ts';

/** Frees the numbers and seats of a member who leaves the team for others. */
export function takeBackLines(store: Store, teamId: string, accountId: string): void {
  for (const number of numbersOf(store, teamId)) {
    if (number.accountId === accountId) store.update(callerIds, number.$id, { accountId: null });
  }
  freeSeats(store, teamId, accountId);
}
