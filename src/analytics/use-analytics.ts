import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { subDays } from 'date-fns/subDays';
import { useEffect, useState } from 'react';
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

/** Has every opening of the page begin with all members, or the member alone. Tells when that is done. */
function useMemberReset(teamId: string): boolean {
  const { account } = useAccountContext();
  const { hasScope, isLoading: arePermissionsLoading } = usePermissions();
  const canViewAll = hasScope('analytics.view_all');
  const ownId = account?.$id;
  const setFilters = useAnalyticsStore((store) => store.setFilters);
  const { data: members, isPending: areMembersPending } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  const { isPending: areTypesPending } = useMeetingTypes(teamId);
  const [isDone, setDone] = useState(false);
  // Permissions go with the logout, which the page sees for a moment; it must leave no filters behind.
  const isWaiting = arePermissionsLoading || areMembersPending || areTypesPending;
  useEffect(() => {
    if (!ownId || isWaiting) return;
    const all = members?.memberships.map(({ accountId }) => accountId);
    setFilters({ accountIds: (canViewAll && all) || [ownId] });
    setDone(true);
  }, [ownId, members, isWaiting, canViewAll, setFilters]);
  return isDone;
}

/** A team's calls as the stored filters narrow them. */
export function useAnalytics(teamId: string) {
  const { account } = useAccountContext();
  const { hasScope, isLoading: arePermissionsLoading } = usePermissions();
  const canView = hasScope('analytics.view');
  const canViewAll = hasScope('analytics.view_all');
  const isReset = useMemberReset(teamId);
  const filters = useAnalyticsStore((store) => store.filters);
  const typeIds = useMeetingTypeOptions(teamId).map(({ value }) => value);
  // The usual window stays while the page is open, also past midnight. A chosen "7 Days" moves on, as its chip does.
  const [openingDay] = useState(() => startOfDay(new Date()));
  const range = rangeOfToday(filters.dateRange, useToday());

  const ownIds = account ? [account.$id] : [];
  const query = useAnalyticsQuery({
    teamId,
    accountIds: canViewAll && filters.accountIds.length > 0 ? filters.accountIds : ownIds,
    // A type of another team, or one that was archived, can't be seen among the filters.
    meetingTypeIds: filters.meetingTypeIds.filter((id) => typeIds.includes(id)),
    sources: filters.sources.filter((source) => meetingSourceOptions.some(({ value }) => value === source)),
    fromDate: range?.from ?? subDays(openingDay, 30).toISOString(),
    toDate: range?.to ?? endOfDay(openingDay).toISOString(),
    config: { enabled: isReset && account !== null && !arePermissionsLoading && canView },
  });
  return {
    analytics: query.data,
    isLoading: query.isPending,
    isForbidden: !arePermissionsLoading && !canView,
    canViewAll,
    refetch: query.refetch,
  };
}
