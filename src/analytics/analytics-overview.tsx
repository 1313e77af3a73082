import { Box } from '@mui/material';
import { memo, type ReactNode } from 'react';
import type { AnalyticsDay, AnalyticsTotals } from './analytics.ts';
import { BarGraph } from './bar-graph.tsx';
import { CallGraph } from './call-graph.tsx';
import { ChartSkeleton } from './chart-card.tsx';
import {
  getAvgCallDuration,
  getCallLengthStatus,
  getChipColor,
  getConnectPercentage,
  toMinutes,
} from './figures.ts';
import { StatCard, StatCardSkeleton, StatCards } from './stat-card.tsx';

interface Props {
  teamData: AnalyticsTotals;
  graphData: AnalyticsDay[];
  teamName: string | undefined;
}

/** Totals and daily charts. Memoized, since charts of many years would otherwise be redrawn with the leaderboard. */
export const AnalyticsOverview = memo(function AnalyticsOverview({ teamData, graphData, teamName }: Props) {
  const { totalConnects, totalMeetings, totalSeconds } = teamData;
  const totalMinutes = toMinutes(totalSeconds);
  const average = getAvgCallDuration(totalMinutes, totalConnects);
  const status = getCallLengthStatus(totalMinutes, average);
  return (
    <>
      <StatCards>
        <StatCard
          primary={{ label: 'Total Connects', value: totalConnects }}
          secondary={{
            value: `${getConnectPercentage(teamData)}%`,
            tooltip: 'Calls that were connected beyond the first 60 seconds',
          }}
        />
        <StatCard
          primary={{ label: 'Minutes spent on Noterra', value: totalMinutes }}
          secondary={{ label: 'Avg call length', value: `${average} min` }}
        />
        <StatCard
          primary={{ label: 'Average call length', value: `${average} min` }}
          secondary={{ value: status }}
          chipColor={getChipColor(status)}
        />
      </StatCards>
      <Charts>
        <CallGraph totalCalls={totalMeetings} graphData={graphData} teamName={teamName} />
        <BarGraph totalMinutes={totalMinutes} graphData={graphData} teamName={teamName} />
      </Charts>
    </>
  );
});

export const AnalyticsOverviewSkeleton = () => (
  <>
    <StatCards>
      <StatCardSkeleton />
      <StatCardSkeleton />
      <StatCardSkeleton />
    </StatCards>
    <Charts>
      <ChartSkeleton title="Total Calls" />
      <ChartSkeleton title="Total Minutes" />
    </Charts>
  </>
);

const Charts = ({ children }: { children: ReactNode }) => (
  <Box
    sx={{
      display: 'grid',
      gap: 2,
      gridTemplateColumns: { xs: 'minmax(0, 1fr)', lg: 'repeat(2, minmax(0, 1fr))' },
    }}
  >
    {children}
  </Box>
);
