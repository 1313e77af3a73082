import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';
import { findTeamPreference, useTeamPreferences } from '../core/team-preferences.ts';
import {
  GENERAL,
  MeetingTypeOwnerChip,
  MeetingTypeSelector,
  PredictionChip,
} from '../meeting-types/meeting-type-selector.tsx';
import { PersonalMeetingTypeChip } from '../meeting-types/personal-meeting-type-chip.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { useChangeMeetingType } from '../meetings/meeting-details.ts';
import { Explained } from '../ui/explained.tsx';
import { NotRead } from '../ui/not-loaded.tsx';
import { useMeetingTypeChoices } from './meeting-type-choices.ts';

interface Props {
  meeting: Meeting;
  readOnly: boolean;
  saveDrafts: () => Promise<boolean>;
}

export function MeetingTypeRow({ meeting, readOnly, saveDrafts }: Props) {
  const { choices, isLoadingError, refetch } = useMeetingTypeChoices(meeting);
  const { data: preferences } = useTeamPreferences({ teamId: meeting.teamId });
  const isAutoAssignEnabled =
    findTeamPreference(preferences, 'isMeetingTypeAutoAssignPredictionEnabled') === 'true';
  const { mutate, isPending, variables } = useChangeMeetingType();
  // The chosen type shows at once; if the change fails, the stored one comes back.
  const currentId = (variables ? variables.meetingTypeId : meeting.meetingTypeId) || GENERAL.id;
  const current = choices.find(({ id }) => id === currentId);
  const change = async (id: string) => {
    // The service only keeps notes that are saved.
    if (!(await saveDrafts())) return;
    mutate({
      teamId: meeting.teamId,
      meetingId: meeting.$id,
      meetingTypeId: id === GENERAL.id ? null : id,
    });
  };
  const isPredicted =
    isAutoAssignEnabled &&
    meeting.embeddingPredictedMeetingTypeId &&
    meeting.tags.includes('meeting_type_auto');

  return (
    <Explained by={readOnly ? PERMISSION_TOOLTIP : ''}>
      <MeetingTypeSelector
        meeting={meeting}
        selectedMeetingType={current}
        meetingTypeOptions={choices}
        onChangeMeetingType={change}
        isSaving={isPending}
        isDisabled={readOnly}
        isAutoAssignEnabled={isAutoAssignEnabled}
      >
        {isLoadingError && <NotRead onRetry={refetch} />}
        {current?.scope === 'account' && <PersonalMeetingTypeChip />}
        {current?.owner && <MeetingTypeOwnerChip name={current.owner} />}
        {isPredicted && <PredictionChip meeting={meeting} />}
      </MeetingTypeSelector>
    </Explained>
  );
}
