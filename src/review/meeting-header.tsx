import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { Meeting } from '../capture/meetings.ts';
import { FeedbackButton } from './feedback-button.tsx';

export function MeetingHeader({
  meeting,
  isMeetingProcessing,
}: {
  meeting: Meeting;
  isMeetingProcessing?: boolean;
}) {
  return (
    <Stack direction="row" sx={{ mb: 2, gap: 1 }}>
      <Typography variant="h1" sx={{ flexGrow: 1 }}>
        {meeting.description}
      </Typography>
      {!isMeetingProcessing && <FeedbackButton meeting={meeting} />}
    </Stack>
  );
}
