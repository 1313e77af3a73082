import {
  GENERAL,
  type MeetingTypeOption,
  toMeetingTypeOptions,
} from '../../meeting-types/meeting-type-selector.tsx';
import { useMeetingTypes } from '../../meeting-types/meeting-types.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { useChangeMeetingType } from '../../meetings/meeting-details.ts';
import { finishNotes, formatNotesError } from '../../notes/typed-notes.ts';
import { useAlertContext } from '../../ui/alerts.tsx';

export interface MeetingTypeChoice {
  options: MeetingTypeOption[];
  /** Current type; none when it is no longer offered. */
  current?: MeetingTypeOption;
  isChanging: boolean;
  /** Whether the types are still being read. */
  isLoading: boolean;
  change: (id: string) => void;
}

/** Types that a live meeting can have. Another type brings other notes, so typed text is saved first. */
export function useMeetingTypeChoice(teamId: string, meeting: Meeting | undefined): MeetingTypeChoice {
  const { showAlert } = useAlertContext();
  const { data: types, isLoading } = useMeetingTypes(teamId);
  const { mutate, isPending } = useChangeMeetingType();
  const options = toMeetingTypeOptions(types ?? []);
  const current = options.find(({ id }) => id === (meeting?.meetingTypeId || GENERAL.id));

  const change = async (id: string) => {
    if (!meeting) return;
    try {
      await finishNotes(meeting.$id);
    } catch (error) {
      return showAlert(formatNotesError(error), 'error');
    }
    mutate({ teamId, meetingId: meeting.$id, meetingTypeId: id === GENERAL.id ? null : id });
  };
  return { options, current, isChanging: isPending, isLoading, change };
}
