import { boolean, object, string } from 'yup';
import type { Account } from '../../src/core/records.ts';
import type { Scope } from '../../src/core/scope-catalogue.ts';
import { leavePrivateMeetings } from '../meetings/deletions.ts';
import { endForbiddenMeetings } from '../processing/left-meetings.ts';
import { readPage } from '../server/read-page.ts';
import {
  accounts,
  type Membership,
  membershipList,
  memberships,
  type Role,
  roles,
} from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import {
  type Access,
  type Asks,
  type MemberContext,
  may,
  missingPermission,
  type Sends,
  type TeamContext,
} from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import type { Condition, Store, Stored } from '../server/store.ts';
import { takeBackLines } from '../voip/leaving.ts';

/** Role of the team, or a refusal. */
export function findRole(store: Store, teamId: string, roleId: string): Role & Stored {
  const role = store.get(roles, roleId);
  if (role?.teamId !== teamId) throw new Refusal(404, 'role_not_found');
  return role;
}

/** Role that the caller may give to others. Nobody gives rights that they don't have. */
export function findGrantableRole(
  store: Store,
  caller: Caller,
  teamId: string,
  roleId: string,
): Role & Stored {
  const role = findRole(store, teamId, roleId);
  if (!role.scopes.every((scope) => caller.may(teamId, scope))) throw missingPermission();
  return role;
}

/**
 * Access to another member's membership, for callers whose role grants the scope. Nobody changes their own,
 * and only owners change owners, so that a team keeps one.
 */
export function mayChangeMember(scope: Scope): Access<{ membership: Membership & Stored }> {
  return (context) => {
    may(scope)(context);
    const { caller, store, params } = context;
    const { teamId = '', accountId } = params;
    const membership = store.first(memberships, { teamId, accountId });
    if (!membership) throw new Refusal(404, 'member_not_found');
    const isOwn = accountId === caller.account.$id;
    const isOwner = store.get(roles, membership.roleId)?.scopes.includes('*');
    if (isOwn || (isOwner && !caller.may(teamId, '*'))) throw missingPermission();
    return { membership };
  };
}

type ChangeContext = MemberContext & { membership: Membership & Stored };

const withAccount = (membership: Membership & Stored, account?: Account) => ({
  ...membership,
  name: account?.name ?? '',
  email: account?.email ?? '',
});

export function listMembers({
  store,
  caller,
  params: { teamId },
  query,
}: TeamContext & Asks<'limit' | 'page'>) {
  // Without the right to see others, the list has the caller alone: the dashboard's filters read it for
  // everybody.
  const seesAll = caller.may(teamId, 'members.view_team');
  const visible: Condition[] = [['teamId = ?', teamId]];
  if (!seesAll) visible.push(['accountId = ?', caller.account.$id]);
  const page = { orderBy: 'createdAt, place', ...readPage(query, 25) };
  const found = store.findPage(membershipList, visible, page);
  const known = store.getAll(
    accounts,
    found.map(({ accountId }) => accountId),
  );
  return {
    total: store.count(membershipList, visible),
    memberships: found.map((membership) => withAccount(membership, known.get(membership.accountId))),
  };
}

export function readMember({ store, params: { teamId, accountId } }: MemberContext) {
  const membership = store.first(memberships, { teamId, accountId });
  return membership && withAccount(membership, store.get(accounts, accountId));
}

function hasOwner(store: Store, teamId: string): boolean {
  const owners = store.find(roles, { teamId }).filter(({ scopes }) => scopes.includes('*'));
  return owners.some(({ $id: roleId }) => store.first(memberships, { teamId, roleId, inactive: false }));
}

/**
 * Changes a membership, unless the team would lose its last owner. Two owners could remove each other at the
 * same moment.
 */
function changeMembership<Result>(
  { store, params: { teamId } }: MemberContext,
  change: () => Result,
): Result {
  return store.transaction(() => {
    const hadOwner = hasOwner(store, teamId);
    const result = change();
    if (hadOwner && !hasOwner(store, teamId)) throw new Refusal(409, 'last_owner');
    return result;
  });
}

const anAccess = object({ inactive: boolean().required() });

/** Suspends a member or lets them back in. */
export async function changeAccess(context: ChangeContext & Sends<typeof anAccess>) {
  const { store, caller, membership, body } = context;
  const { inactive } = await body(anAccess);
  const changed = changeMembership(context, () => {
    if (!inactive) findGrantableRole(store, caller, membership.teamId, membership.roleId);
    return store.update(memberships, membership.$id, { inactive });
  });
  endForbiddenMeetings(context, membership.teamId, [membership]);
  return changed;
}

const aRole = object({ roleId: string().required() });

export async function assignRole(context: ChangeContext & Sends<typeof aRole>) {
  const { store, caller, params, membership, body } = context;
  const { roleId } = await body(aRole);
  const changed = changeMembership(context, () => {
    findGrantableRole(store, caller, params.teamId, roleId);
    return store.update(memberships, membership.$id, { roleId });
  });
  endForbiddenMeetings(context, params.teamId, [membership]);
  return changed;
}

export function removeMember(context: ChangeContext): void {
  const { store, membership } = context;
  changeMembership(context, () => {
    store.remove(memberships, membership.$id);
    takeBackLines(store, membership.teamId, membership.accountId);
    leavePrivateMeetings(store, membership);
  });
  endForbiddenMeetings(context, membership.teamId, [membership]);
}
