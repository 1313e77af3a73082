import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { mails } from '../server/mail.ts';
import { accounts, memberships, roles } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import type { RoleName } from '../teams/predefined-roles.ts';

const { store, ask, add } = serviceInMemory();
const { addTeamMember, listTeamMembers, members } = endpoints.v1.teams;

const roleId = (teamId: string, name: RoleName) => store.first(roles, { teamId, name })!.$id;
const roleOf = ({ teamId, accountId }: Member) => {
  const membership = store.first(memberships, { teamId, accountId });
  return membership && store.get(roles, membership.roleId)?.name;
};
const assign = (caller: Member, { teamId, accountId }: Member, role: RoleName) =>
  ask(caller, 'PATCH', members.assignRole(teamId, accountId), { roleId: roleId(teamId, role) });
const suspend = (caller: Member, { teamId, accountId }: Member, inactive = true) =>
  ask(caller, 'PATCH', members.updateTeamMember(teamId, accountId), { inactive });
const remove = (caller: Member, { teamId, accountId }: Member) =>
  ask(caller, 'DELETE', members.deleteTeamMember(teamId, accountId));

function makeStaff() {
  const owner = add('Owner');
  const admin = add('Admin', owner.teamId);
  const viewer = add('Viewer', owner.teamId);
  return { owner, admin, viewer, teamId: owner.teamId };
}

test('a member gets another role, is shut out, let back in and removed', async () => {
  const { admin, viewer, teamId } = makeStaff();
  const readMeetings = async () => (await ask(viewer, 'GET', listTeamMembers(teamId))).status;
  expect((await assign(admin, viewer, 'Contributor')).status).toBe(200);
  expect(roleOf(viewer)).toBe('Contributor');
  expect((await suspend(admin, viewer)).status).toBe(200);
  expect(await readMeetings()).toBe(404);
  expect((await suspend(admin, viewer, false)).status).toBe(200);
  expect(await readMeetings()).toBe(200);
  expect((await remove(admin, viewer)).status).toBe(204);
  expect(await readMeetings()).toBe(404);
  expect((await remove(admin, viewer)).code).toBe('member_not_found');
});

test('nobody gives rights that they do not have, by a role, an invitation or letting somebody back in', async () => {
  const { owner, admin, viewer, teamId } = makeStaff();
  const clerk = add('Viewer', teamId, 'Clerk');
  const { scopes } = store.get(roles, roleId(teamId, 'Viewer'))!;
  const role = { teamId, name: 'Clerk', description: '', status: 'published', type: 'custom' } as const;
  const { $id } = store.insert(roles, {
    ...role,
    scopes: [...scopes, 'members.edit_team'],
    createdBy: { name: 'Olga' },
  });
  store.update(memberships, store.first(memberships, { teamId, accountId: clerk.accountId })!.$id, {
    roleId: $id,
  });
  const invite = (name: RoleName) => {
    const member = { name, email: `${name}@second.example`, roleId: roleId(teamId, name) };
    const redirectUrl = 'http://localhost:3001/accept-invite';
    return ask(clerk, 'POST', addTeamMember(teamId), { members: [member], redirectUrl });
  };
  expect((await invite('Admin')).status).toBe(403);
  expect((await assign(clerk, viewer, 'Contributor')).status).toBe(403);
  expect((await invite('Viewer')).status).toBeLessThan(300);
  await suspend(owner, admin);
  expect((await suspend(clerk, admin, false)).status).toBe(403);
  expect((await suspend(owner, admin, false)).status).toBe(200);
});

test('nobody changes themselves, only owners touch owners or make new ones, and a team keeps one', async () => {
  const { owner, admin, viewer, teamId } = makeStaff();
  expect((await assign(admin, admin, 'Viewer')).status).toBe(403);
  expect((await remove(admin, admin)).status).toBe(403);
  for (const caller of [admin, owner]) {
    expect((await assign(caller, owner, 'Viewer')).status).toBe(403);
    expect((await suspend(caller, owner)).status).toBe(403);
    expect((await remove(caller, owner)).status).toBe(403);
  }
  expect((await assign(admin, viewer, 'Owner')).status).toBe(403);
  expect((await assign(owner, admin, 'Owner')).status).toBe(200);

  const both = await Promise.all([assign(owner, admin, 'Viewer'), assign(admin, owner, 'Viewer')]);
  expect(both.map(({ status }) => status).sort()).not.toEqual([200, 200]);
  const owners = store.find(memberships, { teamId, roleId: roleId(teamId, 'Owner') });
  expect(owners.length).toBeGreaterThan(0);
});

test('each change needs its own right', async () => {
  const { owner, viewer, teamId } = makeStaff();
  const contributor = add('Contributor', teamId);
  expect((await assign(contributor, viewer, 'Contributor')).status).toBe(403);
  expect((await suspend(contributor, viewer)).status).toBe(403);
  const editor = store.insert(roles, {
    ...store.first(roles, { teamId, name: 'Viewer' })!,
    $id: 'editor',
    scopes: ['members.edit_team'],
  });
  const membership = store.first(memberships, { teamId, accountId: contributor.accountId })!;
  store.update(memberships, membership.$id, { roleId: editor.$id });
  expect((await suspend(contributor, viewer)).status).toBe(200);
  expect((await remove(contributor, viewer)).status).toBe(403);
  const other = add('Owner');
  const elsewhere = { roleId: roleId(other.teamId, 'Viewer') };
  const path = members.assignRole(teamId, viewer.accountId);
  expect((await ask(owner, 'PATCH', path, elsewhere)).code).toBe('role_not_found');
  expect((await suspend(other, viewer)).status).toBe(404);
});

test('an invitation leads to the sign-in, wherever it was sent from', async () => {
  const { admin, teamId } = makeStaff();
  const email = `${teamId.toLowerCase()}@new.example`;
  const invite = (people: object[], redirectUrl = 'http://localhost:4000/accept-invite') =>
    ask(admin, 'POST', addTeamMember(teamId), { members: people, redirectUrl });
  const person = { name: 'Nia New', email: email.toUpperCase(), roleId: roleId(teamId, 'Contributor') };
  expect(await invite([person])).toMatchObject({ status: 204 });

  const [mail] = store.find(mails, { to: email });
  const link = new URL(mail!.link!);
  expect(link.origin + link.pathname).toBe('http://localhost:3001/accept-invite');
  const { magicLinkRequest, verifyMagicLink } = endpoints.v1.session;
  await ask(undefined, 'POST', magicLinkRequest, { email });
  const token = new URL(store.find(mails, { to: email }).at(-1)!.link!).searchParams.get('token');
  const { headers } = await ask(undefined, 'POST', verifyMagicLink, { token });
  const invited = {
    accountId: store.first(accounts, { email })!.$id,
    signIn: async () => ({ access: headers.get('x-access-token')! }),
  } as Member;
  const consent = await ask(invited, 'GET', members.preferences.getPolicyConsent(teamId, invited.accountId));
  expect(consent.data).toEqual({});

  const tricked = `tricked-${email}`;
  await invite([{ ...person, email: tricked }], 'x:.elsewhere.example/accept-invite');
  expect(new URL(store.first(mails, { to: tricked })!.link!).origin).toBe('http://localhost:3001');

  const another = { ...person, email: `another-${email}` };
  expect((await invite([another, person])).code).toBe('member_already_exists');
  expect((await invite([another, another])).code).toBe('member_already_exists');
  expect((await invite([{ ...another, roleId: roleId(teamId, 'Owner') }])).status).toBe(403);
  expect(store.first(accounts, { email: another.email })).toBeUndefined();
  expect(store.find(mails, { to: another.email })).toEqual([]);
});
