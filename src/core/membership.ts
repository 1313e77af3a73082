import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';

async function getAccountMembership({ teamId, accountId }: { teamId: string; accountId: string }) {
  const path = endpoints.v1.teams.members.getMembers(teamId, accountId);
  return (await instance.get(path)).data ?? null;
}

export const membershipQuery = (teamId?: string, accountId?: string) =>
  queryOptions({
    queryKey: ['account-membership', teamId, accountId],
    queryFn: teamId && accountId ? () => getAccountMembership({ teamId, accountId }) : skipToken,
    select: (answer) => answer?.data,
  });

/** The membership, read again whenever the member returns to the window: the answer brings new rights. */
export const useAccountMembership = (teamId?: string, accountId?: string) =>
  useQuery({ ...membershipQuery(teamId, accountId), refetchOnWindowFocus: 'always' });

/** Picture of a team ("team") or of the member in it, as an address; an empty text when there is none. */
async function getTeamBanner({ teamId, scope }: { teamId: string; scope?: string }): Promise<string> {
  const { data } = await instance.get(endpoints.v1.teams.getTeamBanner(teamId), {
    params: { scope },
    responseType: 'blob',
  });
  return data.size > 0 ? URL.createObjectURL(data) : '';
}

/** Beginning of the query keys of a team's pictures. */
export const teamBannerKey = (teamId?: string) => ['team-banner', teamId];

export const teamBannerQuery = (teamId?: string, scope?: string) =>
  queryOptions({
    queryKey: [...teamBannerKey(teamId), scope ?? null],
    queryFn: teamId ? () => getTeamBanner({ teamId, scope }) : skipToken,
  });

export const useTeamBanner = (teamId?: string, scope?: string) => useQuery(teamBannerQuery(teamId, scope));
