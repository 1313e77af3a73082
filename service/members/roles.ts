import { array, object, string } from 'yup';
import { ALL_SCOPES, type Scope } from '../../src/core/scope-catalogue.ts';
import { LONGEST_ROLE_NAME } from '../../src/core/text-limits.ts';
import { toOneLine } from '../../src/ui/text.ts';
import { endForbiddenMeetings } from '../processing/left-meetings.ts';
import { aLine } from '../server/a-line.ts';
import { checkRoom } from '../server/check-room.ts';
import { findAll, replyLong } from '../server/read-long-lists.ts';
import { memberships, type Role, roles } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { type Access, type Context, may, type Sends, type TeamContext } from '../server/routing.ts';
import { isEqual, type Store, type Stored } from '../server/store.ts';
import { findRole } from './members.ts';
import { namedMembers } from './named-members.ts';

type RoleAccess = Access<{ role: Role & Stored }>;
type RoleContext = Context<'{teamId}/{roleId}'> & { role: Role & Stored };

/** Access to the team's role in the path, which the answer gets as `role`. */
const withRole =
  (scope: Scope): RoleAccess =>
  (context) => {
    may(scope)(context);
    return { role: findRole(context.store, context.params.teamId ?? '', context.params.roleId ?? '') };
  };
export const mayViewRole = withRole('members.view_team');
export const mayCopyRole = withRole('*');

/** Access to a role that can be changed. Predefined ones can't. */
export const mayChangeRole: RoleAccess = (context) => {
  const found = mayCopyRole(context);
  if (found.role.type === 'predefined') throw new Refusal(403, 'forbidden');
  return found;
};

const holdersOf = (store: Store, { $id: roleId, teamId }: Role & Stored) =>
  store.find(memberships, { teamId, roleId });

type NamedMember = Awaited<ReturnType<typeof namedMembers>>[number];

const toRoleMember = ({ accountId: $id, name }: NamedMember) => ({ $id, name });

export const listRoles = ({ store, params: { teamId } }: TeamContext) =>
  replyLong(async () => {
    const holders = Map.groupBy(await namedMembers(store, teamId), ({ roleId }) => roleId);
    const found = await findAll(store, roles, [isEqual('teamId', teamId)]);
    return {
      roles: found.map((role) => ({ ...role, members: (holders.get(role.$id) ?? []).map(toRoleMember) })),
    };
  });

export const listRoleMembers = ({ store, role }: RoleContext) =>
  replyLong(async () => {
    const members = await namedMembers(store, role.teamId, ['roleId = ?', role.$id]);
    return { members: members.map(toRoleMember) };
  });

const MOST_ROLES = 1000;

/** Most characters of a role's description, which lists show. */
const LONGEST_DESCRIPTION = 2000;

const aRole = object({
  name: aLine(LONGEST_ROLE_NAME).required(),
  description: string().defined().max(LONGEST_DESCRIPTION),
  // "*" belongs to the predefined owner alone.
  scopes: array(string().oneOf<Scope>(ALL_SCOPES).required()).required(),
  status: string<Role['status']>().oneOf(['draft', 'published']),
});

export async function createRole({
  store,
  caller,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof aRole>) {
  const { status = 'draft', ...content } = await body(aRole);
  const createdBy = { name: caller.account.name || caller.account.email };
  checkRoom(store, roles, teamId, MOST_ROLES);
  return store.insert(roles, { ...content, teamId, status, type: 'custom', createdBy });
}

export async function updateRole(context: RoleContext & Sends<typeof aRole>) {
  const { store, role, body } = context;
  const changed = store.update(roles, role.$id, await body(aRole));
  endForbiddenMeetings(context, role.teamId, holdersOf(store, role));
  return changed;
}

/** Makes a role with the same rights and no members. */
export function cloneRole({ store, caller, role }: RoleContext) {
  const { teamId, description, status, scopes } = role;
  const ending = ' (Copy)';
  checkRoom(store, roles, teamId, MOST_ROLES);
  return store.insert(roles, {
    teamId,
    description,
    status,
    name: toOneLine(role.name.slice(0, LONGEST_ROLE_NAME - ending.length)) + ending,
    scopes: scopes.includes('*') ? ALL_SCOPES : scopes,
    type: 'custom',
    createdBy: { name: caller.account.name || caller.account.email },
  });
}

/** Deletes a role. Its members become viewers. */
export function deleteRole(context: RoleContext): void {
  const { store, role } = context;
  const { teamId, $id: roleId } = role;
  const holders = holdersOf(store, role);
  store.transaction(() => {
    const viewer = store.first(roles, { teamId, type: 'predefined', name: 'Viewer' });
    if (!viewer) throw new Error('The team has no role "Viewer"');
    for (const { $id } of holders) store.update(memberships, $id, { roleId: viewer.$id });
    store.remove(roles, roleId);
  });
  endForbiddenMeetings(context, teamId, holders);
}
