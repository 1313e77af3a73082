import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { ALL_SCOPES } from '../../src/core/scope-catalogue.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { memberships, type Role, roles } from '../server/records.ts';
import type { Stored } from '../server/store.ts';

const { store, ask, add } = serviceInMemory();
const paths = endpoints.v1.teams.roles;

const SOURCER: Pick<Role, 'name' | 'description' | 'scopes'> = {
  name: 'Sourcer',
  description: '',
  scopes: ['meetings.view', 'meetings.edit'],
};

test('an owner makes, changes, copies and deletes a role, whose members become viewers', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const member = add('Contributor', teamId);
  const created = await ask(owner, 'POST', paths.createRole(teamId), { ...SOURCER, status: 'draft' });
  expect(created.data).toMatchObject({ ...SOURCER, status: 'draft', createdBy: { name: 'Owner' } });
  const roleId: string = created.data.$id;

  const change = { ...SOURCER, scopes: ['billing.view'] };
  await ask(owner, 'PATCH', paths.updateRole(teamId, roleId), change);
  expect(store.get(roles, roleId)).toMatchObject({ ...change, status: 'draft' });
  await ask(owner, 'PATCH', paths.updateRole(teamId, roleId), { ...change, status: 'published' });
  expect(store.get(roles, roleId)?.status).toBe('published');

  const held = store.first(memberships, { teamId, accountId: member.accountId })!;
  store.update(memberships, held.$id, { roleId, inactive: true });
  expect((await ask(owner, 'GET', paths.getRoleMembers(teamId, roleId))).data.members).toEqual([
    { $id: member.accountId, name: 'Contributor' },
  ]);

  await ask(owner, 'POST', paths.cloneRole(teamId, roleId));
  const listed = async () => {
    const { data } = await ask(owner, 'GET', paths.getRoles(teamId));
    return (data.roles as (Role & Stored & { members: unknown[] })[]).map(
      ({ name, members }) => `${name}: ${members.length}`,
    );
  };
  const predefined = ['Owner: 1', 'Admin: 0', 'Contributor: 0'];
  expect(await listed()).toEqual([...predefined, 'Viewer: 0', 'Sourcer: 1', 'Sourcer (Copy): 0']);
  expect((await ask(owner, 'DELETE', paths.deleteRole(teamId, roleId))).status).toBe(204);
  expect(await listed()).toEqual([...predefined, 'Viewer: 1', 'Sourcer (Copy): 0']);
});

test('a copy of the owner role grants everything by name, and makes no owner', async () => {
  const owner = add('Owner');
  const { $id } = store.first(roles, { teamId: owner.teamId, name: 'Owner' })!;
  const copy = await ask(owner, 'POST', paths.cloneRole(owner.teamId, $id));
  expect(copy.data).toMatchObject({ type: 'custom', scopes: ALL_SCOPES });
});

test('predefined roles, those of other teams, unknown rights and other members are refused', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const admin = add('Admin', teamId);
  const viewer = store.first(roles, { teamId, name: 'Viewer' })!;
  const foreign = store.insert(roles, { ...SOURCER, teamId: 'other', type: 'custom', status: 'draft' });
  const own = store.insert(roles, { ...SOURCER, teamId, type: 'custom', status: 'draft' });
  const attempts: [typeof owner, string, string, object | undefined, number][] = [
    [owner, 'PATCH', paths.updateRole(teamId, viewer.$id), SOURCER, 403],
    [owner, 'DELETE', paths.deleteRole(teamId, viewer.$id), undefined, 403],
    [owner, 'PATCH', paths.updateRole(teamId, foreign.$id), SOURCER, 404],
    [owner, 'GET', paths.getRoleMembers(teamId, foreign.$id), undefined, 404],
    [owner, 'POST', paths.createRole(teamId), { ...SOURCER, scopes: ['meetings.burn'] }, 400],
    [owner, 'POST', paths.createRole(teamId), { ...SOURCER, scopes: ['*'] }, 400],
    [admin, 'GET', paths.getRoles(teamId), undefined, 200],
    [admin, 'POST', paths.createRole(teamId), SOURCER, 403],
    [admin, 'PATCH', paths.updateRole(teamId, own.$id), SOURCER, 403],
    [admin, 'POST', paths.cloneRole(teamId, own.$id), undefined, 403],
    [admin, 'DELETE', paths.deleteRole(teamId, own.$id), undefined, 403],
  ];
  for (const [caller, method, path, body, status] of attempts) {
    expect(await ask(caller, method, path, body), `${method} ${path}`).toMatchObject({ status });
  }
  expect(store.find(roles, { teamId })).toHaveLength(5);
});

test('a team has no more roles, webhooks and members than can be looked at in a moment', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const { webhooks, addTeamMember } = endpoints.v1.teams;
  const webhook = { name: 'Log', url: 'https://log.example', eventTypes: ['meeting.completed'] };
  const { $id: roleId } = store.first(roles, { teamId, name: 'Viewer' })!;
  const invite = (email: string) => ({
    members: [{ name: 'Ada', email, roleId }],
    redirectUrl: 'http://localhost:3001/accept-invite',
  });
  for (const [name, most, path, last, further] of [
    ['roles', 1000, paths.createRole(teamId), SOURCER, SOURCER],
    ['webhooks', 100, webhooks.subscriptions.createSubscription(teamId), webhook, webhook],
    ['memberships', 5000, addTeamMember(teamId), invite('ada@x.example'), invite('bo@x.example')],
  ] as const) {
    store.transaction(() => {
      for (let count = store.find({ name }, { teamId }).length + 1; count < most; count++)
        store.insert({ name }, { teamId });
    });
    expect((await ask(owner, 'POST', path, last)).status, name).toBeLessThan(300);
    expect(await ask(owner, 'POST', path, further), name).toMatchObject({ code: 'team_is_full' });
  }
});
