import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useFailureAlert } from '../core/failure-alert.ts';

/** An account's membership of a team. */
export interface TeamMember {
  accountId: string;
  name: string;
  email: string;
  roleId: string;
  /** The member's access is suspended. */
  inactive: boolean;
  /** When the membership began. */
  $createdAt: string;
}

interface MemberListRequest {
  teamId: string;
  page: number;
  limit: number;
}

export async function listTeamMembers({ teamId, page, limit }: MemberListRequest) {
  const path = endpoints.v1.teams.listTeamMembers(teamId);
  const answer = await instance.get<ApiResponse<{ total: number; memberships: TeamMember[] }>>(path, {
    params: { page, limit },
  });
  return answer.data;
}

export const teamMembersQuery = (teamId: string | undefined, page: number, limit: number) =>
  queryOptions({
    queryKey: ['team-members', teamId, page, limit],
    queryFn: teamId ? () => listTeamMembers({ teamId, page, limit }) : skipToken,
    select: ({ data: { total, memberships } }) => ({ total, memberships }),
  });

export function useListTeamMembers(
  teamId: string | undefined,
  page: number,
  limit: number,
  config?: ReadConfig,
) {
  const query = useQuery({ ...teamMembersQuery(teamId, page, limit), ...config });
  useFailureAlert(query.error);
  return query;
}
