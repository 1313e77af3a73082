import { ButtonBase, Chip, CircularProgress, Stack, Tooltip, Typography } from '@mui/material';
import { format } from 'date-fns/format';
import type { Meeting } from '../meetings/meeting.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { CALENDAR_EVENT_COLORS, type EventStatus } from './event-status.ts';
import { CalendarLogos } from './meeting-tags.tsx';

interface Props {
  meeting: Meeting;
  status: EventStatus;
  onEventClick: (meeting: Meeting) => void;
  /** Whether the meeting's details are being read for the dialog. */
  isLoading: boolean;
  isSelected: boolean;
}

/** Tile of a meeting on the calendar, which opens its details. */
export function CalendarEvent({ meeting, status, onEventClick, isLoading, isSelected }: Props) {
  const [start, end] = [meeting.startTime, meeting.endTime].map((time) => format(time, 'h:mmaaa'));
  return (
    <ButtonBase
      onClick={() => onEventClick(meeting)}
      aria-haspopup="dialog"
      aria-pressed={isSelected}
      data-status={status}
      sx={{
        width: '100%',
        gap: 1,
        p: 1,
        borderRadius: 1,
        textAlign: 'left',
        border: 1,
        borderColor: status === 'future' ? 'elevation.5' : 'transparent',
        boxShadow: (theme) => (isSelected ? theme.customShadows.elevation2 : 'none'),
        ...CALENDAR_EVENT_COLORS[status],
      }}
    >
      <CalendarLogos tags={meeting.tags} />
      <Stack sx={{ flexGrow: 1, minWidth: 0 }}>
        <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
          {meeting.description}
        </Typography>
        <Typography variant="subtitle1" component="span" noWrap>
          • {start} - {end}
        </Typography>
      </Stack>
      {isLoading ? (
        <CircularProgress size={24} color="inherit" aria-label="Loading" sx={{ alignSelf: 'flex-end' }} />
      ) : (
        meeting.tags.includes('autoJoin') && (
          <Tooltip title="Auto join has been enabled for this meeting.">
            <Chip
              size="small"
              variant="outlined"
              color="primary"
              label="Auto"
              icon={<AppIcon icon="fluent:bot-24-regular" fontSize="xsmall" />}
              sx={{ alignSelf: 'flex-end', bgcolor: 'background.paper' }}
            />
          </Tooltip>
        )
      )}
    </ButtonBase>
  );
}
