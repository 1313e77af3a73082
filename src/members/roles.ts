import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';
import type { Scope } from '../core/scope-catalogue.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { memberLists, roleMembersKey, rolesKey } from './team-members.ts';

interface RoleMember {
  $id: string;
  name: string;
}

/** A named list of rights. Every member of a team has one role. */
export interface Role {
  $id: string;
  name: string;
  description: string;
  /** Granted rights. "*" stands for all of them and makes the role's members owners. */
  scopes: Scope[];
  /** Origin of the role. Predefined roles exist in every team and can't be changed. */
  type: 'predefined' | 'custom';
  /** State of the role. A draft can't be given to members yet. */
  status: 'draft' | 'published';
  createdBy?: { name: string };
  $updatedAt?: string;
  members?: RoleMember[];
}

export const isOwnerRole = ({ scopes }: Role) => scopes.includes('*');

const paths = endpoints.v1.teams.roles;

export async function getRoles(teamId: string) {
  return (await instance.get(paths.getRoles(teamId))).data;
}

const rolesQuery = (teamId: string | undefined) =>
  queryOptions({
    queryKey: rolesKey(teamId),
    queryFn: teamId ? () => getRoles(teamId) : skipToken,
    select: ({ data }) => data.roles,
    refetchOnWindowFocus: true,
  });

export const useRoles = (teamId: string | undefined, config?: ReadConfig) =>
  useQuery({ ...rolesQuery(teamId), ...config });

async function getRoleMembers(teamId: string, roleId: string) {
  const path = paths.getRoleMembers(teamId, roleId);
  return (await instance.get(path)).data;
}

export function useRoleMembers(teamId: string | undefined, roleId: string | undefined, config?: ReadConfig) {
  return useQuery({
    queryKey: [...roleMembersKey(teamId), roleId],
    queryFn: teamId && roleId ? () => getRoleMembers(teamId, roleId) : skipToken,
    select: ({ data }) => data.members,
    refetchOnWindowFocus: true,
    ...config,
  });
}

type RoleContent = Pick<Role, 'name' | 'description' | 'scopes'>;

async function createRole({
  teamId,
  ...role
}: RoleContent & Pick<Role, 'status'> & { teamId: string }): Promise<Role> {
  return (await instance.post(paths.createRole(teamId), role)).data.data;
}

/** Changes a role; without a status it keeps its own. */
export async function updateRole({
  teamId,
  roleId,
  ...role
}: RoleContent & Partial<Pick<Role, 'status'>> & { teamId: string; roleId: string }) {
  await instance.patch(paths.updateRole(teamId, roleId), role);
}

interface RoleRequest {
  teamId: string;
  roleId: string;
}

async function cloneRole({ teamId, roleId }: RoleRequest) {
  await instance.post(paths.cloneRole(teamId, roleId));
}

async function deleteRole({ teamId, roleId }: RoleRequest) {
  await instance.delete(paths.deleteRole(teamId, roleId));
}

interface RoleEdit extends RoleRequest {
  change: (now: Role, refusal?: ChangedMeanwhile) => Partial<RoleContent & Pick<Role, 'status'>>;
}

/**
 * Changes a part of a role. The service stores roles as a whole, so it is read again just before: a colleague
 * may have changed other rights.
 */
async function changeRole({ teamId, roleId, change }: RoleEdit, refusal?: ChangedMeanwhile): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { data } = await getRoles(teamId);
    const role = data.roles.find(({ $id }) => $id === roleId);
    if (!role) throw new Error('not_found');
    const { name, description, scopes } = role;
    const content = { name, description, scopes, ...change(role, refusal) };
    await instance.patch(paths.updateRole(teamId, roleId), content, unlessOvertaken);
  });
}

const refresh = ({ teamId }: { teamId: string }) => memberLists(teamId);

export const useCreateRole = () => useChange(createRole, { success: 'Draft role created', refresh });
export const useUpdateRole = () => useChange(changeRole, { success: 'Role updated successfully', refresh });
export const useCloneRole = () => useChange(cloneRole, { success: 'Role duplicated successfully', refresh });
/** Deletes a role; its members become viewers. */
export const useDeleteRole = () => useChange(deleteRole, { success: 'Role deleted successfully', refresh });

/** Role label of a member whose role isn't known. */
const UNKNOWN_ROLE = 'Contributor';

export function getMemberRoleLabel(roleId: string, roleDefinitions: readonly Role[]): string {
  return roleDefinitions.find(({ $id }) => $id === roleId)?.name || UNKNOWN_ROLE;
}
