import { Box, Button, Dialog, Divider, IconButton, Link, Paper, Stack, Typography } from '@mui/material';
import { format } from 'date-fns/format';
import { useId } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import wordmark from '../core/pictures/wordmark.svg';
import { getDefaultEndTime, type Meeting } from '../meetings/meeting.ts';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { writeToClipboard } from '../ui/clipboard/write-to-clipboard.ts';
import { CloseButton } from '../ui/close-button.tsx';
import { toWebAddress } from '../ui/web-address.ts';
import { CALENDAR_HEADER_COLORS, CLOSE_ICON_COLORS, getEventStatus } from './event-status.ts';
import { MeetingSettings } from './meeting-settings.tsx';
import { CalendarLogos } from './meeting-tags.tsx';

interface Props {
  details: MeetingDetails;
  onClose: () => void;
}

/** Dialog about a meeting of the calendar: when, where and with whom, and its settings. */
export function MeetingDetailsDialog({ details, onClose }: Props) {
  const { meeting } = details;
  // Calendars count the host among the participants.
  const guests = meeting.participants.filter((name) => name !== meeting.hostName);
  const endTime = meeting.endTime || getDefaultEndTime(meeting.startTime);
  const status = getEventStatus({ ...meeting, endTime });
  const titleId = useId();
  const navigate = useNavigate();
  const open = () => {
    if (status === 'past') navigate(appRoutes.meetingHistory(meeting.teamId, meeting.$id));
    else if (status !== 'default') navigate(appRoutes.meeting(meeting.teamId, meeting.$id));
  };

  return (
    <Dialog
      open
      onClose={onClose}
      fullWidth
      maxWidth="sm"
      hideBackdrop
      aria-labelledby={titleId}
      slotProps={{ paper: { sx: { border: 1, borderColor: 'greyBase.90', boxShadow: 16 } } }}
    >
      <SourceBadge tags={meeting.tags} />
      <Stack
        direction="row"
        sx={{
          height: 40,
          flexShrink: 0,
          px: 1,
          alignItems: 'center',
          justifyContent: 'flex-end',
          ...CALENDAR_HEADER_COLORS[status],
        }}
      >
        <CloseButton size="small" onClick={onClose} sx={{ color: CLOSE_ICON_COLORS[status] }} />
      </Stack>
      <Stack divider={<Divider />} sx={{ gap: 2, p: 3, overflowY: 'auto' }}>
        <Typography id={titleId} variant="h3" component="h2" sx={{ overflowWrap: 'anywhere' }}>
          {meeting.description || 'Nothing'}
        </Typography>
        <Times meeting={meeting} />
        {meeting.meetingUrl && <MeetingAddress address={meeting.meetingUrl} />}
        <Stack direction="row" sx={{ gap: 2, alignItems: 'center' }}>
          <AppIcon icon="mdi:calendar-account" />
          <Box>
            <Typography variant="body2">{meeting.hostName} (You)</Typography>
            <Typography variant="body2" sx={{ color: 'text.secondary' }}>
              {guests.length} {guests.length === 1 ? 'guest' : 'guests'}
            </Typography>
          </Box>
        </Stack>
        <Box>
          <img alt="Logo" width={50} src={wordmark} />
          <MeetingSettings details={details} status={status} />
        </Box>
      </Stack>
      <Box sx={{ p: 2, textAlign: 'right', borderTop: 1, borderColor: 'divider' }}>
        <Button
          size="small"
          variant="contained"
          disabled={status === 'default'}
          onClick={open}
          sx={{ textTransform: 'none' }}
        >
          Open in Noterra
        </Button>
      </Box>
    </Dialog>
  );
}

function SourceBadge({ tags }: { tags: string[] }) {
  const isFromCalendar = tags.some((tag) => tag === 'google_calendar' || tag === 'microsoft_outlook');
  if (!isFromCalendar) return null;
  return (
    <Paper
      elevation={3}
      sx={{
        position: 'absolute',
        top: 20,
        left: 24,
        zIndex: 1,
        display: 'flex',
        gap: 0.5,
        p: 1,
        bgcolor: 'elevation.2',
      }}
    >
      <CalendarLogos tags={tags} />
    </Paper>
  );
}

function Times({ meeting: { startTime, endTime } }: { meeting: Meeting }) {
  return (
    <Stack direction="row" sx={{ gap: 2, alignItems: 'center' }}>
      <AppIcon icon="mdi:clock-time-four-outline" />
      <Moment time={startTime} />
      <AppIcon icon="mdi:arrow-right-thin" aria-label="to" />
      <Moment time={endTime || startTime} />
    </Stack>
  );
}

function Moment({ time }: { time: string }) {
  return (
    <Box sx={{ px: 2, py: 1, borderRadius: 1, bgcolor: 'elevation.2' }}>
      <Typography sx={{ fontWeight: 700 }}>{format(time, 'h:mmaaa')}</Typography>
      <Typography variant="subtitle1">{format(time, 'MMM dd, yyyy')}</Typography>
    </Box>
  );
}

function MeetingAddress({ address }: { address: string }) {
  const { showAlert } = useAlertContext();
  const copyAddress = async () => {
    if (await writeToClipboard({ 'text/plain': address })) showAlert('Copied to clipboard', 'success');
    else showAlert('Failed to copy link', 'error');
  };
  // An outside calendar can put anything here; only a web address becomes a link.
  const link = toWebAddress(address);
  return (
    <Stack direction="row" sx={{ gap: 2, alignItems: 'center' }}>
      <AppIcon icon="mdi:video-outline" />
      <Typography variant="body2" noWrap sx={{ flexGrow: 1 }}>
        {link ? (
          <Link href={link} target="_blank" rel="noreferrer">
            {address}
          </Link>
        ) : (
          address
        )}
      </Typography>
      <IconButton size="small" aria-label="Copy the meeting's address" onClick={copyAddress}>
        <AppIcon icon="mdi:content-copy" fontSize="small" />
      </IconButton>
    </Stack>
  );
}
