import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';
import { findTeamPreference, useTeamPreferences } from '../core/team-preferences.ts';
import {
  MeetingTypeOwnerChip,
  MeetingTypeSelector,
  PredictionChip,
} from '../meeting-types/meeting-type-selector.tsx';
import { PersonalMeetingTypeChip } from '../meeting-types/personal-meeting-type-chip.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { useMeetingTypeChoice } from '../meetings/meeting-type-choice.ts';
import { Explained } from '../ui/explained.tsx';
import { NotRead } from '../ui/not-loaded.tsx';

interface Props {
  meeting: Meeting;
  readOnly: boolean;
  saveDrafts: () => Promise<boolean>;
}

export function MeetingTypeRow({ meeting, readOnly, saveDrafts }: Props) {
  const { selector, isLoadingError, refetch } = useMeetingTypeChoice(meeting.teamId, meeting, saveDrafts);
  const current = selector.selectedMeetingType;
  const { data: preferences } = useTeamPreferences({ teamId: meeting.teamId });
  const isAutoAssignEnabled =
    findTeamPreference(preferences, 'isMeetingTypeAutoAssignPredictionEnabled') === 'true';
  const isPredicted =
    isAutoAssignEnabled &&
    meeting.embeddingPredictedMeetingTypeId &&
    meeting.tags.includes('meeting_type_auto');

  return (
    <Explained by={readOnly ? PERMISSION_TOOLTIP : ''}>
      <MeetingTypeSelector
        {...selector}
        meeting={meeting}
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
