import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { isNotFound } from '../core/api/errors.ts';
import { ONE_FRESH_READ, type ReadConfig } from '../core/api/read-config.ts';
import { useFailureAlert } from '../core/failure-alert.ts';
import type { NoteCategoryTemplate } from './note-category.ts';

export interface DocumentTemplate {
  name: string;
  /** HTML; instructions to the service stand between "[" and "]". */
  value: string;
  upload: boolean;
  email: boolean;
}

/** The template of a kind of meeting: its script, notes and documents. */
export interface MeetingType {
  $id: string;
  $createdAt: string;
  $updatedAt: string;
  name: string;
  /** "account" is personal to the creator, "team" belongs to everybody. */
  scope: 'account' | 'team';
  status: 'draft' | 'published';
  /** Whether the type is archived. */
  disabled: boolean;
  default: boolean;
  createdBy: string | null;
  activityType: string | null;
  noteDestination: string | null;
  autoLinkContact: boolean;
  script: { pages: string[] } | null;
  noteTemplate: { categories: NoteCategoryTemplate[]; email: boolean } | null;
  documentTemplates: DocumentTemplate[];
  scorecard: null;
}

/** The built-in type "General". The service never sends it and stores it as no type. */
export const DEFAULT_MEETING_TYPE: MeetingType = {
  $id: 'default',
  $createdAt: '2025-06-12T00:00:00.000Z',
  $updatedAt: '2025-06-12T00:00:00.000Z',
  name: 'General',
  scope: 'team',
  status: 'published',
  disabled: false,
  default: true,
  createdBy: null,
  activityType: null,
  noteDestination: null,
  autoLinkContact: true,
  script: null,
  noteTemplate: null,
  documentTemplates: [],
  scorecard: null,
};

interface MeetingTypeListRequest {
  teamId: string;
  includeArchived: boolean;
  includeDraft?: boolean;
}

async function listMeetingTypes({ teamId, includeArchived, includeDraft = true }: MeetingTypeListRequest) {
  const path = endpoints.v1.teams.meetingTypes.getMeetingTypes(teamId, includeArchived, includeDraft);
  return (await instance.get(path)).data;
}

const typesKey = (teamId?: string) => ['meeting-types', teamId];
const typeKey = (teamId?: string) => ['meeting-type', teamId];

/** The query keys of everything that shows a team's types. */
export const typeKeys = ({ teamId }: { teamId: string }) => [typesKey(teamId), typeKey(teamId)];

export const meetingTypesQuery = (
  teamId: string | undefined,
  { includeArchived, includeDraft }: Omit<MeetingTypeListRequest, 'teamId'>,
) =>
  queryOptions({
    queryKey: [...typesKey(teamId), { includeArchived, includeDraft }],
    queryFn: teamId ? () => listMeetingTypes({ teamId, includeArchived, includeDraft }) : skipToken,
    select: ({ data }) => data.meetingTypes,
    refetchOnWindowFocus: true,
  });

/**
 * A team's meeting types: by default those that can be given to a meeting, on request also archived ones and
 * drafts. The data stays undefined when reading fails.
 */
export function useMeetingTypes(
  teamId: string | undefined,
  {
    includeArchived = false,
    includeDraft = false,
    ...config
  }: Partial<MeetingTypeListRequest> & ReadConfig = {},
) {
  return useQuery({ ...meetingTypesQuery(teamId, { includeArchived, includeDraft }), ...config });
}

export async function getMeetingType(teamId: string, meetingTypeId: string) {
  const path = endpoints.v2.teams.meetingTypes.getMeetingType(teamId, meetingTypeId);
  return (await instance.get(path)).data;
}

const meetingTypeQuery = (teamId: string | undefined, meetingTypeId: string | null | undefined) =>
  queryOptions({
    queryKey: [...typeKey(teamId), meetingTypeId],
    queryFn: teamId && meetingTypeId ? () => getMeetingType(teamId, meetingTypeId) : skipToken,
    select: ({ data }) => data.meetingType,
  });

/**
 * One meeting type, even if archived or a colleague's own. Waits until both ids are known, and raises no
 * alert for a type that no longer exists.
 */
export function useMeetingType(teamId: string | undefined, meetingTypeId: string | null | undefined) {
  const query = useQuery(meetingTypeQuery(teamId, meetingTypeId));
  useFailureAlert(isNotFound(query.error) ? null : query.error);
  return query;
}

/** A meeting type as its editor opens it. */
export function useOpenedMeetingType(teamId: string, meetingTypeId: string) {
  const { queryKey, ...query } = meetingTypeQuery(teamId, meetingTypeId);
  return useQuery({ ...query, queryKey: [...queryKey, 'opened'], ...ONE_FRESH_READ });
}

/** The type that the service suggests for a meeting's name, if any. */
export function useSuggestedMeetingType(teamId: string | null, meetingName: string | null) {
  return useQuery({
    queryKey: ['suggested-meeting-type', teamId, meetingName],
    queryFn:
      teamId && meetingName
        ? async () => {
            const path = endpoints.v1.teams.meetingTypes.getSuggestedMeetingType(teamId);
            const { data } = await instance.get(path, {
              params: { meetingName },
            });
            return data.data.meetingType ?? null;
          }
        : skipToken,
  });
}
