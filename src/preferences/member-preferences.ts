import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** What is in force for a member in a team, and whether the member may change it. */
export interface MemberPreferenceValue<Value> {
  value: Value;
  scope: 'team-locked' | 'member-overridable';
}

export interface MembershipIds {
  teamId?: string;
  accountId?: string;
}

const paths = endpoints.v2.teams.members.preferences;

async function read<Value>(path: string) {
  return (await instance.get<ApiResponse<MemberPreferenceValue<Value>>>(path)).data;
}

export const recordingModeQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: ['recording-mode', accountId, teamId],
    queryFn: teamId && accountId ? () => read<string>(paths.getRecordingMode(teamId, accountId)) : skipToken,
    select: ({ data }) => data,
  });

export const privacyQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: ['get-privacy', accountId, teamId],
    queryFn:
      teamId && accountId ? () => read<boolean>(paths.getMeetingPrivacy(teamId, accountId)) : skipToken,
    select: ({ data }) => data,
  });

/** Whether phone calls are recorded from their first second. */
export const recordFromStartQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: ['record-from-start', accountId, teamId],
    queryFn:
      teamId && accountId
        ? () => read<boolean>(paths.getMemberRecordFromStart(teamId, accountId))
        : skipToken,
    select: ({ data }) => data,
  });

/** Whether people on the phone hear that the recording begins. */
export const playConsentMessageQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: ['play-consent-message', accountId, teamId],
    queryFn:
      teamId && accountId ? () => read<boolean>(paths.getPlayConsentMessage(teamId, accountId)) : skipToken,
    select: ({ data }) => data,
  });

/** The language in which they hear it, such as "en-GB". */
export const recordingConsentLanguageQuery = ({ teamId, accountId }: MembershipIds) =>
  queryOptions({
    queryKey: ['recording-consent-language', accountId, teamId],
    queryFn:
      teamId && accountId
        ? () => read<string>(paths.getRecordingConsentLanguage(teamId, accountId))
        : skipToken,
    select: ({ data }) => data,
  });

/** How the member's meetings are recorded. */
export const useRecordingMode = (member: MembershipIds) => useQuery(recordingModeQuery(member));

/** Whether the member's meetings are private from the start. */
export const useGetPrivacy = (member: MembershipIds) => useQuery(privacyQuery(member));
