import type { CallerIdNumber } from '../src/core/caller-ids.ts';
import { kind, type Store } from './store.ts';

export const callerIds = kind<Omit<CallerIdNumber, '$id'> & { teamId: string; accountId: string }>(
  'caller-ids',
);

/** The numbers from which a member may call: the own ones and those that the team shares. */
export function callerIdsOf(store: Store, teamId: string, accountId: string) {
  return store
    .find(callerIds, { teamId })
    .filter((number) => number.scope === 'team' || number.accountId === accountId);
}
