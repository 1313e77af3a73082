import { countDays, type PassedDays } from '../../src/core/count-days.ts';
import { kind, type Store } from './store.ts';

const passedDays = kind<PassedDays>('passed-days');

/** Days that have passed so far. Asked all the time while the service runs. */
export function daysPassed(store: Store): number {
  const known = store.get(passedDays, 'days');
  const now = countDays(known);
  // Noted once an hour, and whenever the clock has jumped.
  const isDue =
    !known || now.days - known.days >= 1 / 24 || now.doubted !== known.doubted || now.before !== known.before;
  if (isDue) store.save(passedDays, 'days', now);
  return now.days;
}
