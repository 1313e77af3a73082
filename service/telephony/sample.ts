import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { callerIds } from './caller-ids.ts';

/** The number from which the owner calls. */
export function addSampleCallerId(store: Store, { teamId, accountId }: Member): void {
  store.insert(callerIds, {
    teamId,
    accountId,
    value: '+12025550143',
    type: 'callerId',
    scope: 'account',
  });
}
