import { expect, test } from 'vitest';
import { ALL_SCOPES, type Scope } from './scope-catalogue.ts';
import { decodeScopes, encodeScope, getImpliedScopes, hasScopeWithHierarchy } from './scopes.ts';

test('writes out the short scopes of a token and drops the others', () => {
  expect(decodeScopes(['mtg.v', 'mt:tw.e', 'stg:t.d.t', 'anl.v.a', '*'])).toEqual([
    'meetings.view',
    'meeting-types:team-wide.edit',
    'settings:team.delete_team',
    'analytics.view_all',
    '*',
  ]);
  expect(decodeScopes(['xyz.v', 'mtg.x', 'mtg', 'meetings.view', 'constructor.v'])).toEqual([]);
});

test('each right has a short form of its own', () => {
  expect(decodeScopes(ALL_SCOPES.map(encodeScope))).toEqual(ALL_SCOPES);
});

test('a stronger action grants the weaker ones of its own family and resource', () => {
  const cases: [held: string, required: Scope, granted: boolean][] = [
    ['meeting-types.delete', 'meeting-types.view', true],
    ['meeting-types.delete', 'meeting-types.edit_team', false],
    ['meeting-types.delete', 'meeting-types:team-wide.edit', false],
    ['members.delete_team', 'members.view_team', true],
    ['meetings.delete', 'meetings:private.edit', false],
    ['analytics.view_all', 'analytics.view', false],
    ['analytics.view', 'analytics.view_all', false],
    ['*', 'billing.edit', true],
  ];
  for (const [held, required, granted] of cases) {
    expect([held, required, hasScopeWithHierarchy([held], required)]).toEqual([held, required, granted]);
  }
  expect(getImpliedScopes('meetings.delete')).toEqual(['meetings.edit', 'meetings.view']);
});
