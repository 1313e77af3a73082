import { Box, Stack, ToggleButton, ToggleButtonGroup, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { Dialer } from '../calls/dialer.tsx';
import { NoTeam } from '../core/no-team.tsx';
import { Page } from '../core/page.tsx';
import { useTeamsContext } from '../core/teams.tsx';
import { VisibleMeetings } from '../meetings/visible-meetings.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { MeetingsTable } from './meetings-table.tsx';
import { MiniCalendar } from './mini-calendar.tsx';
import { useMeetingList } from './use-dashboard.ts';

const VIEW_TOGGLE_BUTTONS = [
  { value: 'table', label: 'Table', icon: 'material-symbols:dashboard-outline' },
  { value: 'calendar', label: 'Calendar', icon: 'material-symbols:calendar-month' },
] as const;

type View = (typeof VIEW_TOGGLE_BUTTONS)[number]['value'];

/** Start page: the team's meetings, and the member's own of today. */
export function Dashboard() {
  const { teams, isInitialized } = useTeamsContext();
  return (
    <Page title="Dashboard">
      {isInitialized && teams.length === 0 ? (
        <NoTeam />
      ) : (
        <VisibleMeetings>
          <DashboardContent />
        </VisibleMeetings>
      )}
    </Page>
  );
}

function DashboardContent() {
  const isWide = useMediaQuery('(min-width: 1400px)', { noSsr: true });
  const [view, setView] = useState<View>('table');
  const [meetingScheduleDate, setMeetingScheduleDate] = useState<Date>();
  const calendar = (
    <MiniCalendar meetingScheduleDate={meetingScheduleDate} setMeetingScheduleDate={setMeetingScheduleDate} />
  );
  // A wide window shows both, so narrowing it later starts from the table.
  if (isWide && view !== 'table') setView('table');

  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', pb: 2 }}>
        <Typography variant="h2" component="h1">
          Meetings
        </Typography>
        {!isWide && <ViewToggle selectedViewType={view} setSelectedViewType={setView} />}
      </Stack>
      <Dialer>
        <Box
          sx={{
            display: 'grid',
            alignItems: 'start',
            gridTemplateColumns: isWide ? 'minmax(0, 1fr) clamp(400px, 30%, 520px)' : '100%',
            '@media print': { display: 'block' },
          }}
        >
          {/* Before the endless list, which nobody who uses the keys could get past. */}
          {isWide && (
            <Box
              sx={{
                gridArea: '1 / 2',
                displayPrint: 'none',
                position: 'sticky',
                top: 'calc(128px + var(--banner-height))',
                alignSelf: 'start',
                // It ends with the window, also while the page's head is in view.
                maxHeight: 'calc(100vh - 184px - var(--banner-height))',
                overflowY: 'auto',
                // At the end of a long list, the page's lower edge would push it below the navigation.
                mb: -7,
                // Room below the last entry, which the dial button would cover.
                pb: 11,
              }}
            >
              {calendar}
            </Box>
          )}
          {view === 'table' ? <DashboardMeetings /> : calendar}
        </Box>
      </Dialer>
    </>
  );
}

function DashboardMeetings() {
  return <MeetingsTable {...useMeetingList()} />;
}

interface ViewToggleProps {
  selectedViewType: View;
  setSelectedViewType: (view: View) => void;
}

function ViewToggle({ selectedViewType, setSelectedViewType }: ViewToggleProps) {
  return (
    <ToggleButtonGroup
      exclusive
      size="small"
      aria-label="View"
      value={selectedViewType}
      onChange={(_, view: View | null) => view && setSelectedViewType(view)}
    >
      {VIEW_TOGGLE_BUTTONS.map(({ value, label, icon }) => (
        <ToggleButton key={value} value={value} aria-label={label}>
          <AppIcon icon={icon} />
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}
