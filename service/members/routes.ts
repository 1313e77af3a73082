import { paths } from '../../src/core/api/paths.ts';
import { accounts, memberships } from '../server/records.ts';
import { type Call, get, member, type Route, selfOr } from '../server/routing.ts';

const teamPaths = paths.v1.teams;

function listMembers({ store, caller, params: { teamId }, query }: Call<typeof teamPaths.listTeamMembers>) {
  // Every member reads this list for the dashboard's filters; without the right to see others it is short.
  const seesAll = caller.may(teamId, 'members.view_team');
  const visible = store
    .find(memberships, { teamId })
    .filter(({ accountId }) => seesAll || accountId === caller.account.$id);
  const limit = Number(query.get('limit')) || 25;
  const start = (Number(query.get('page')) || 0) * limit;
  return {
    total: visible.length,
    memberships: visible.slice(start, start + limit).map((membership) => {
      const account = store.get(accounts, membership.accountId);
      return { ...membership, name: account?.name ?? '', email: account?.email ?? '' };
    }),
  };
}

function readMember({ store, params: { teamId, accountId } }: Call<typeof teamPaths.members.getMembers>) {
  const membership = store.first(memberships, { teamId, accountId });
  const account = store.get(accounts, accountId);
  return membership && { ...membership, name: account?.name, email: account?.email };
}

export const memberRoutes: Route[] = [
  get(teamPaths.listTeamMembers, member, listMembers),
  get(teamPaths.members.getMembers, selfOr('members.view_team'), readMember),
];
