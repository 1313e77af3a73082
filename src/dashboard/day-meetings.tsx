import { Box, Button, Stack, Typography } from '@mui/material';
import { useNavigate } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { calendarKeys } from '../integrations/integration-catalog.ts';
import { useTeamIntegrations } from '../integrations/team-integrations.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { getIllustration } from '../ui/illustrations.ts';
import { Loading } from '../ui/loading.tsx';
import { useNow } from '../ui/use-now.ts';
import { CalendarEvent } from './calendar-event.tsx';
import { getEventStatus } from './event-status.ts';

interface Props {
  scheduledMeetings: Meeting[];
  isSelectedDateToday: boolean;
  isScheduledMeetingLoading: boolean;
  onEventClick: (meeting: Meeting) => void;
  loadingMeetingId?: string;
  selectedMeetingId?: string;
}

/** Meetings of the day one below the other, with a line at the current time. */
export function MeetingList({
  scheduledMeetings,
  isSelectedDateToday,
  isScheduledMeetingLoading,
  onEventClick,
  loadingMeetingId,
  selectedMeetingId,
}: Props) {
  const now = useNow(
    scheduledMeetings.flatMap(({ startTime, endTime }) => [Date.parse(startTime), Date.parse(endTime)]),
  );
  if (isScheduledMeetingLoading) {
    return <Loading size={24} sx={{ py: 4 }} />;
  }
  if (scheduledMeetings.length === 0) return <EmptyDay />;

  const nextIndex = scheduledMeetings.findIndex(({ startTime }) => Date.parse(startTime) > now);
  const lineIndex = nextIndex < 0 ? scheduledMeetings.length - 1 : nextIndex;
  return (
    <Stack component="ul" aria-label="Meetings of the day" sx={{ gap: 1, m: 0, p: 0, listStyle: 'none' }}>
      {scheduledMeetings.map((meeting, index) => {
        const hasLine = isSelectedDateToday && index === lineIndex;
        const isNext = hasLine && nextIndex >= 0;
        return (
          <Box key={meeting.$id} component="li" sx={{ position: 'relative', pt: isNext ? 2.5 : 0 }}>
            {hasLine && <NowIndicatorMiniCalendar isAbove={isNext} />}
            <CalendarEvent
              meeting={meeting}
              status={getEventStatus(meeting, Math.max(now, Date.now()))}
              onEventClick={onEventClick}
              isLoading={meeting.$id === loadingMeetingId}
              isSelected={meeting.$id === selectedMeetingId}
            />
          </Box>
        );
      })}
    </Stack>
  );
}

function NowIndicatorMiniCalendar({ isAbove }: { isAbove: boolean }) {
  return (
    <Box
      role="img"
      aria-label="Now"
      sx={{
        position: 'absolute',
        zIndex: 1,
        left: 0,
        right: 0,
        ...(isAbove ? { top: 4 } : { bottom: -8 }),
        display: 'flex',
        alignItems: 'center',
        pointerEvents: 'none',
      }}
    >
      <Box sx={{ width: 12, height: 12, borderRadius: '2px', bgcolor: 'redBase.60' }} />
      <Box sx={{ flexGrow: 1, height: 3, bgcolor: 'redBase.70' }} />
    </Box>
  );
}

function EmptyDay() {
  const navigate = useNavigate();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: integrations, isPending } = useTeamIntegrations({ teamId });
  const mayConnect = usePermissions().hasScope('integrations.edit');
  const isConnected = calendarKeys.some((key) => integrations?.[key]?.connected);
  const connect = () => {
    if (!teamId) return;
    navigate(appRoutes.settings.integrations(teamId), { state: { scrollTo: 'communications' } });
  };
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, textAlign: 'center' }}>
      <img src={getIllustration('empty-day')} alt="" style={{ width: '100%', maxWidth: 200 }} />
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        Nothing on your calendar—yet. Connect your calendar or create a meeting to get things rolling.
      </Typography>
      {!isConnected && !isPending && (
        <ReadOnlyTooltip readOnly={!mayConnect}>
          <Button variant="outlined" color="grey" size="small" disabled={!mayConnect} onClick={connect}>
            Connect a calendar
          </Button>
        </ReadOnlyTooltip>
      )}
    </Stack>
  );
}
