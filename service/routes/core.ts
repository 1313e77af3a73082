import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { answerPicture } from '../pictures.ts';
import {
  accounts,
  memberPreferencesId,
  memberships,
  POLICY_VERSION,
  preferences,
  savePreferences,
  teams,
} from '../records.ts';
import { anyone, get, member, ownMembership, put, type Route, self, selfOr, signedIn } from '../routing.ts';

const teamPaths = paths.v1.teams;
const memberPreferences = teamPaths.members.preferences;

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
  // The team's cover picture, or the caller's own in the team.
  get(teamPaths.getTeamBanner, member, ({ caller, files, params, query }) => {
    const owner = query.get('scope') === 'team' ? 'team' : caller.account.$id;
    return answerPicture(files, `teams/${params.teamId}/banners/${owner}`);
  }),
  get(memberPreferences.getPolicyConsent, ownMembership, ({ store, params: { teamId, accountId } }) => {
    return store.get(preferences, memberPreferencesId(teamId, accountId))?.values.policyConsent ?? {};
  }),
  put(memberPreferences.setPolicyConsent, ownMembership, async ({ store, params, body }) => {
    const policyConsent = await body(
      object({ version: string().required(), lastAcceptedTerms: string().required() }),
    );
    savePreferences(store, memberPreferencesId(params.teamId, params.accountId), { policyConsent });
  }),
  get(teamPaths.members.getMembers, selfOr('members.view_team'), ({ store, params }) => {
    const membership = store.first(memberships, { teamId: params.teamId, accountId: params.accountId });
    const account = store.get(accounts, params.accountId);
    return membership && { ...membership, name: account?.name, email: account?.email };
  }),
];
