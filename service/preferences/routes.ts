import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import {
  type Call,
  get,
  member,
  ownMembership,
  put,
  type Route,
  selfOr,
  signedIn,
} from '../server/routing.ts';
import { memberPreferencesId, POLICY_VERSION, preferencesOf, savePreferences } from './preferences.ts';

const teamPaths = paths.v1.teams;
const ownPaths = teamPaths.members.preferences;
const memberPaths = paths.v2.teams.members.preferences;

type MemberCall = Call<'{teamId}/{accountId}'>;

const ofMember = ({ store, params: { teamId, accountId } }: MemberCall) =>
  preferencesOf(store, memberPreferencesId(teamId, accountId));

/** Answers with one preference as the member chose it. */
const chosen = (key: string, otherwise: unknown) => (call: MemberCall) => ({
  value: ofMember(call)[key] ?? otherwise,
  scope: 'member-overridable',
});

const listTeamPreferences = ({ store, params }: Call<typeof teamPaths.getTeamPreferences>) =>
  Object.entries(preferencesOf(store, params.teamId)).map(([key, value]) => ({ key, value: String(value) }));

async function keepPolicyConsent({ store, params, body }: MemberCall) {
  const policyConsent = await body(
    object({ version: string().required(), lastAcceptedTerms: string().required() }),
  );
  savePreferences(store, memberPreferencesId(params.teamId, params.accountId), { policyConsent });
}

export const preferenceRoutes: Route[] = [
  get(paths.v1.config.getAppConfig, signedIn, ({ store }) => ({
    policyVersion: preferencesOf(store, 'app').policyVersion ?? POLICY_VERSION,
  })),
  get(teamPaths.getTeamPreferences, member, listTeamPreferences),
  get(ownPaths.getPolicyConsent, ownMembership, (call) => ofMember(call).policyConsent ?? {}),
  put(ownPaths.setPolicyConsent, ownMembership, keepPolicyConsent),
  get(memberPaths.getRecordingMode, selfOr('members.view_team'), chosen('recordingMode', null)),
  get(memberPaths.getMeetingPrivacy, selfOr('members.view_team'), chosen('privacy', false)),
  get(memberPaths.getMemberRecordFromStart, selfOr('members.view_team'), chosen('recordFromStart', true)),
  get(memberPaths.getPlayConsentMessage, selfOr('members.view_team'), chosen('playConsentMessage', true)),
  get(
    memberPaths.getRecordingConsentLanguage,
    selfOr('members.view_team'),
    chosen('recordingConsentLanguage', 'en-US'),
  ),
];
