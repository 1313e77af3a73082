import { findAll, readAll } from '../server/read-long-lists.ts';
import { accounts, membershipList } from '../server/records.ts';
import type { Condition, Store } from '../server/store.ts';

/** Members of a team with their names, in the order in which they came. */
export async function namedMembers(store: Store, teamId: string, ...conditions: Condition[]) {
  const ofTeam: Condition = ['teamId = ?', teamId];
  const found = await findAll(store, membershipList, [ofTeam, ...conditions], 'createdAt, place');
  const known = await readAll(
    store,
    accounts,
    found.map(({ accountId }) => accountId),
  );
  return found.map(({ accountId, roleId }) => ({
    accountId,
    roleId,
    name: known.get(accountId)?.name ?? '',
  }));
}
