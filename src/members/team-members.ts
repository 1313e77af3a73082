import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { getCanonicalAppUrl } from '../core/app-addresses.ts';
import { appRoutes } from '../core/app-routes.ts';
import { useChange } from '../core/change.ts';
import { useFailureAlert } from '../core/failure-alert.ts';

/** An account's membership of a team. */
export interface TeamMember {
  accountId: string;
  name: string;
  email: string;
  roleId: string;
  /** Whether the member's access is suspended. */
  inactive: boolean;
  /** Start of the membership. */
  $createdAt: string;
}

interface MemberListRequest {
  teamId: string;
  page: number;
  limit: number;
}

async function listTeamMembers({ teamId, page, limit }: MemberListRequest) {
  const path = endpoints.v1.teams.listTeamMembers(teamId);
  const answer = await instance.get(path, {
    params: { page, limit },
  });
  return answer.data;
}

const membersKey = (teamId?: string) => ['team-members', teamId];
export const rolesKey = (teamId?: string) => ['roles', teamId];
export const roleMembersKey = (teamId?: string) => ['role-members', teamId];

/** Beginnings of the query keys of all lists that show a team's members or their roles. */
export const memberLists = (teamId: string) => [membersKey(teamId), roleMembersKey(teamId), rolesKey(teamId)];

const teamMembersQuery = (teamId: string | undefined, page: number, limit: number) =>
  queryOptions({
    queryKey: [...membersKey(teamId), page, limit],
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

/** Number of members read at once, enough for a whole team. */
const TEAM_MEMBERS_LMIT = 1000;

export const useTeamMembers = (teamId: string | undefined, config?: ReadConfig) =>
  useListTeamMembers(teamId, 0, TEAM_MEMBERS_LMIT, config);

export interface Invitee {
  name: string;
  email: string;
  roleId: string;
}

/** Invites several people: either all of them or, if one can't be invited, nobody. */
export async function inviteMembers({ teamId, members }: { teamId: string; members: Invitee[] }) {
  await instance.post(endpoints.v1.teams.addTeamMember(teamId), {
    members: members.map(({ name, email, roleId }) => ({ name, email, roleId })),
    redirectUrl: getCanonicalAppUrl(appRoutes.acceptInvite),
  });
}

interface MemberRequest {
  teamId: string;
  accountId: string;
}

const paths = endpoints.v1.teams.members;

async function deleteTeamMember({ teamId, accountId }: MemberRequest) {
  await instance.delete(paths.deleteTeamMember(teamId, accountId));
}

/** Suspends a member's access or restores it. */
async function updateTeamMember({
  teamId,
  accountId,
  inactive,
}: MemberRequest & Pick<TeamMember, 'inactive'>) {
  await instance.patch(paths.updateTeamMember(teamId, accountId), { inactive });
}

export async function updateTeamMemberRole({
  teamId,
  accountId,
  roleId,
}: MemberRequest & Pick<TeamMember, 'roleId'>) {
  await instance.patch(paths.assignRole(teamId, accountId), { roleId });
}

const refresh = ({ teamId }: { teamId: string }) => memberLists(teamId);

export const useInviteMembers = () =>
  useChange(inviteMembers, { success: 'Team member added successfully', refresh });

export const useDeleteTeamMember = () =>
  useChange(deleteTeamMember, {
    success: 'Team member deleted successfully',
    failure: 'Error deleting team member',
    refresh,
  });

export const useUpdateTeamMember = () =>
  useChange(updateTeamMember, {
    success: 'Team member status updated successfully',
    failure: 'Error updating team member status',
    refresh,
  });

export const useUpdateTeamMemberRole = () =>
  useChange(updateTeamMemberRole, {
    success: 'Team member role updated successfully',
    failure: 'Error updating team member role',
    refresh,
  });
