import { useMutation } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { Meeting } from '../meetings/meetings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';

/** Makes a meeting to which the service calls the member's own phone. */
export async function createConferenceCall({
  teamId,
  phoneNumberId,
}: {
  teamId: string;
  phoneNumberId: string;
}) {
  const path = endpoints.v1.teams.meetings.functions.createConferenceCall(teamId, phoneNumberId);
  return (await instance.post<ApiResponse<Meeting>>(path)).data.data;
}

export function useCreateConferenceCall() {
  const { showAlert } = useAlertContext();
  return useMutation({
    mutationFn: createConferenceCall,
    onError: (error) => {
      console.error('Error creating conference call', error);
      showAlert(formatErrorMessage(error), 'error');
    },
  });
}
