import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { meetingListKeys } from '../meetings/meetings.ts';

/** Creates a meeting for which the service calls the member's own phone. */
async function createConferenceCall({ teamId, phoneNumberId }: { teamId: string; phoneNumberId: string }) {
  const path = endpoints.v1.teams.meetings.functions.createConferenceCall(teamId, phoneNumberId);
  return (await instance.post(path)).data.data;
}

export const useCreateConferenceCall = () => useChange(createConferenceCall, { refresh: meetingListKeys });
