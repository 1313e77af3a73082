import type { Scope } from './scope-catalogue.ts';

// A scope is "resource.action", such as "billing.view"; "*" stands for everything. Access tokens hold short forms.

type PartsOf<Name> = Name extends `${infer Resource}.${infer Action}` ? [Resource, Action] : never;

/** Short forms of all resources. */
const SHORT_RESOURCES: Record<PartsOf<Scope>[0], string> = {
  meetings: 'mtg',
  'meetings:private': 'mtg:p',
  'meeting-types': 'mt',
  'meeting-types:team-wide': 'mt:tw',
  members: 'mbr',
  branding: 'brd',
  'shareable-pages': 'pag',
  analytics: 'anl',
  integrations: 'int',
  billing: 'bil',
  'settings:member': 'stg:m',
  'settings:team': 'stg:t',
};

/** Short forms of all actions. */
const SHORT_ACTIONS: Record<PartsOf<Scope>[1], string> = {
  view: 'v',
  edit: 'e',
  delete: 'd',
  view_team: 'v.t',
  edit_team: 'e.t',
  delete_team: 'd.t',
  view_all: 'v.a',
};

const turnRound = (table: Record<string, string>): Record<string, string> =>
  Object.fromEntries(Object.entries(table).map(([name, short]) => [short, name]));

const FEATURE_ABBR_MAP = turnRound(SHORT_RESOURCES);
const ACTION_ABBR_MAP = turnRound(SHORT_ACTIONS);

/** Scopes of which each shows the integrations: the member's own, or those of the team. */
export const INTEGRATION_SCOPES: readonly Scope[] = ['integrations.view', 'integrations.view_team'];

/** Scopes of which each shows meetings: the member's own, or those of the team. */
export const MEETING_SCOPES: readonly Scope[] = ['meetings.view', 'meetings.view_team'];

/** Scopes of which each shows meeting types: the member's own, or those of the team. */
export const TYPE_SCOPES: readonly Scope[] = ['meeting-types.view', 'meeting-types.view_team'];

const ACTION_IMPLIES: Record<string, readonly string[]> = {
  delete: ['edit', 'view'],
  edit: ['view'],
  view: [],
  delete_team: ['edit_team', 'view_team'],
  edit_team: ['view_team'],
  view_team: [],
};

const ACTION_IMPLIED_BY: Record<string, readonly string[]> = {
  delete: [],
  edit: ['delete'],
  view: ['edit', 'delete'],
  delete_team: [],
  edit_team: ['delete_team'],
  view_team: ['edit_team', 'delete_team'],
};

function lookUp<Value>(table: Record<string, Value>, key: string): Value | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** Short form of a scope for the access token. */
export function encodeScope(scope: Scope): string {
  if (scope === '*') return scope;
  const [resource, action] = scope.split('.') as PartsOf<Scope>;
  return `${SHORT_RESOURCES[resource]}.${SHORT_ACTIONS[action]}`;
}

/** Writes out a scope from the short form in the access token; null for an unknown one. */
function decodeScope(short: string): string | null {
  if (short === '*') return '*';
  const point = short.indexOf('.');
  if (point < 0) return null;
  const resource = lookUp(FEATURE_ABBR_MAP, short.slice(0, point));
  const action = lookUp(ACTION_ABBR_MAP, short.slice(point + 1));
  return resource && action ? `${resource}.${action}` : null;
}

export function decodeScopes(short: readonly string[]): string[] {
  return short.map(decodeScope).filter((scope) => scope !== null);
}

export function parseScope(scope: string): { resource: string; action: string } | null {
  const point = scope.lastIndexOf('.');
  return point < 0 ? null : { resource: scope.slice(0, point), action: scope.slice(point + 1) };
}

export function getImpliedScopes(scope: string): string[] {
  const parsed = parseScope(scope);
  if (!parsed) return [];
  return (lookUp(ACTION_IMPLIES, parsed.action) ?? []).map((action) => `${parsed.resource}.${action}`);
}

export function getImplyingActions(action: string): readonly string[] {
  return lookUp(ACTION_IMPLIED_BY, action) ?? [];
}

/** Whether the held scopes grant the required one, directly or through a stronger action on its resource. */
export function hasScopeWithHierarchy(held: readonly string[], required: Scope): boolean {
  if (held.includes('*') || held.includes(required)) return true;
  const parsed = parseScope(required);
  if (!parsed) return false;
  return getImplyingActions(parsed.action).some((action) => held.includes(`${parsed.resource}.${action}`));
}
