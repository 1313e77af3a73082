import { keepPreviousData, queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** Number of calls by their source. */
export interface SourceTotals {
  totalLocalMeetings: number;
  totalBotMeetings: number;
  /** Phone calls in both directions. */
  totalPhoneMeetings: number;
  totalPhoneInboundMeetings: number;
  totalPhoneOutboundMeetings: number;
  totalUploadMeetings: number;
  totalVoicemailMeetings: number;
}

/** Figures of one day. */
export interface AnalyticsDay extends SourceTotals {
  /** Day such as "2026-03-08", in the time zone of the request. */
  date: string;
  totalMeetings: number;
  /** Seconds; the service may send sums as text. */
  totalTimeOnMeetings: number | string;
}

export interface AnalyticsMember {
  accountId: string;
  name: string;
  totalSeconds: number | string;
  totalConnects: number;
  totalMeetings: number;
  totalPhoneInboundMeetings?: number;
  totalPhoneOutboundMeetings?: number;
}

export interface AnalyticsTotals {
  /** Calls that lasted longer than a minute. */
  totalConnects: number;
  totalMeetings: number;
  totalSeconds: number | string;
}

/** Totals of a team's calls. Every meeting that was held counts as a call, whatever its source. */
export interface TeamAnalytics extends AnalyticsTotals {
  graphData?: AnalyticsDay[];
  memberData?: AnalyticsMember[];
}

interface AnalyticsRequest {
  teamId: string;
  accountIds?: string[];
  /** "null" stands for the built-in type "General". */
  meetingTypeIds?: string[];
  sources?: string[];
  /** Both dates are ISO 8601 texts. */
  fromDate?: string;
  toDate?: string;
}

async function getAnalytics(
  { teamId, accountIds = [], meetingTypeIds = [], sources = [], fromDate, toDate }: AnalyticsRequest,
  signal?: AbortSignal,
) {
  const params = {
    accountId: accountIds,
    meetingTypeId: meetingTypeIds,
    source: sources,
    fromDate,
    toDate,
    timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
  };
  const path = endpoints.v1.teams.analytics.getAnalytics(teamId);
  return (await instance.get(path, { params, signal })).data;
}

const analyticsQuery = ({ teamId, ...request }: Omit<AnalyticsRequest, 'teamId'> & { teamId?: string }) =>
  queryOptions({
    queryKey: ['analytics', teamId, request],
    queryFn: teamId ? ({ signal }) => getAnalytics({ teamId, ...request }, signal) : skipToken,
    select: ({ data }) => data,
    // Meetings end while members look at these figures.
    staleTime: 0,
    refetchInterval: 60_000,
    refetchOnWindowFocus: true,
  });

export function useAnalyticsQuery({
  config,
  ...request
}: Parameters<typeof analyticsQuery>[0] & { config?: { enabled?: boolean } }) {
  // The charts stay, with the lines that are chosen in them.
  return useQuery({ ...analyticsQuery(request), placeholderData: keepPreviousData, ...config });
}
