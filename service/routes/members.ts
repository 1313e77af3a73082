import { paths } from '../../src/core/api/paths.ts';
import { accounts, memberships } from '../records.ts';
import { get, member, type Route } from '../routing.ts';

export const memberRoutes: Route[] = [
  get(paths.v1.teams.listTeamMembers, member, ({ store, caller, params, query }) => {
    const { teamId } = params;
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
  }),
];
