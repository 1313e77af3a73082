import type { Scope } from '../../src/core/scope-catalogue.ts';

/** The roles that every team has from the start. A right stands for all that it implies, "*" for every one. */
export const PREDEFINED_ROLES = {
  Owner: {
    description: 'Everything, roles and billing included. A team always has an owner.',
    scopes: ['*'],
  },
  Admin: {
    description: 'Runs the team: its members, meetings and settings.',
    scopes: [
      'meetings.delete',
      'meetings.delete_team',
      'meetings:private.edit',
      'members.delete_team',
      'meeting-types.delete',
      'meeting-types.delete_team',
      'meeting-types:team-wide.edit',
      'branding.edit_team',
      'analytics.view',
      'analytics.view_all',
      'shareable-pages.delete',
      'shareable-pages.delete_team',
      'integrations.edit',
      'integrations.edit_team',
      'settings:member.edit',
      'settings:team.edit',
      'billing.edit',
    ],
  },
  Contributor: {
    description: 'Holds meetings and sees those of the team.',
    scopes: [
      'meetings.delete',
      'meetings.view_team',
      'meetings:private.edit',
      'members.view_team',
      'meeting-types.delete',
      'meeting-types.view_team',
      'branding.view_team',
      'analytics.view',
      'shareable-pages.delete',
      'shareable-pages.view_team',
      'integrations.edit',
      'integrations.view_team',
      'settings:member.edit',
      'settings:team.view',
    ],
  },
  Viewer: {
    description: 'Sees the team’s work, and changes only the records of people.',
    scopes: [
      'meetings.view',
      'meetings.view_team',
      'members.view_team',
      'meeting-types.view',
      'meeting-types.view_team',
      'branding.view_team',
      'analytics.view',
      'shareable-pages.view',
      'shareable-pages.view_team',
      'integrations.view',
      'settings:member.view',
    ],
  },
} as const satisfies Record<string, { description: string; scopes: readonly Scope[] }>;

export type RoleName = keyof typeof PREDEFINED_ROLES;
