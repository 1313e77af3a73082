import { paths } from '../../src/core/api/paths.ts';
import { del, get, may, member, patch, post, selfOr } from '../server/routing.ts';
import { inviteMembers } from './invitations.ts';
import {
  assignRole,
  changeAccess,
  listMembers,
  mayChangeMember,
  readMember,
  removeMember,
} from './members.ts';
import {
  cloneRole,
  createRole,
  deleteRole,
  listRoleMembers,
  listRoles,
  mayChangeRole,
  mayCopyRole,
  mayViewRole,
  updateRole,
} from './roles.ts';

const { members, roles, ...team } = paths.v1.teams;

export const memberRoutes = [
  get(team.listTeamMembers, member, listMembers),
  post(team.addTeamMember, may('members.edit_team'), inviteMembers),
  get(members.getMembers, selfOr('members.view_team'), readMember),
  patch(members.updateTeamMember, mayChangeMember('members.edit_team'), changeAccess),
  patch(members.assignRole, mayChangeMember('members.edit_team'), assignRole),
  del(members.deleteTeamMember, mayChangeMember('members.delete_team'), removeMember),

  get(roles.getRoles, may('members.view_team'), listRoles),
  post(roles.createRole, may('*'), createRole),
  get(roles.getRoleMembers, mayViewRole, listRoleMembers),
  patch(roles.updateRole, mayChangeRole, updateRole),
  post(roles.cloneRole, mayCopyRole, cloneRole),
  del(roles.deleteRole, mayChangeRole, deleteRole),
];
