import { mixed } from 'yup';
import type { PreferenceScope } from '../../src/preferences/member-preferences.ts';
import {
  definitionOf,
  isPreferenceValue,
  type MemberPreferences,
  PREFERENCE_NAMES,
  PREFERENCES,
  type PreferenceName,
  teamKeyOf,
} from '../../src/preferences/preference-table.ts';
import type { TeamAppSetting } from '../../src/preferences/team-defaults.ts';
import { type MemberOfTeam, memberships } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, MemberContext, Sends, TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { forgetPreference, memberPreferencesId, preferencesOf, savePreferences } from './preferences.ts';

interface TeamDefault {
  scope: PreferenceScope;
  value: unknown;
}

/** Defaults that a team has set for its members; the id is the team's. */
const teamDefaults = kind<{ values: Partial<Record<PreferenceName, TeamDefault>> }>('team-defaults');

/** Default of a preference. Where the team has set none, the initial value holds and members may choose. */
function teamDefaultOf(store: Store, teamId: string, name: PreferenceName): TeamDefault {
  const { initial, absent } = definitionOf(name);
  const stored = store.get(teamDefaults, teamId)?.values[name];
  return stored ?? { scope: 'member-overridable', value: initial ?? absent };
}

/** Value in force for a member. The scope tells whether the team has fixed it. */
function readPreference(
  store: Store,
  { teamId, accountId }: MemberOfTeam,
  name: PreferenceName,
): TeamDefault {
  const { scope, value } = teamDefaultOf(store, teamId, name);
  const own = preferencesOf(store, memberPreferencesId(teamId, accountId));
  return { scope, value: scope !== 'team-locked' && Object.hasOwn(own, name) ? own[name] : value };
}

/** Preference in force for a member. A meeting goes by its owner's. */
export const preferenceOf = <Name extends PreferenceName>(store: Store, member: MemberOfTeam, name: Name) =>
  readPreference(store, member, name).value as MemberPreferences[Name];

/** Answers with the preferences that are read at one address: a single one by itself, several by name. */
export const answerPreferences =
  (names: PreferenceName[]) =>
  ({ store, params }: MemberContext): TeamDefault | Partial<Record<PreferenceName, TeamDefault>> => {
    const answers = names.map((name) => [name, readPreference(store, params, name)] as const);
    return PREFERENCES[names[0]!].isNested ? Object.fromEntries(answers) : answers[0]![1];
  };

function check(isRight: boolean): asserts isRight {
  if (!isRight) throw new Refusal(400, 'validation_error');
}

const someChoices = mixed<Record<string, unknown>>().required();

/** Stores the preferences that the request brings. */
export const choosePreferences =
  (names: PreferenceName[]) => async (context: MemberContext & Sends<typeof someChoices>) => {
    const { store, params } = context;
    const body = Object(await context.body(someChoices));
    const values = Object.fromEntries(
      names.flatMap((name) => {
        const field = PREFERENCES[name].field ?? name;
        return Object.hasOwn(body, field) ? [[name, body[field]]] : [];
      }),
    );
    const chosen = Object.keys(values) as PreferenceName[];
    check(chosen.length > 0 && chosen.every((name) => isPreferenceValue(definitionOf(name), values[name])));
    store.transaction(() => {
      const isLocked = chosen.some(
        (name) => teamDefaultOf(store, params.teamId, name).scope === 'team-locked',
      );
      if (isLocked) throw new Refusal(403, 'preference_locked');
      savePreferences(store, memberPreferencesId(params.teamId, params.accountId), values);
    });
  };

export const listTeamDefaults = ({ store, params }: TeamContext): TeamAppSetting[] =>
  PREFERENCE_NAMES.map((name) => {
    const { scope, value } = teamDefaultOf(store, params.teamId, name);
    return { key: teamKeyOf(name), scope, teamValue: value, effectiveValue: value };
  });

const aDefault = mixed<Pick<TeamAppSetting, 'scope' | 'teamValue'>>().required();

/** Sets a default for the team. When it is fixed, members' own choices are dropped. */
export async function setTeamDefault(
  context: Context<'{teamId}/{key}'> & Sends<typeof aDefault>,
): Promise<void> {
  const { store, params } = context;
  const name = PREFERENCE_NAMES.find((one) => teamKeyOf(one) === params.key);
  if (!name) throw new Refusal(404, 'preference_not_found');
  const { scope, teamValue }: Partial<TeamAppSetting> = Object(await context.body(aDefault));
  // Null stands for the value that holds without a choice.
  const value = teamValue ?? definitionOf(name).absent;
  check(scope === 'team-locked' || scope === 'member-overridable');
  check(teamValue !== undefined && isPreferenceValue(definitionOf(name), value));
  const { teamId } = params;
  store.transaction(() => {
    const values = { ...store.get(teamDefaults, teamId)?.values, [name]: { scope, value } };
    store.save(teamDefaults, teamId, { values });
    if (scope !== 'team-locked') return;
    for (const { accountId } of store.find(memberships, { teamId })) {
      forgetPreference(store, memberPreferencesId(teamId, accountId), name);
    }
  });
}
