import {
  type InfiniteData,
  infiniteQueryOptions,
  type QueryClient,
  queryOptions,
  skipToken,
  useInfiniteQuery,
  useMutation,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { SLOWLY_MS, SOON_MS, useListRefresh } from '../core/api/list-refresh.ts';
import { joinPages, nextPageRequest, type PageRequest } from '../core/api/paged-lists.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useFailureAlert } from '../core/failure-alert.ts';
import { queryClient } from '../core/query-client.ts';
import { meetingsKey, scheduledMeetingsKey } from '../core/shared-query-keys.ts';
import { getDefaultEndTime, type Meeting, type MeetingIds, type MeetingStatus } from './meeting.ts';
import { isUnderWay, PROCESSING_STATUSES, statusesWith } from './meeting-states.ts';

/** Filters of a meeting list. An absent one lets every meeting pass. */
interface MeetingFilters {
  limit?: number;
  /** Dates as ISO 8601 texts. */
  fromDate?: string;
  toDate?: string;
  status?: readonly MeetingStatus[];
  /** Ids of types. "null" stands for the built-in type "General"; "all" among them lets every type pass. */
  meetingTypeId?: string[];
  accountId?: string[];
  orderBy?: 'dateDESC' | 'dateASC';
  description?: string;
  /** Tags, one of which a meeting must have. */
  tag?: string[];
  /** The linked record; the text "null" asks for meetings without one. */
  externalContactId?: string;
  personIds?: string[];
}

interface MeetingPage {
  meetings: Meeting[];
  /** Number of matching meetings on all pages. */
  total: number;
  next?: string | null;
}

interface MeetingListRequest extends MeetingFilters {
  teamId: string;
  page?: number;
  cursor?: string;
}

export async function getMeetings(
  { teamId, status, meetingTypeId, ...request }: MeetingListRequest,
  signal?: AbortSignal,
) {
  const params = {
    status: status && JSON.stringify(status),
    meetingTypeId: meetingTypeId?.includes('all') ? undefined : meetingTypeId,
    ...request,
  };
  const path = endpoints.v1.teams.meetings.getMeetings(teamId);
  return (await instance.get(path, { params, signal })).data;
}

const NO_MEETINGS: ApiResponse<MeetingPage> = { data: { meetings: [], total: 0 } };

type MeetingsOfTeam = MeetingFilters & { teamId?: string };

const readMeetings =
  ({ teamId, ...filters }: MeetingsOfTeam) =>
  async (request: PageRequest, signal?: AbortSignal) => {
    if (!teamId) return NO_MEETINGS;
    const toDate = filters.toDate ?? new Date().toISOString();
    return getMeetings({ ...filters, ...request, teamId, toDate }, signal);
  };

function meetingsQuery({ teamId, ...filters }: MeetingsOfTeam) {
  return infiniteQueryOptions({
    queryKey: [...meetingsKey(teamId), filters],
    queryFn: ({ pageParam, signal }) => readMeetings({ teamId, ...filters })(pageParam, signal),
    initialPageParam: { limit: filters.limit } as PageRequest,
    getNextPageParam: ({ data: { next } }, pages) =>
      nextPageRequest(
        next,
        pages.reduce((sum, { data }) => sum + data.meetings.length, 0),
      ),
  });
}

/** A team's meetings, page after page. Without an end date the list ends now. */
export function useMeetings({ config, ...filters }: MeetingsOfTeam & { config?: ReadConfig }) {
  const query = meetingsQuery(filters);
  const list = useInfiniteQuery({ ...query, ...config });
  useListRefresh('meetings', {
    queryKey: query.queryKey,
    readPage: readMeetings(filters),
    list: list.data,
    isChanging: isUnderWay,
  });
  useFailureAlert(list.error);
  return list;
}

/** Statuses that the calendar shows; meetings being analysed are left out. */
const CALENDAR_STATUSES = statusesWith(
  {
    created: true,
    completed: true,
    cancelled: true,
    failed: true,
    pending: true,
    started: false,
    transcrpt: false,
    intents: false,
    summarize: false,
    'doc-gen': false,
  },
  true,
);

/** Statuses that are read for the calendar. While a meeting is being analysed, the next read follows soon. */
const READ_STATUSES = [...new Set([...CALENDAR_STATUSES, ...PROCESSING_STATUSES])];

/** Reads a list to its end. */
async function getAllMeetings(request: MeetingListRequest, signal?: AbortSignal) {
  const pages: Meeting[][] = [];
  let next: PageRequest | undefined = { limit: request.limit };
  while (next) {
    const { data } = await getMeetings({ ...request, ...next }, signal);
    pages.push(data.meetings);
    next = nextPageRequest(data.next, pages.flat().length);
  }
  return joinPages(pages);
}

type ScheduledMeetingsRequest = Pick<MeetingFilters, 'limit' | 'fromDate' | 'toDate' | 'accountId'> & {
  teamId?: string;
  page?: number;
};

function scheduledMeetingsQuery({ teamId, toDate, ...request }: ScheduledMeetingsRequest) {
  const { page, limit, fromDate, accountId, ...others } = request;
  return queryOptions({
    // The start is enough for the key, since both dates always belong to the same day.
    queryKey: [...scheduledMeetingsKey(teamId), page, limit, fromDate, accountId, ...Object.values(others)],
    queryFn: teamId
      ? ({ signal }) =>
          getAllMeetings({ ...request, teamId, toDate, status: READ_STATUSES, orderBy: 'dateASC' }, signal)
      : skipToken,
    select: (meetings) => ({
      meetings: meetings
        .filter(({ status, deletionId }) => !deletionId && CALENDAR_STATUSES.includes(status))
        .map((meeting) =>
          meeting.endTime ? meeting : { ...meeting, endTime: getDefaultEndTime(meeting.startTime) },
        ),
    }),
  });
}

/** The calendar's meetings in a span of time, earliest first, each with an end. */
export function useScheduledMeetings({
  config,
  ...request
}: ScheduledMeetingsRequest & { config?: Omit<ReadConfig, 'enabled'> }) {
  const query = useQuery({
    ...scheduledMeetingsQuery(request),
    refetchInterval: ({ state }) => (state.data?.some(isUnderWay) ? SOON_MS : SLOWLY_MS),
    refetchOnWindowFocus: true,
    ...config,
  });
  useFailureAlert(query.error);
  return query;
}

/** Beginnings of the query keys of a team's meeting lists and calendars. */
export const meetingListKeys = ({ teamId }: { teamId: string }) => [
  meetingsKey(teamId),
  scheduledMeetingsKey(teamId),
];

/** Reloads all lists and calendars of a team's meetings. */
export function refreshMeetingLists(queryClient: QueryClient, teamId: string): void {
  for (const queryKey of meetingListKeys({ teamId })) queryClient.invalidateQueries({ queryKey });
}

interface NewMeeting {
  teamId: string;
  description: string;
  /**
   * Id of the type. An empty text stands for "General"; if absent, the service chooses the team's default.
   */
  meetingTypeId?: string;
  participants?: string[];
  phoneNumbers?: string[];
  /** The applicant-tracking record to link. */
  contactId?: string;
}

async function createMeeting({ teamId, contactId, ...meeting }: NewMeeting) {
  const path = endpoints.v1.teams.createMeeting(teamId);
  const body = { ...meeting, externalContactId: contactId };
  return (await instance.post(path, body)).data;
}

export const CREATE_MEETING_KEY = ['create-meeting'];

/** Creates a meeting. Failures are left to the caller to report. */
export function useCreateMeeting() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationKey: CREATE_MEETING_KEY,
    mutationFn: createMeeting,
    onSuccess: (_, { teamId }) => refreshMeetingLists(queryClient, teamId),
  });
}

/** Accounts of the colleagues whom a press interrupts, as its member was told. */
export interface Interruption {
  interrupts?: string[];
}

/** Ends a meeting after `delayTime` milliseconds. */
export async function finishMeeting({
  teamId,
  meetingId,
  interrupts = [],
  delayTime = 0,
}: MeetingIds & Interruption & { delayTime?: number }): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, delayTime));
  await instance.post(endpoints.v1.teams.meetings.finishMeeting(teamId, meetingId), { interrupts });
}

/** Detaches the meeting's source: a bot leaves, a phone call ends. */
export async function disconnectActiveSource(
  teamId: string,
  meetingId: string,
  { interrupts = [], ...config }: Interruption & { timeout?: number } = {},
): Promise<void> {
  const path = endpoints.v1.teams.meetings.sources.getActiveSource(teamId, meetingId);
  await instance.delete(path, { ...config, data: { interrupts } });
}

export async function deleteMeeting({
  teamId,
  meetingId,
  interrupts = [],
}: MeetingIds & Interruption): Promise<void> {
  await instance.delete(endpoints.v1.teams.meetings.deleteMeeting(teamId, meetingId), {
    data: { interrupts },
  });
}

/** Deletes a meeting, and marks it in the lists, which show what they hold until they are read again. */
export async function deleteAndMark(ids: MeetingIds & Interruption): Promise<void> {
  await deleteMeeting(ids);
  queryClient.setQueriesData<InfiniteData<ApiResponse<MeetingPage>>>(
    { queryKey: meetingsKey(ids.teamId) },
    (list) =>
      list && {
        ...list,
        pages: list.pages.map(({ data }) => ({
          data: {
            ...data,
            meetings: data.meetings.map((meeting) =>
              meeting.$id === ids.meetingId ? { ...meeting, deletionId: 'deleted' } : meeting,
            ),
          },
        })),
      },
  );
}

export async function getMeetingStatus({ teamId, meetingId }: MeetingIds) {
  const path = endpoints.v1.teams.meetings.status.getStatus(teamId, meetingId);
  return (await instance.get(path)).data.data;
}

export const meetingStatusKey = ({ teamId, meetingId }: Partial<MeetingIds>) => [
  'meeting-status',
  teamId,
  meetingId,
];

export function useGetMeetingStatus(
  { teamId, meetingId }: Partial<MeetingIds>,
  config: Omit<ReadConfig, 'placeholderData'> = {},
) {
  return useQuery({
    queryKey: meetingStatusKey({ teamId, meetingId }),
    queryFn: teamId && meetingId ? () => getMeetingStatus({ teamId, meetingId }) : skipToken,
    ...config,
  });
}

interface SuggestedMeetingsRequest {
  teamId?: string;
  meetingName?: string;
  /** Time in ISO 8601. */
  currentTime: string;
}

/** Beginning of the query keys of meetings that may be the one to create. */
export const suggestedMeetingsKey = ['suggested-meetings'];

/** Scheduled meetings around a time, one of which may be the meeting that the member is about to create. */
export function useSuggestedMeetings({ teamId, meetingName, currentTime }: SuggestedMeetingsRequest) {
  return useQuery({
    queryKey: [...suggestedMeetingsKey, teamId, meetingName, currentTime],
    queryFn: teamId
      ? async () => {
          const path = endpoints.v1.teams.meetings.functions.getSuggestedMeetings(teamId);
          const params = { meetingName: meetingName || undefined, currentTime };
          const { data } = await instance.get(path, {
            params,
          });
          return data.data.suggestedMeetings;
        }
      : skipToken,
  });
}
