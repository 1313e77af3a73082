import { workFor } from '../server/beside.ts';
import type { Store } from '../server/store.ts';
import { meetings } from './meetings.ts';

/** Does what a meeting needs, whoever has begun it. It counts as its owner's, so that nobody else's meetings wait for it. */
export const workForOwner = <Result>(store: Store, meetingId: string, work: () => Result): Result =>
  workFor(store.get(meetings, meetingId)?.accountId, work);
