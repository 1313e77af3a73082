/*
 * Reads a team's settings as one cached list and writes changes to single entries. A write doesn't
 * rely on that cache: it fetches the list again, takes from it whichever of value and scope the
 * change leaves out, and patches both together. Afterwards the list and the preference's own query
 * are refreshed.
 */
import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { applyChange, type PreferenceScope, type ValueChange } from './member-preferences.ts';
import {
  definitionOf,
  PREFERENCES,
  type PreferenceName,
  teamKeyOf,
  toTeamValue,
} from './preference-table.ts';

/** A team's setting for one of its members' preferences. */
export interface TeamAppSetting {
  /**
   * Matched against teamKeyOf(name), not against the preference's name itself.
   */
  key: string;
  /** Whether the value applies to everybody or only to members who have chosen nothing. */
  scope: PreferenceScope;
  /** The team's value; null or absent if it has set none. */
  teamValue?: unknown;
  /**
   * Shown in the tab, and taken as the stored value when teamValue is null or absent.
   */
  effectiveValue?: unknown;
}

async function getAppSettings({ teamId }: { teamId: string }): Promise<TeamAppSetting[]> {
  const path = endpoints.v2.teams.preferences.getAppSettings(teamId);
  return (await instance.get(path)).data.data;
}

const appSettingsKey = (teamId?: string) => ['app-settings', teamId];

/**
 * Without a team ID, skipToken keeps the query from running, so its data stays undefined.
 */
export const useAppSettings = (teamId?: string) =>
  useQuery(
    queryOptions({
      queryKey: appSettingsKey(teamId),
      queryFn: teamId ? () => getAppSettings({ teamId }) : skipToken,
    }),
  );

export const findAppSetting = (settings: TeamAppSetting[] | undefined, name: PreferenceName) =>
  settings?.find(({ key }) => key === teamKeyOf(name));

interface TeamDefaultChange {
  teamId: string;
  name: PreferenceName;
  /** The new value or the new scope; the other one stays as it is stored. */
  to: ValueChange | { scope: PreferenceScope };
}

async function setAppSettings({ teamId, name, to }: TeamDefaultChange): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    // Reading inside the callback means that every run of it merges the change into newly fetched
    // settings.
    const setting = findAppSetting(await getAppSettings({ teamId }), name);
    // Only null and undefined fall through: a teamValue of false is kept even if effectiveValue is
    // true.
    const stored = setting?.teamValue ?? setting?.effectiveValue ?? null;
    // The scope key alone tells the two kinds of change apart, here, in the success text and in
    // the tab's row, so a ValueChange must not have one.
    const isScope = 'scope' in to;
    const value = isScope ? stored : await applyChange(to, async () => stored);
    const content = {
      scope: isScope ? to.scope : (setting?.scope ?? 'member-overridable'),
      teamValue: toTeamValue(definitionOf(name), value),
    };
    const path = endpoints.v2.teams.preferences.setTeamAppSettings(teamId, teamKeyOf(name));
    await instance.patch(path, content, unlessOvertaken);
  });
}

const SCOPE_TEXTS = {
  'team-locked':
    'Switched to team-wide, individual overrides removed. All members will now use this value regardless of personal preferences.',
  'member-overridable':
    'Switched to per-member, members can now override this. Your team value becomes the default. Members can change it in their settings.',
};

/**
 * The name given here only labels the turn; the request and the refresh use the name inside each
 * change. Callers must pass the same one in both places.
 */
export const useSetAppSettings = (name: PreferenceName) =>
  useChange(setAppSettings, {
    inTurn: `team default ${name}`,
    // The second key belongs to the preference's own query, whose result can depend on the team's
    // default.
    refresh: ({ teamId, name }) => [appSettingsKey(teamId), [PREFERENCES[name].queryKey]],
    success: ({ to }) =>
      'scope' in to
        ? SCOPE_TEXTS[to.scope]
        : 'Team default saved. Use the Per Member or Team Wide selection to control whether members can override this.',
  });
