import { type QueryClient, queryOptions, skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import {
  definitionOf,
  findOption,
  type MemberPreferences,
  PREFERENCES,
  type PreferenceName,
} from './preference-table.ts';

export type PreferenceScope = 'team-locked' | 'member-overridable';

/** The value that applies to a member in a team, and whether the member may change it. */
interface MemberPreferenceValue<Value> {
  value: Value;
  scope: PreferenceScope;
}

export interface MembershipIds {
  teamId?: string;
  accountId?: string;
}

async function getPreference(name: PreferenceName, { teamId, accountId }: Required<MembershipIds>) {
  const path = endpoints.v2.teams.members.preferences[PREFERENCES[name].read](teamId, accountId);
  return (await instance.get(path)).data.data;
}

/** The preference's part of a read. Some reads return several preferences, each under its name. */
const pick = <Name extends PreferenceName>(name: Name, answer: object) =>
  (PREFERENCES[name].isNested ? answer[name as keyof typeof answer] : answer) as MemberPreferenceValue<
    MemberPreferences[Name]
  >;

const preferenceKey = (name: PreferenceName, { teamId, accountId }: MembershipIds) => [
  PREFERENCES[name].queryKey,
  accountId,
  teamId,
];

const preferenceQuery = <Name extends PreferenceName>(name: Name, { teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: preferenceKey(name, { teamId, accountId }),
    queryFn: teamId && accountId ? () => getPreference(name, { teamId, accountId }) : skipToken,
    select: (answer) => pick(name, answer),
  });

/** A preference's value at this moment, for use outside of a component's rendering. */
export async function readPreference<Name extends PreferenceName>(
  queryClient: QueryClient,
  name: Name,
  member: Required<MembershipIds>,
): Promise<MemberPreferences[Name]> {
  return pick(name, await queryClient.fetchQuery(preferenceQuery(name, member))).value;
}

export const usePreference = <Name extends PreferenceName>(name: Name, member: MembershipIds) =>
  useQuery(preferenceQuery(name, member));

/**
 * A new value, or a function that derives it from the newest stored one, for lists that change entry by
 * entry.
 */
export type ValueChange = { value: unknown } | { change: (newest: unknown) => unknown };

export async function applyChange(change: ValueChange, readNewest: () => Promise<unknown>): Promise<unknown> {
  return 'value' in change ? change.value : change.change(await readNewest());
}

const { members, setPrivacy } = endpoints.v1.teams;
const writePaths = { ...members.preferences, setPrivacy };

type PreferenceChange = Required<MembershipIds> & { name: PreferenceName } & ValueChange;

/** Stores the member's choice and returns it. */
async function setPreference({ name, teamId, accountId, ...change }: PreferenceChange) {
  const { write, field = name } = PREFERENCES[name];
  return changeStored(async (unlessOvertaken) => {
    const value = await applyChange(
      change as ValueChange,
      async () => pick(name, await getPreference(name, { teamId, accountId })).value,
    );
    await instance.request({
      // The bots' three preferences share one record, so a change must send only its own part.
      method: write === 'botPreferences' ? 'patch' : 'put',
      url: writePaths[write](teamId, accountId),
      data: { [field]: value },
      ...unlessOvertaken,
    });
    return value;
  });
}

/** The chosen options as text for an alert. For an announcement that is its language. */
function wordChoice(queryClient: QueryClient, request: PreferenceChange, value: unknown): string {
  const { name } = request;
  if (name === 'playConsentMessage') {
    const language = 'recordingConsentLanguageCode';
    const known = queryClient.getQueryData<object>(preferenceKey(language, request));
    return findOption(definitionOf(language), known && pick(language, known).value)?.name ?? '';
  }
  const chosen = Array.isArray(value) ? value : [value];
  return chosen.map((one) => findOption(definitionOf(name), one)?.name).join(', ');
}

export function useSetPreference(name: PreferenceName) {
  const queryClient = useQueryClient();
  return useChange(setPreference, {
    inTurn: `preference ${name}`,
    refresh: (request) => [preferenceKey(request.name, request)],
    success: (request, value) =>
      definitionOf(request.name).success?.(value, wordChoice(queryClient, request, value)),
  });
}

/** The way in which the member's meetings are recorded. */
export const useRecordingMode = (member: MembershipIds) => usePreference('recordingMode', member);

/** Whether the member's meetings are private from the start. */
export const useGetPrivacy = (member: MembershipIds) => usePreference('privacy', member);
