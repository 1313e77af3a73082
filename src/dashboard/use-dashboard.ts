import { keepPreviousData } from '@tanstack/react-query';
import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { subYears } from 'date-fns/subYears';
import { useMemo } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { joinPages, LIST_READS, useListProgress } from '../core/api/paged-lists.ts';
import type { Account } from '../core/records.ts';
import { useTeamStore } from '../core/selected-team.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { statusesWith } from '../meetings/meeting-states.ts';
import { useMeetings, useScheduledMeetings } from '../meetings/meetings.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { type TeamMember, useListTeamMembers } from '../members/team-members.ts';
import { rangeOfToday } from '../ui/date-range.ts';
import { useToday } from '../ui/use-today.ts';
import { useDashboardStore } from './dashboard-store.ts';

/** Start of the list without a date range. It stays the same while the interface is open. */
const DEAFULT_FROM = subYears(new Date(), 5).toISOString();

/** Statuses that the list shows. */
const LIST_STATUSES = statusesWith(
  {
    completed: true,
    pending: true,
    intents: true,
    transcrpt: true,
    summarize: true,
    'doc-gen': true,
    failed: true,
    created: true,
    started: false,
    cancelled: false,
  },
  true,
);

/**
 * Members whose meetings are listed: the chosen ones, or the signed-in one. Undefined for everybody, when all are
 * chosen.
 */
function getAccountIdParam(
  accountIds: string[],
  members: Pick<TeamMember, 'accountId'>[] | undefined,
  account: Pick<Account, '$id'> | null | undefined,
): string[] | undefined {
  // Some of the chosen ones may have left the team, so their number tells nothing.
  if (members?.every(({ accountId }) => accountIds.includes(accountId))) return undefined;
  if (accountIds.length > 0) return accountIds;
  return account ? [account.$id] : undefined;
}

/** Meeting list with the stored filters applied. */
export function useMeetingList() {
  const { account } = useAccountContext();
  const { filters, meetingsPagination } = useDashboardStore();
  const today = useToday();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);

  const { data: members, isPending: areMembersPending } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  // Whether all members are chosen shows only once they are known.
  const isFilterKnown = filters.accountIds.length === 0 || !areMembersPending;
  const dateRange = rangeOfToday(filters.dateRange, today);
  const list = useMeetings({
    teamId,
    limit: meetingsPagination.limit,
    fromDate: dateRange?.from ?? DEAFULT_FROM,
    toDate: dateRange?.to,
    status: LIST_STATUSES,
    meetingTypeId: filters.meetingTypeIds,
    accountId: getAccountIdParam(filters.accountIds, members?.memberships, account),
    orderBy: filters.orderBy,
    description: filters.description,
    tag: filters.tag,
    externalContactId: filters.externalContactId,
    config: { ...LIST_READS, enabled: Boolean(teamId) && isFilterKnown },
  });

  const { data } = list;
  const meetings = useMemo(() => joinPages(data?.pages.map((page) => page.data.meetings) ?? []), [data]);

  return {
    meetings,
    total: data?.pages[0]?.data.total ?? 0,
    ...useListProgress(list),
  };
}

const CALENDAR_LIMIT = 50;
const NO_MEETINGS: Meeting[] = [];

/** The member's own meetings of one day. */
export function useDayMeetings(day: Date) {
  const { account } = useAccountContext();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data, isPending, isLoadingError, refetch } = useScheduledMeetings({
    teamId,
    page: 0,
    limit: CALENDAR_LIMIT,
    fromDate: startOfDay(day).toISOString(),
    toDate: endOfDay(day).toISOString(),
    accountId: account ? [account.$id] : undefined,
    config: { placeholderData: keepPreviousData },
  });
  return {
    scheduledMeetings: data?.meetings ?? NO_MEETINGS,
    isLoading: isPending,
    onRetry: isLoadingError ? refetch : undefined,
  };
}
