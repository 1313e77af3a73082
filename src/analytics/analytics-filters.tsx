import { Button, Stack, Typography } from '@mui/material';
import { use } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { useMeetingTypeOptions } from '../meeting-types/meeting-type-options.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatDateRange, isAllTimeRange, rangeOfToday } from '../ui/date-range.ts';
import { Logger } from '../ui/logger.ts';
import { useToday } from '../ui/use-today.ts';
import type { AnalyticsDay } from './analytics.ts';
import { AnalyticsFiltersDialog } from './analytics-filters-dialog.tsx';
import { meetingSourceOptions, useAnalyticsStore } from './analytics-store.ts';
import {
  buildCallsCsvRows,
  buildCsvFilename,
  buildLeaderboardCsvRows,
  buildTimeCsvRows,
  downloadArchive,
} from './csv.ts';
import { OutdatedContext } from './csv-download-button.tsx';
import { CustomChip } from './custom-chip.tsx';
import type { LeaderboardState } from './use-leaderboard.ts';

interface Props {
  teamId: string;
  teamName: string | undefined;
  graphData: AnalyticsDay[];
  leaderboard: Pick<LeaderboardState, 'visibleRows' | 'additionalColumns'>;
  canViewAll: boolean;
}

/** Head of the page: title, download and filter buttons, and the filters that are set. */
export function AnalyticsFilters({ teamId, canViewAll, ...content }: Props) {
  return (
    <div>
      <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
        <Typography variant="h2" component="h1" sx={{ flex: { xs: '1 0 100%', sm: 1 } }}>
          Analytics
        </Typography>
        <DownloadAllButton {...content} />
        <AnalyticsFiltersDialog teamId={teamId} canViewAll={canViewAll} />
      </Stack>
      <FilterChips teamId={teamId} canViewAll={canViewAll} />
    </div>
  );
}

function DownloadAllButton({ teamName, graphData, leaderboard }: Omit<Props, 'teamId' | 'canViewAll'>) {
  const { showAlert } = useAlertContext();
  const isOutdated = use(OutdatedContext);
  const download = () => {
    try {
      downloadArchive(buildCsvFilename(teamName, 'Analytics-report'), {
        time: buildTimeCsvRows(graphData),
        calls: buildCallsCsvRows(graphData),
        leaderboard: buildLeaderboardCsvRows(leaderboard.visibleRows, leaderboard.additionalColumns),
      });
    } catch (error) {
      Logger.error('Failed to generate ZIP', error);
      showAlert('Failed to generate ZIP', 'error');
    }
  };
  return (
    <Button
      variant="outlined"
      color="grey"
      startIcon={<AppIcon icon="material-symbols:download" />}
      disabled={isOutdated}
      onClick={download}
    >
      Download as CSV
    </Button>
  );
}

function useMemberNames(teamId: string, accountIds: string[]): string[] {
  const { account } = useAccountContext();
  const { data } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  const members = new Map(data?.memberships.map((member) => [member.accountId, member.name]));
  return accountIds.map((accountId) => {
    const name = members.get(accountId);
    return name && accountId === account?.$id ? `${name} (You)` : name || 'Unknown';
  });
}

function FilterChips({ teamId, canViewAll }: Pick<Props, 'teamId' | 'canViewAll'>) {
  const { filters, setFilters } = useAnalyticsStore();
  const { account } = useAccountContext();
  const today = useToday();
  // With no member chosen, only one's own calls are counted; the chip has to show that.
  const hasMembers = filters.accountIds.length > 0;
  const memberNames = useMemberNames(teamId, hasMembers || !account ? filters.accountIds : [account.$id]);
  const types = useMeetingTypeOptions(teamId);
  const labelsOf = (values: string[], options: { label: string; value: string }[]) =>
    values.flatMap((value) => options.find((option) => option.value === value)?.label ?? []);
  const range = rangeOfToday(filters.dateRange, today) ?? {};
  return (
    <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1, mt: 1.5, '&:empty': { display: 'none' } }}>
      {canViewAll && (
        <CustomChip
          label="From"
          selectedItems={memberNames}
          mainChipIcon="ic:sharp-person-outline"
          handleClear={hasMembers ? () => setFilters({ accountIds: [] }) : undefined}
        />
      )}
      <CustomChip
        label="Meeting Type"
        selectedItems={labelsOf(filters.meetingTypeIds, types)}
        mainChipIcon="guidance:meeting-room"
        handleClear={() => setFilters({ meetingTypeIds: [] })}
      />
      <CustomChip
        label="Source"
        selectedItems={labelsOf(filters.sources, meetingSourceOptions)}
        mainChipIcon="ic:sharp-merge"
        handleClear={() => setFilters({ sources: [] })}
      />
      <CustomChip
        label="Date Range"
        selectedItems={isAllTimeRange(range) ? 'All Time' : formatDateRange(range, ' to ')}
        mainChipIcon="mdi:calendar-range"
        handleClear={() => setFilters({ dateRange: undefined })}
      />
    </Stack>
  );
}
