import { usePermissions } from '../core/permissions.tsx';
import { TYPE_SCOPES } from '../core/scopes.ts';
import { type MeetingTypeOption, toMeetingTypeOptions } from '../meeting-types/meeting-type-selector.tsx';
import { useMeetingType, useMeetingTypes } from '../meeting-types/meeting-types.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';

/**
 * The types that the meeting can be given. Its own type comes first; it can't be chosen if the team doesn't
 * offer it, such as an archived type or a colleague's personal one.
 */
export function useMeetingTypeChoices({ teamId, meetingTypeId }: Meeting) {
  const { hasScope } = usePermissions();
  const mayView = TYPE_SCOPES.some(hasScope);
  const { data, isLoadingError, refetch } = useMeetingTypes(teamId, { enabled: mayView });
  // Other parts of the page may have loaded types that the member may not choose from.
  const types = mayView ? data : undefined;
  const isOffered = !meetingTypeId || types?.some(({ $id }) => $id === meetingTypeId);
  const { data: foreign } = useMeetingType(teamId, types && !isOffered ? meetingTypeId : undefined);
  const { data: members } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  const choices = types ? toMeetingTypeOptions(types) : [];
  if (!types || !foreign) return { choices, isLoadingError, refetch };
  const owner = members?.memberships.find(({ accountId }) => accountId === foreign.createdBy)?.name;
  const own: MeetingTypeOption = {
    id: foreign.$id,
    name: foreign.name,
    scope: 'team',
    disabled: true,
    owner,
  };
  return { choices: [own, ...choices], isLoadingError, refetch };
}
