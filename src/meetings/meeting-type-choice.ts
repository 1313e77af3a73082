import { usePermissions } from '../core/permissions.tsx';
import { TYPE_SCOPES } from '../core/scopes.ts';
import { GENERAL, type MeetingTypeOption } from '../meeting-types/meeting-type-selector.tsx';
import { type MeetingType, useMeetingType, useMeetingTypes } from '../meeting-types/meeting-types.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import type { Meeting } from './meeting.ts';
import { useChangeMeetingType } from './meeting-details.ts';

const toOption = ({ $id, name, scope }: MeetingType): MeetingTypeOption => ({ id: $id, name, scope });

/** A type that a meeting has, though the team doesn't offer it: an archived one, or a colleague's own. */
function useForeignType(teamId: string, meetingTypeId: string | undefined): MeetingTypeOption[] {
  const { data: type } = useMeetingType(teamId, meetingTypeId);
  const { data: members } = useListTeamMembers(type && teamId, 0, MEMBER_OPTIONS_LIMIT);
  if (!type) return [];
  const owner = members?.memberships.find(({ accountId }) => accountId === type.createdBy)?.name;
  return [{ id: type.$id, name: type.name, scope: 'team', disabled: true, owner }];
}

/**
 * A meeting's type and those that it can be given, for `MeetingTypeSelector`. Its own comes first if it can't be chosen any
 * more. Another type brings other notes: `saveTexts` saves what was typed before, or answers false.
 */
export function useMeetingTypeChoice(
  teamId: string,
  meeting: Meeting | undefined,
  saveTexts: () => Promise<boolean> = async () => true,
) {
  const { hasScope } = usePermissions();
  const mayView = TYPE_SCOPES.some(hasScope);
  const { data, isLoading, isLoadingError, refetch } = useMeetingTypes(teamId, { enabled: mayView });
  // Other parts of the page may have loaded types that the member may not choose from.
  const types = mayView ? data : undefined;
  const { mutate, isPending, variables } = useChangeMeetingType();
  const storedId = meeting?.meetingTypeId || GENERAL.id;
  const isOffered = storedId === GENERAL.id || types?.some(({ $id }) => $id === storedId);
  const foreign = useForeignType(teamId, types && !isOffered ? storedId : undefined);
  const options = types ? [...foreign, GENERAL, ...types.map(toOption)] : [];
  // The chosen type shows at once; if the change fails, the stored one comes back.
  const currentId = variables ? (variables.meetingTypeId ?? GENERAL.id) : storedId;

  const change = async (id: string) => {
    if (!meeting || !(await saveTexts())) return;
    mutate({ teamId, meetingId: meeting.$id, meetingTypeId: id === GENERAL.id ? null : id });
  };
  return {
    selector: {
      selectedMeetingType: [...options, GENERAL].find(({ id }) => id === currentId),
      meetingTypeOptions: options,
      onChangeMeetingType: change,
      isSaving: isPending,
    },
    isLoading,
    isLoadingError,
    refetch,
  };
}
