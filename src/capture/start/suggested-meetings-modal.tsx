import { Box, Button, Chip, Divider, Stack, Tooltip, Typography } from '@mui/material';
import { format } from 'date-fns/format';
import type { ReactNode } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { SUGGESTED_MINUTES } from '../../core/time-limits.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { ScheduledMeetingPopover } from './scheduled-meeting-popover.tsx';

interface ItemProps {
  /** The team in which "Join" opens the meeting. */
  teamId: string;
  meeting: Meeting;
}

/** A planned meeting that can be joined instead of making another one. */
export function MeetingItem({ teamId, meeting }: ItemProps) {
  const navigate = useNavigate();
  const { $id, description, participants, startTime, status } = meeting;
  const [first, ...others] = participants;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1, py: 0.5 }}>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1 }}>
          <Typography sx={{ fontWeight: 700, overflowWrap: 'anywhere' }}>{description}</Typography>
          {renderTags(meeting)}
        </Stack>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 0.75 }}>
          {startTime && (
            <Typography variant="body2" sx={{ flexShrink: 0 }}>
              {format(startTime, 'h:mm a')}
            </Typography>
          )}
          {startTime && first && <Box sx={{ width: 4, height: 4, borderRadius: 2, bgcolor: 'grey.main' }} />}
          {first && (
            <Typography variant="body2" noWrap sx={{ maxWidth: 108 }}>
              {first}
            </Typography>
          )}
          {others.length > 0 && (
            <Tooltip title={<Box sx={{ whiteSpace: 'pre-line' }}>{others.join('\n')}</Box>}>
              <Chip size="small" label={`+${others.length}`} />
            </Tooltip>
          )}
        </Stack>
      </Box>
      <Button
        size="small"
        variant="contained"
        onClick={() => navigate(appRoutes.meeting(teamId, $id), { replace: true })}
      >
        Join
      </Button>
      {status === 'created' && <ScheduledMeetingPopover meeting={meeting} />}
    </Stack>
  );
}

const CALENDARS = [
  {
    tag: 'google_calendar',
    icon: 'logos:google-calendar',
    color: undefined,
    text: 'This call is scheduled on Google Calendar',
  },
  {
    tag: 'microsoft_outlook',
    icon: 'mdi:microsoft-outlook',
    color: '#0F6CBD',
    text: 'This call is scheduled on Microsoft Outlook',
  },
] as const;

function renderTags({ tags, status }: Meeting): ReactNode {
  return tags.map((tag) => {
    if (tag === 'autoJoin') {
      const text =
        status === 'completed'
          ? 'This call was automatically created and finished'
          : 'This call will automatically be started';
      return (
        <Tooltip key={tag} title={text}>
          <Chip size="small" variant="outlined" label="Auto Join" />
        </Tooltip>
      );
    }
    const calendar = CALENDARS.find((each) => each.tag === tag);
    return (
      calendar && (
        <Tooltip key={tag} title={calendar.text}>
          <span>
            <AppIcon
              icon={calendar.icon}
              fontSize="small"
              aria-label={calendar.text}
              sx={{ color: calendar.color }}
            />
          </span>
        </Tooltip>
      )
    );
  });
}

interface ModalProps {
  open: boolean;
  teamId: string;
  meetings: Meeting[];
  onClose: () => void;
}

export function SuggestedMeetingsModal({ open, teamId, meetings, onClose }: ModalProps) {
  return (
    <DialogFrame open={open} title="Suggested Meetings" onClose={onClose}>
      <Typography sx={{ mb: 2, color: 'text.secondary' }}>
        These are fetched from your scheduled meetings within the next {SUGGESTED_MINUTES} minutes and the
        previous {SUGGESTED_MINUTES} minutes.
      </Typography>
      <Stack divider={<Divider />} sx={{ gap: 1 }}>
        {meetings.map((meeting) => (
          <MeetingItem key={meeting.$id} teamId={teamId} meeting={meeting} />
        ))}
      </Stack>
    </DialogFrame>
  );
}
