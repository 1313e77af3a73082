import { expect, test } from 'vitest';
import { object } from 'yup';
import { ALL_SCOPES } from '../core/scope-catalogue.ts';
import { searchMembers, sortMembers } from './find-members.ts';
import { inviteeListRules } from './invitee-rules.ts';
import { buildScopeDefaults, scopeRecordToArray } from './roles/scope-record.ts';
import { getMemberRoleLabel, type Role } from './roles.ts';
import type { TeamMember } from './team-members.ts';

const member = (name: string, email: string, day = 1): TeamMember => ({
  accountId: email,
  name,
  email,
  roleId: 'role',
  inactive: false,
  $createdAt: `2025-01-0${day}T00:00:00.000Z`,
});
const team = [
  member('Émile', 'emile@a.example', 3),
  member('alice', 'one@a.example', 1),
  member('Zoe', 'natalie@a.example', 2),
  member('Zoe', 'second@a.example', 2),
];
const names = (members: readonly TeamMember[]) => members.map(({ email }) => email.split('@')[0]);

test('members are found by name and address, and keep their order where they are equal', () => {
  expect(names(searchMembers(team, '  ALI '))).toEqual(['one', 'natalie']);
  expect(names(searchMembers(team, 'EMILE'))).toEqual(['emile']);
  expect(searchMembers(team, '  ')).toEqual(team);
  expect(names(sortMembers(team, 'nameAsc'))).toEqual(['one', 'emile', 'natalie', 'second']);
  expect(names(sortMembers(team, 'nameDesc'))).toEqual(['natalie', 'second', 'emile', 'one']);
  expect(names(sortMembers(team, 'dateDesc'))).toEqual(['emile', 'natalie', 'second', 'one']);
});

test('a role becomes switches and a list again, without what it only implies', () => {
  const list = ['meetings.delete', 'meetings:private.edit', 'billing.view'];
  expect(scopeRecordToArray(buildScopeDefaults([...list, 'unknown.view'].reverse()))).toEqual(list);
  expect(scopeRecordToArray(buildScopeDefaults(['*']))).toEqual(ALL_SCOPES);
});

test('a member whose role is not known counts as a contributor', () => {
  const roles = [{ $id: 'a', name: 'Admin' }] as Role[];
  expect([getMemberRoleLabel('a', roles), getMemberRoleLabel('b', roles)]).toEqual(['Admin', 'Contributor']);
});

test('people are invited once, and not when they are on the team; empty rows do not count', async () => {
  const rules = object({ invitees: inviteeListRules(team) });
  const check = (...rows: [name: string, email: string][]) =>
    rules.validate({ invitees: rows.map(([name, email], id) => ({ id: String(id), name, email })) }).then(
      () => 'fine',
      ({ path, message }) => `${path}: ${message}`,
    );
  expect(await check(['', ''], ['New', 'new@a.example'], ['', ' '])).toBe('fine');
  expect(await check(['New', 'ONE@a.example'])).toBe(
    'invitees[0].email: This person is already on your team!',
  );
  expect(await check([' ', 'new@a.example'])).toBe('invitees[0].name: Member name is required');
  expect(await check(['New', ''])).toBe('invitees[0].email: Member email address is required');
  expect(await check(['New', 'new@a.example'], ['', ''], ['Other', 'New@a.example'])).toBe(
    'invitees[2].email: This person is already on the list',
  );
});
