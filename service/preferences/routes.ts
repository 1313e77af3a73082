import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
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
  type Route,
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
const memberPaths = paths.v2.teams.members.preferences;
const teamDefaultPaths = paths.v2.teams.preferences;

const ofMember = ({ store, params: { teamId, accountId } }: MemberContext) =>
  preferencesOf(store, memberPreferencesId(teamId, accountId));

const listTeamPreferences = ({ store, params }: Context<typeof teamPaths.getTeamPreferences>) =>
  Object.entries(preferencesOf(store, params.teamId)).map(([key, value]) => ({ key, value: String(value) }));

async function keepPolicyConsent({ store, params, body }: MemberContext) {
  const policyConsent = await body(
    object({ version: string().required(), lastAcceptedTerms: string().required() }),
  );
  savePreferences(store, memberPreferencesId(params.teamId, params.accountId), { policyConsent });
}

export const preferenceRoutes: Route[] = [
  get(paths.v1.config.getAppConfig, signedIn, ({ store, settings }) => ({
    policyVersion: preferencesOf(store, 'app').policyVersion ?? POLICY_VERSION,
    lacksLanguageModel: !settings.languageModel,
    playsOutside: true,
  })),
  get(teamPaths.getTeamPreferences, member, listTeamPreferences),
  get(ownPaths.getPolicyConsent, ownMembership, (context) => ofMember(context).policyConsent ?? {}),
  put(ownPaths.setPolicyConsent, ownMembership, keepPolicyConsent),
  get(ownPaths.getTeamMemberNotificationsPreferences, ownMembership, listNotifications),
  patch(ownPaths.updateTeamMemberNotificationsPreferences, ownMembership, chooseNotifications),
  get(teamDefaultPaths.getAppSettings, may('settings:team.view'), listTeamDefaults),
  patch(teamDefaultPaths.setTeamAppSettings, may('settings:team.edit'), setTeamDefault),
  ...[...Map.groupBy(PREFERENCE_NAMES, (name) => PREFERENCES[name].read)].map(([path, names]) =>
    get(memberPaths[path], selfOr('members.view_team'), answerPreferences(names)),
  ),
  ...[...Map.groupBy(PREFERENCE_NAMES, (name) => PREFERENCES[name].write)].map(([path, names]) =>
    (path === 'botPreferences' ? patch : put)(ownPaths[path], ownSettings, choosePreferences(names)),
  ),
];
