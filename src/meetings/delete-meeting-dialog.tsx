import { Box, Divider, Stack, Typography } from '@mui/material';
import { useNavigate } from 'react-router';
import { isNotFound } from '../core/api/errors.ts';
import { appRoutes } from '../core/app-routes.ts';
import { useChange } from '../core/change.ts';
import { ContentPanel } from '../ui/content-panel.tsx';
import { getLongDateTime } from '../ui/dates.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { interruptOthers } from './interruptions.ts';
import type { Meeting, MeetingIds } from './meeting.ts';
import { deleteAndMark, meetingListKeys } from './meetings.ts';

const useDeleteMeeting = () =>
  useChange(
    (ids: MeetingIds) =>
      interruptOthers(ids, 'delete', (interrupts) => deleteAndMark({ ...ids, interrupts })),
    { success: 'Meeting deleted successfully', severity: 'info', refresh: meetingListKeys },
  );

interface Props {
  meeting: Meeting;
  onClose: () => void;
}

/** Question before a meeting is deleted. Afterwards the dashboard opens. */
export function DeleteMeetingDialog({ meeting, onClose }: Props) {
  const navigate = useNavigate();
  const { mutate } = useDeleteMeeting();
  const leave = (_answer: unknown, error: unknown) => {
    // A colleague may have been quicker.
    if (!error || isNotFound(error)) navigate(appRoutes.dashboard, { replace: true });
    onClose();
  };
  const remove = () => mutate({ teamId: meeting.teamId, meetingId: meeting.$id }, { onSettled: leave });
  return (
    <DialogFrame
      title="Delete Meeting"
      onClose={onClose}
      danger
      submitLabel="Confirm Delete"
      onSubmit={remove}
      width={492}
    >
      <Stack sx={{ gap: 2 }}>
        <Typography sx={{ color: 'text.secondary' }}>
          Deleting the meeting will permanently remove it from Noterra.
        </Typography>
        <ContentPanel color="error" title="Attention!">
          This action cannot be undone.
        </ContentPanel>
        <Divider />
        <Box>
          <Typography sx={{ fontWeight: 600, overflowWrap: 'anywhere' }}>{meeting.description}</Typography>
          <Typography sx={{ color: 'text.secondary' }}>{getLongDateTime(meeting.startTime)}</Typography>
        </Box>
      </Stack>
    </DialogFrame>
  );
}
