import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { PolicyConsent } from '../../src/core/policy-consent.ts';
import { PREFERENCE_NAMES, PREFERENCES } from '../../src/preferences/preference-table.ts';
import {
  type Context,
  get,
  type MemberContext,
  may,
  member,
  ownMembership,
  ownSettings,
  patch,
  put,
  type Sends,
  selfOr,
  signedIn,
} from '../server/routing.ts';
import {
  answerPreferences,
  choosePreferences,
  listTeamDefaults,
  setTeamDefault,
} from './member-preferences.ts';
import { chooseNotifications, listNotifications } from './notifications.ts';
import { memberPreferencesId, POLICY_VERSION, preferencesOf, savePreferences } from './preferences.ts';

const teamPaths = paths.v1.teams;
const ownPaths = teamPaths.members.preferences;
const writePaths = { ...ownPaths, setPrivacy: teamPaths.setPrivacy };
const memberPaths = paths.v2.teams.members.preferences;
const teamDefaultPaths = paths.v2.teams.preferences;

const ofMember = ({ store, params: { teamId, accountId } }: MemberContext) =>
  preferencesOf(store, memberPreferencesId(teamId, accountId));

const listTeamPreferences = ({ store, params }: Context<typeof teamPaths.getTeamPreferences>) =>
  Object.entries(preferencesOf(store, params.teamId)).map(([key, value]) => ({ key, value: String(value) }));

const readPolicyConsent = (context: MemberContext): PolicyConsent => ofMember(context).policyConsent ?? {};

const aConsent = object({ version: string().required(), lastAcceptedTerms: string().required() });

async function keepPolicyConsent({ store, params, body }: MemberContext & Sends<typeof aConsent>) {
  const policyConsent = await body(aConsent);
  savePreferences(store, memberPreferencesId(params.teamId, params.accountId), { policyConsent });
}

export const preferenceRoutes = [
  get(paths.v1.config.getAppConfig, signedIn, ({ store, settings }) => ({
    policyVersion: String(preferencesOf(store, 'app').policyVersion ?? POLICY_VERSION),
    /** Whether the service writes by plain rules. */
    lacksLanguageModel: !settings.languageModel,
    /** Whether the service plays the world outside: phones, other systems and webhooks. */
    playsOutside: true,
  })),
  get(teamPaths.getTeamPreferences, member, listTeamPreferences),
  get(ownPaths.getPolicyConsent, ownMembership, readPolicyConsent),
  put(ownPaths.setPolicyConsent, ownMembership, keepPolicyConsent),
  get(ownPaths.getTeamMemberNotificationsPreferences, ownMembership, listNotifications),
  patch(ownPaths.updateTeamMemberNotificationsPreferences, ownMembership, chooseNotifications),
  get(teamDefaultPaths.getAppSettings, may('settings:team.view'), listTeamDefaults),
  patch(teamDefaultPaths.setTeamAppSettings, may('settings:team.edit'), setTeamDefault),
  ...[...Map.groupBy(PREFERENCE_NAMES, (name) => PREFERENCES[name].read)].map(([path, names]) =>
    get(memberPaths[path], selfOr('members.view_team'), answerPreferences(names)),
  ),
  ...[...Map.groupBy(PREFERENCE_NAMES, (name) => PREFERENCES[name].write)].map(([path, names]) =>
    (path === 'botPreferences' ? patch : put)(writePaths[path], ownSettings, choosePreferences(names)),
  ),
];
