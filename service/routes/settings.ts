import { paths } from '../../src/core/api/paths.ts';
import { memberPreferencesId, preferences } from '../records.ts';
import { get, type Route, selfOr } from '../routing.ts';

const memberPaths = paths.v2.teams.members.preferences;

/** Reads a preference as the member chose it. */
function preference(path: (typeof memberPaths)[keyof typeof memberPaths], key: string, otherwise: unknown) {
  return get(path, selfOr('members.view_team'), ({ store, params: { teamId, accountId } }) => ({
    value: store.get(preferences, memberPreferencesId(teamId, accountId))?.values[key] ?? otherwise,
    scope: 'member-overridable',
  }));
}

export const settingsRoutes: Route[] = [
  preference(memberPaths.getRecordingMode, 'recordingMode', null),
  preference(memberPaths.getMeetingPrivacy, 'privacy', false),
];
