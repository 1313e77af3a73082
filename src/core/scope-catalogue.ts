export interface ScopeDefinition {
  scope: string;
  label: string;
}

export interface ScopeCategory {
  key: string;
  label: string;
  description: string;
  scopes: readonly ScopeDefinition[];
}

/** All rights that a role can grant, in the order in which roles store and show them. */
export const SCOPE_CATEGORIES = [
  {
    key: 'meetings',
    label: 'Meetings',
    description:
      'Manage access to meetings, including viewing, creating, editing, and managing recordings and notes.',
    scopes: [
      { scope: 'meetings.view', label: 'View their own Meeting' },
      { scope: 'meetings.edit', label: 'Edit their own Meeting' },
      { scope: 'meetings.delete', label: 'Delete their own Meeting' },
      { scope: 'meetings.view_team', label: 'View Team Meetings' },
      { scope: 'meetings.edit_team', label: 'Edit Team Meetings' },
      { scope: 'meetings.delete_team', label: 'Delete Team Meetings' },
      { scope: 'meetings:private.edit', label: 'Make Meetings Private' },
    ],
  },
  {
    key: 'members',
    label: 'Members',
    description: 'Manage who can view, invite, edit, or remove team members and adjust roles.',
    scopes: [
      { scope: 'members.view_team', label: 'View Team Members' },
      { scope: 'members.edit_team', label: 'Edit Other Team Member Accounts' },
      { scope: 'members.delete_team', label: 'Remove Other Team Member Accounts' },
    ],
  },
  {
    key: 'meeting-types',
    label: 'Meeting Types',
    description: 'Control access to meeting type templates and configurations.',
    scopes: [
      { scope: 'meeting-types.view', label: 'View their own Meeting Types' },
      { scope: 'meeting-types.edit', label: 'Edit their own Meeting Types' },
      { scope: 'meeting-types.delete', label: 'Delete their own Meeting Types' },
      { scope: 'meeting-types.view_team', label: 'View Team Meeting Types' },
      { scope: 'meeting-types.edit_team', label: 'Edit Team Meeting Types' },
      { scope: 'meeting-types.delete_team', label: 'Delete Team Meeting Types' },
      { scope: 'meeting-types:team-wide.edit', label: 'Convert Personal to Team-Wide Meeting Types' },
    ],
  },
  {
    key: 'branding',
    label: 'Document Branding',
    description: 'Manage document branding and appearance settings.',
    scopes: [
      { scope: 'branding.view_team', label: 'View Team Branding' },
      { scope: 'branding.edit_team', label: 'Edit Team Branding' },
    ],
  },
  {
    key: 'analytics',
    label: 'Analytics',
    description: 'Access analytics and reporting data.',
    scopes: [
      { scope: 'analytics.view', label: 'View their own Analytics' },
      { scope: 'analytics.view_all', label: 'View all Analytics' },
    ],
  },
  {
    key: 'shareable-pages',
    label: 'Submittals',
    description: 'Manage submittal creation and access.',
    scopes: [
      { scope: 'shareable-pages.view', label: 'View their own Submittals' },
      { scope: 'shareable-pages.edit', label: 'Edit their own Submittals' },
      { scope: 'shareable-pages.delete', label: 'Delete their own Submittals' },
      { scope: 'shareable-pages.view_team', label: 'View Team Submittals' },
      { scope: 'shareable-pages.edit_team', label: 'Edit Team Submittals' },
      { scope: 'shareable-pages.delete_team', label: 'Delete Team Submittals' },
    ],
  },
  {
    key: 'integrations',
    label: 'Integrations',
    description: 'Manage third-party integrations and connections.',
    scopes: [
      { scope: 'integrations.view', label: 'View Integrations' },
      { scope: 'integrations.edit', label: 'Edit Integrations' },
      { scope: 'integrations.view_team', label: 'View Team Integrations' },
      { scope: 'integrations.edit_team', label: 'Edit Team Integrations' },
    ],
  },
  {
    key: 'settings:member',
    label: 'Member Settings',
    description: 'Control access to settings that can be configured individually per member.',
    scopes: [
      { scope: 'settings:member.view', label: 'View Member Settings' },
      { scope: 'settings:member.edit', label: 'Edit Member Settings' },
    ],
  },
  {
    key: 'settings:team',
    label: 'Team Settings',
    description: 'Control access to settings that apply across the entire team.',
    scopes: [
      { scope: 'settings:team.view', label: 'View Team Settings' },
      { scope: 'settings:team.edit', label: 'Edit Team Settings' },
    ],
  },
  {
    key: 'billing',
    label: 'Billing',
    description: 'Manage billing, subscriptions, and payment information.',
    scopes: [
      { scope: 'billing.view', label: 'View Billing' },
      { scope: 'billing.edit', label: 'Edit Billing' },
    ],
  },
] as const satisfies readonly ScopeCategory[];

/** A right, as roles grant it and routes and screens ask for it. "*" stands for everything. */
export type Scope = (typeof SCOPE_CATEGORIES)[number]['scopes'][number]['scope'] | '*';

export const ALL_SCOPES = SCOPE_CATEGORIES.flatMap(({ scopes }) => scopes.map(({ scope }) => scope));
