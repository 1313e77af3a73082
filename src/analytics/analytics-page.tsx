import { Skeleton, Stack, Typography } from '@mui/material';
import { useParams } from 'react-router';
import { NoPermissionFallback } from '../core/no-permission-fallback.tsx';
import { Page } from '../core/page.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import type { AnalyticsDay, AnalyticsMember } from './analytics.ts';
import { AnalyticsFilters } from './analytics-filters.tsx';
import { AnalyticsOverview, AnalyticsOverviewSkeleton } from './analytics-overview.tsx';
import { OutdatedContext } from './csv-download-button.tsx';
import { Leaderboard, LeaderboardSkeleton } from './leaderboard.tsx';
import { useAnalytics } from './use-analytics.ts';
import { useLeaderboard } from './use-leaderboard.ts';

/** Page that shows how much a team talks, through which channels, and who leads. */
export function Analytics() {
  const { teamId = '' } = useParams();
  return (
    <Page title="Analytics">
      {/* The key gives another team fresh state. */}
      <TeamAnalyticsPage key={teamId} teamId={teamId} />
    </Page>
  );
}

const NO_DAYS: AnalyticsDay[] = [];
const NO_MEMBERS: AnalyticsMember[] = [];

function TeamAnalyticsPage({ teamId }: { teamId: string }) {
  const teamName = useTeamStore(({ selectedTeam }) => selectedTeam?.name);
  const { analytics, isLoading, isOutdated, isForbidden, canViewAll, refetch } = useAnalytics(teamId);
  const leaderboard = useLeaderboard(analytics?.memberData ?? NO_MEMBERS);
  const graphData = analytics?.graphData ?? NO_DAYS;

  if (isForbidden) return <NoPermissionFallback />;
  if (isLoading) return <AnalyticsSkeleton />;
  if (!analytics) {
    return (
      <>
        <Typography variant="h2" component="h1">
          Analytics
        </Typography>
        <NotLoaded message="No data available, please try again later." onRetry={refetch} />
      </>
    );
  }
  return (
    <OutdatedContext value={isOutdated}>
      <Stack sx={{ gap: 2 }}>
        <AnalyticsFilters
          teamId={teamId}
          teamName={teamName}
          graphData={graphData}
          leaderboard={leaderboard}
          canViewAll={canViewAll}
        />
        <Stack aria-busy={isOutdated} sx={{ gap: 2, opacity: isOutdated ? 0.5 : 1 }}>
          <AnalyticsOverview teamData={analytics} graphData={graphData} teamName={teamName} />
          <Leaderboard leaderboard={leaderboard} teamName={teamName} />
        </Stack>
      </Stack>
    </OutdatedContext>
  );
}

const AnalyticsSkeleton = () => (
  <Stack sx={{ gap: 2 }} aria-busy>
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
      <Typography variant="h2" component="div" sx={{ flexGrow: 1 }}>
        <Skeleton width={160} />
      </Typography>
      <Skeleton width={120} height={24} />
      <Skeleton width={80} height={24} />
    </Stack>
    <AnalyticsOverviewSkeleton />
    <LeaderboardSkeleton />
  </Stack>
);
