import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useAccountContext } from '../core/account.tsx';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { meetingDetailsQuery } from '../meetings/meeting-details.ts';
import { getMeetingScope } from '../meetings/meeting-scope.ts';
import type { MeetingIds } from '../meetings/meetings.ts';
import { type Meeting, refreshMeetingLists } from '../meetings/meetings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { Logger } from '../ui/logger.ts';

export async function restoreMeeting({ teamId, meetingId }: MeetingIds): Promise<void> {
  await instance.post(endpoints.v1.teams.meetings.restoreMeeting(teamId, meetingId));
}

/** Stands in place of a deleted meeting's page. */
export function RestoreMeetingHeader({ meeting, ...ids }: MeetingIds & { meeting: Meeting }) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const readOnly = !hasScope(getMeetingScope('delete', meeting.accountId, account?.$id));
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const { mutate, isPending } = useMutation({
    mutationFn: restoreMeeting,
    onError: (error) => {
      Logger.error(error);
      showAlert(formatErrorMessage(error), 'error');
    },
    // Whatever came of it, the meeting read anew tells what there is to show.
    onSettled: () => {
      refreshMeetingLists(queryClient, ids.teamId);
      return queryClient.invalidateQueries({
        queryKey: meetingDetailsQuery(ids.teamId, ids.meetingId).queryKey,
      });
    },
  });
  return (
    <Stack spacing={2} sx={{ alignItems: 'flex-start', py: 2 }}>
      <Typography variant="h1" sx={{ overflowWrap: 'anywhere' }}>
        {meeting.description}
      </Typography>
      <Typography>
        The meeting you are looking for has been scheduled for deletion.
        <br />
        Click the button below to restore it.
      </Typography>
      <ReadOnlyTooltip readOnly={readOnly}>
        <LoadingButton
          variant="outlined"
          loading={isPending}
          disabled={readOnly || isPending}
          onClick={() => mutate(ids)}
        >
          Restore
        </LoadingButton>
      </ReadOnlyTooltip>
    </Stack>
  );
}
