import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { subDays } from 'date-fns/subDays';
import { useEffect, useMemo, useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { useMeetingTypeOptions } from '../meeting-types/meeting-type-options.ts';
import { useMeetingTypes } from '../meeting-types/meeting-types.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import { rangeOfToday } from '../ui/date-range.ts';
import { useToday } from '../ui/use-today.ts';
import { useAnalyticsQuery } from './analytics.ts';
import { meetingSourceOptions, useAnalyticsStore } from './analytics-store.ts';

/** Accounts that are counted until others are chosen: all members, or one's own without the right to see others. */
export function useUsualAccounts(teamId: string) {
  const { account } = useAccountContext();
  const canViewAll = usePermissions().hasScope('analytics.view_all');
  const { data: members, isPending } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  const ownId = account?.$id;
  const accountIds = useMemo(() => {
    const all = members?.memberships.map(({ accountId }) => accountId);
    return (canViewAll && all) || (ownId ? [ownId] : []);
  }, [members, canViewAll, ownId]);
  return { accountIds, isPending };
}

/** Sets the member filter to the usual accounts each time the page opens. Returns whether that is done. */
function useMemberReset(teamId: string): boolean {
  const { account } = useAccountContext();
  const { isLoading: arePermissionsLoading } = usePermissions();
  const setFilters = useAnalyticsStore((store) => store.setFilters);
  const { accountIds, isPending: areMembersPending } = useUsualAccounts(teamId);
  const { isPending: areTypesPending } = useMeetingTypes(teamId);
  const [isDone, setDone] = useState(false);
  // A logout takes the permissions away while the page is still there for a moment; no filters may be stored then.
  const isWaiting = arePermissionsLoading || areMembersPending || areTypesPending;
  useEffect(() => {
    if (!account || isWaiting) return;
    setFilters({ accountIds });
    setDone(true);
  }, [account, accountIds, isWaiting, setFilters]);
  return isDone;
}

/** Figures of a team's calls with the stored filters applied. */
export function useAnalytics(teamId: string) {
  const { account } = useAccountContext();
  const { hasScope, isLoading: arePermissionsLoading } = usePermissions();
  const canView = hasScope('analytics.view');
  const canViewAll = hasScope('analytics.view_all');
  const isReset = useMemberReset(teamId);
  const filters = useAnalyticsStore((store) => store.filters);
  const typeIds = useMeetingTypeOptions(teamId).map(({ value }) => value);
  // The usual 30 days stay the same while the page is open, even past midnight. A chosen "7 Days" moves on, as its
  // chip does.
  const [openingDay] = useState(() => startOfDay(new Date()));
  const range = rangeOfToday(filters.dateRange, useToday());

  const ownIds = account ? [account.$id] : [];
  const query = useAnalyticsQuery({
    teamId,
    accountIds: canViewAll && filters.accountIds.length > 0 ? filters.accountIds : ownIds,
    // Types of another team and archived ones can't be seen among the filters, so they don't count.
    meetingTypeIds: filters.meetingTypeIds.filter((id) => typeIds.includes(id)),
    sources: filters.sources.filter((source) => meetingSourceOptions.some(({ value }) => value === source)),
    fromDate: range?.from ?? subDays(openingDay, 30).toISOString(),
    toDate: range?.to ?? endOfDay(openingDay).toISOString(),
    config: { enabled: isReset && account !== null && !arePermissionsLoading && canView },
  });
  return {
    analytics: query.data,
    isLoading: query.isPending,
    /** Whether the figures still belong to the earlier filters. */
    isOutdated: query.isPlaceholderData,
    isForbidden: !arePermissionsLoading && !canView,
    canViewAll,
    refetch: query.refetch,
  };
}
