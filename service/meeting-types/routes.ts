import { paths } from '../../src/core/api/paths.ts';
import { Refusal } from '../server/refusal.ts';
import { type Call, get, member, type Route } from '../server/routing.ts';
import { isOffered, meetingTypes, typesFor } from './meeting-types.ts';

const teamPaths = paths.v1.teams.meetingTypes;
const typePaths = paths.v2.teams.meetingTypes;

function listTypes({ store, caller, params, query }: Call<typeof teamPaths.getMeetingTypes>) {
  const isWanted = (name: string) => query.get(name) === 'true';
  const found = typesFor(store, caller, params.teamId).filter(
    ({ disabled, status }) =>
      (isWanted('includeDisabled') || !disabled) && (isWanted('includeDraft') || status !== 'draft'),
  );
  return { meetingTypes: found };
}

/** The meeting type that a meeting's name speaks of. */
function detectType({ store, caller, params, query }: Call<typeof teamPaths.getSuggestedMeetingType>) {
  const name = query.get('meetingName')?.toLowerCase() ?? '';
  const types = typesFor(store, caller, params.teamId).filter(isOffered);
  return { meetingType: types.find((type) => name.includes(type.name.toLowerCase())) };
}

function readType({ store, caller, params }: Call<typeof typePaths.getMeetingType>) {
  const meetingType = store.get(meetingTypes, params.meetingTypeId);
  // A colleague's personal type is not offered to others, but names the colleague's meetings.
  const isVisible =
    meetingType?.teamId === params.teamId &&
    (meetingType.createdBy === caller.account.$id || caller.may(params.teamId, 'meeting-types.view_team'));
  if (!isVisible) throw new Refusal(404, 'meeting_type_not_found');
  return { meetingType };
}

export const meetingTypeRoutes: Route[] = [
  get(teamPaths.getMeetingTypes, member, listTypes),
  get(teamPaths.getSuggestedMeetingType, member, detectType),
  get(typePaths.getMeetingType, member, readType),
];
