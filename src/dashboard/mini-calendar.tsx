import { Box, Button, IconButton, Stack, Typography } from '@mui/material';
import { useQueryClient } from '@tanstack/react-query';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { isSameDay } from 'date-fns/isSameDay';
import { useEffect, useState } from 'react';
import { isMeetingGone } from '../core/api/errors.ts';
import { useFailureAlert } from '../core/failure-alert.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { useMeetingDetails } from '../meetings/meeting-details.ts';
import { refreshMeetingLists } from '../meetings/meetings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { lazyPart } from '../ui/lazy-part.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useToday } from '../ui/use-today.ts';
import { MeetingList } from './day-meetings.tsx';
import { useDayMeetings } from './use-dashboard.ts';

const loadDialog = async () => (await import('./meeting-details-dialog.tsx')).MeetingDetailsDialog;
const MeetingDetailsDialog = lazyPart(loadDialog, "The meeting's details");

const PENDING_REREAD_MS = 5000;

interface Props {
  /** Chosen day; undefined for today, also after midnight. */
  meetingScheduleDate: Date | undefined;
  setMeetingScheduleDate: (day: Date | undefined) => void;
}

/** The member's meetings of one day, with buttons to the days around it. */
export function MiniCalendar({ meetingScheduleDate, setMeetingScheduleDate }: Props) {
  const today = useToday();
  const day = meetingScheduleDate ?? today;
  const { scheduledMeetings, isLoading, onRetry } = useDayMeetings(day);
  const [selected, setSelected] = useState<Meeting>();
  const [isDialogLoaded, setIsDialogLoaded] = useState(false);
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const {
    data: details,
    isLoading: areDetailsLoading,
    isFetching,
    error,
  } = useMeetingDetails(selected?.teamId, selected?.$id, {
    refetchInterval: ({ state }) => state.data?.data.meeting.status === 'pending' && PENDING_REREAD_MS,
  });
  // The day's list is read now and then only, so its meeting may have been deleted meanwhile.
  const isDeleted = isMeetingGone(error) || Boolean(details?.meeting.deletionId);
  useFailureAlert(isDeleted ? null : error);
  useEffect(() => {
    // Deselected, so that the next click tries again.
    if (error && !details) setSelected(undefined);
  }, [error, details]);

  useEffect(() => {
    if (!selected || !isDeleted || isFetching) return;
    showAlert(`"${selected.description}" has been deleted.`, 'info');
    refreshMeetingLists(queryClient, selected.teamId);
    setSelected(undefined);
  }, [selected, isDeleted, isFetching, showAlert, queryClient]);

  const open = async (meeting: Meeting) => {
    setSelected(meeting);
    // Beside the details. What can't be loaded is told in the dialog's place.
    await loadDialog().catch(() => {});
    setIsDialogLoaded(true);
  };

  const move = (days: number) => {
    const next = addDays(day, days);
    setMeetingScheduleDate(isSameDay(next, today) ? undefined : next);
  };

  return (
    <Box component="section" aria-label="Calendar" sx={{ px: { xs: 1, sm: 2 } }}>
      <Stack
        direction="row"
        sx={{
          alignItems: 'center',
          justifyContent: 'space-between',
          gap: 1,
          py: 1,
          borderBlock: 1,
          borderColor: 'divider',
        }}
      >
        <Box>
          <Typography variant="h4" component="h2">
            Calendar
          </Typography>
          <Typography variant="subtitle1" sx={{ color: 'text.secondary' }}>
            New events may take a few minutes to appear here.
          </Typography>
        </Box>
        <Button variant="outlined" size="small" onClick={() => setMeetingScheduleDate(undefined)}>
          Today
        </Button>
      </Stack>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', py: 1 }}>
        <IconButton aria-label="Previous day" onClick={() => move(-1)}>
          <AppIcon icon="mdi:chevron-left" />
        </IconButton>
        <Typography component="h3" aria-live="polite" sx={{ fontWeight: 600 }}>
          {format(day, 'EEE, LLL d')}
        </Typography>
        <IconButton aria-label="Next day" onClick={() => move(1)}>
          <AppIcon icon="mdi:chevron-right" />
        </IconButton>
      </Stack>
      {onRetry ? (
        <NotLoaded message="This day couldn't be loaded." onRetry={onRetry} />
      ) : (
        <MeetingList
          scheduledMeetings={scheduledMeetings}
          isSelectedDateToday={isSameDay(day, today)}
          isScheduledMeetingLoading={isLoading}
          onEventClick={open}
          loadingMeetingId={areDetailsLoading || !isDialogLoaded ? selected?.$id : undefined}
          selectedMeetingId={selected?.$id}
        />
      )}
      {details && !isDeleted && (
        <MeetingDetailsDialog details={details} onClose={() => setSelected(undefined)} />
      )}
    </Box>
  );
}
