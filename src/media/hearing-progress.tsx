import { Typography } from '@mui/material';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { formatTime } from '../ui/dates.ts';

/** Tells how much of a recording the service has heard, while it listens. */
export function HearingProgress({ hearing }: Pick<MeetingDetails, 'hearing'>) {
  if (!hearing) return null;
  return (
    <Typography variant="body2" sx={{ color: 'text.secondary' }}>
      Noterra is listening to the recording: {formatTime(hearing.until)} of {formatTime(hearing.duration)} so
      far.
    </Typography>
  );
}
