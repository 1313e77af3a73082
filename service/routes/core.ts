import { paths } from '../../src/core/api/paths.ts';
import { accounts, memberships, preferences, teams } from '../records.ts';
import { anyone, get, member, type Route, self, selfOr, signedIn } from '../routing.ts';

/** Raised whenever the terms or the privacy policy change; members are then asked to agree again. */
const POLICY_VERSION = '1.0';

const teamPaths = paths.v1.teams;

/** Accounts, teams and the settings that the signed-in frame reads when it opens. */
export const coreRoutes: Route[] = [
  get(paths.v1.ping, anyone, () => new Response('Pong')),
  get(paths.v1.config.getAppConfig, signedIn, ({ store }) => ({
    policyVersion: store.get(preferences, 'app')?.values.policyVersion ?? POLICY_VERSION,
  })),
  get(paths.v1.accounts.getAccountDetails, self, ({ caller }) => ({ account: caller.account })),
  get(teamPaths.getTeams, signedIn, ({ caller, store }) =>
    [...caller.teams.keys()].map((id) => store.get(teams, id)).filter((team) => team !== undefined),
  ),
  get(teamPaths.getTeamPreferences, member, ({ store, params }) =>
    Object.entries(store.get(preferences, params.teamId)?.values ?? {}).map(([key, value]) => ({
      key,
      value: String(value),
    })),
  ),
  get(teamPaths.members.getMembers, selfOr('members.view_team'), ({ store, params }) => {
    const membership = store.first(memberships, { teamId: params.teamId, accountId: params.accountId });
    const account = store.get(accounts, params.accountId);
    return membership && { ...membership, name: account?.name, email: account?.email };
  }),
];
