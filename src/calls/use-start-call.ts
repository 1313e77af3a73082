import { findMicrophoneProblem } from '../audio/streams.ts';
import { useConnectPhone } from '../capture/recording/use-call-sources.ts';
import { queryClient } from '../core/query-client.ts';
import { meetingTypesQuery } from '../meeting-types/meeting-types.ts';
import { CALL_NAME } from '../meetings/made-up-names.ts';
import { deleteMeeting, refreshMeetingLists, useCreateMeeting } from '../meetings/meetings.ts';
import type { CallerIdNumber } from '../telephony/caller-ids.ts';
import { isTalking, type OngoingCall } from '../telephony/calls.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';

/** Whether the member is on a call, whoever has called. Another one can be placed after its end. */
export const isOnCall = (calls: readonly OngoingCall[]) => calls.some(isTalking);

/** Reason why no call can be placed. */
export const ON_CALL = 'You are on a call';

/** Default type for the meeting of a call. When it can't be read, the service chooses. */
async function findUsualTypeId(teamId: string): Promise<string | undefined> {
  const offered = meetingTypesQuery(teamId, { includeArchived: false, includeDraft: false });
  const types = await queryClient.fetchQuery(offered).catch(Logger.error);
  return types?.data.meetingTypes.find((type) => type.default)?.$id;
}

/**
 * Calls a number, with a meeting of its own. Returns whether the call came about; a failure is told to the member.
 */
export function useStartCall(teamId: string) {
  const { showAlert } = useAlertContext();
  const { mutateAsync: createMeeting } = useCreateMeeting();
  const connectPhone = useConnectPhone(teamId);
  return async (callerId: CallerIdNumber, phoneNumber: string): Promise<boolean> => {
    const [problem, meetingTypeId] = await Promise.all([findMicrophoneProblem(), findUsualTypeId(teamId)]);
    // Without a microphone there is no call, and no meeting is left behind.
    if (problem) {
      showAlert(problem, 'error');
      return false;
    }
    try {
      const { data } = await createMeeting({
        teamId,
        description: CALL_NAME + phoneNumber,
        phoneNumbers: [phoneNumber],
        meetingTypeId,
      });
      const meetingId = data.meeting.$id;
      if (await connectPhone(callerId, phoneNumber, meetingId, false)) return true;
      // Otherwise the meeting would seem to go on.
      await deleteMeeting({ teamId, meetingId }).catch(Logger.error);
      refreshMeetingLists(queryClient, teamId);
      return false;
    } catch (error) {
      Logger.error('Failed to initiate call:', error);
      showAlert('Failed to initiate call. Please try again.', 'error');
      return false;
    }
  };
}
