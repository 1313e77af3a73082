import { paths } from '../../src/core/api/paths.ts';
import { typesFor } from '../meeting-types.ts';
import { meetingTypes } from '../meetings.ts';
import { Refusal } from '../refusal.ts';
import { get, member, type Route } from '../routing.ts';

export const meetingTypeRoutes: Route[] = [
  get(paths.v1.teams.meetingTypes.getMeetingTypes, member, ({ store, caller, params, query }) => ({
    meetingTypes: typesFor(store, caller, params.teamId).filter(
      ({ disabled, status }) =>
        (query.get('includeDisabled') === 'true' || !disabled) &&
        (query.get('includeDraft') === 'true' || status !== 'draft'),
    ),
  })),
  get(paths.v2.teams.meetingTypes.getMeetingType, member, ({ store, caller, params }) => {
    const meetingType = store.get(meetingTypes, params.meetingTypeId);
    // A colleague's personal type is not offered to others, but names the colleague's meetings.
    const visible =
      meetingType?.teamId === params.teamId &&
      (meetingType.createdBy === caller.account.$id || caller.may(params.teamId, 'meeting-types.view_team'));
    if (!visible) throw new Refusal(404, 'meeting_type_not_found');
    return { meetingType };
  }),
];
