import type { ComponentType } from 'react';
import type { appPaths } from '../core/app-paths.ts';
import { lazyPage } from '../core/page-loading.ts';
import type { Scope } from '../core/scope-catalogue.ts';
import { INTEGRATION_SCOPES, TYPE_SCOPES } from '../core/scopes.ts';

const GeneralTab = lazyPage(() => import('./general-tab.tsx'), 'GeneralTab');
const TeamMembersTab = lazyPage(() => import('../members/team-members-tab.tsx'), 'TeamMembersTab');
const RolesTab = lazyPage(() => import('../members/roles/roles-tab.tsx'), 'RolesTab');
const EditRolePage = lazyPage(() => import('../members/roles/edit-role-page.tsx'), 'EditRolePage');
const RoleMembersPage = lazyPage(() => import('../members/roles/role-members-page.tsx'), 'RoleMembersPage');
const ManagePersonFieldsTab = lazyPage(
  () => import('../people/fields/manage-person-fields-tab.tsx'),
  'ManagePersonFieldsTab',
);

export type SettingsTabName = Exclude<keyof typeof appPaths.settings, 'start'>;

export interface SettingsTab {
  /** Key of the tab's address in `appPaths.settings`. */
  name: SettingsTabName;
  label: string;
  /** Scope that opens the tab, or a list of which one is enough; only owners have "*". Without it, everybody sees the tab. */
  scope?: Scope | readonly Scope[];
  /** Scopes of which one is needed to see something on a tab that everybody has. */
  contentScope?: readonly Scope[];
  /** Content of the tab, loaded when it is first opened. */
  panel: ComponentType;
  /** The tab below which this one is listed while it is open. */
  parent?: SettingsTabName;
  /** Key in the navigation state under which a link passes a better label. */
  labelState?: string;
  /** Key in the local storage that must be true for the tab to be listed. */
  flag?: string;
  /** Whether a placeholder keeps the tab's place in the list while permissions are loading. */
  hasPlaceholder?: boolean;
}

/** All tabs of the settings page, in their order. List, drawer, addresses and access are made from this table. */
const TABS: Record<SettingsTabName, Omit<SettingsTab, 'name'>> = {
  general: { label: 'General', scope: 'settings:member.view', panel: GeneralTab },
  teamMembers: {
    label: 'Team Members',
    scope: 'members.view_team',
    hasPlaceholder: true,
    panel: TeamMembersTab,
  },
  roles: { label: 'Roles', scope: '*', panel: RolesTab },
  integrations: {
    label: 'Integrations',
    scope: INTEGRATION_SCOPES,
    panel: lazyPage(() => import('../integrations/integrations-tab.tsx'), 'IntegrationsTab'),
  },
  meetingTypes: {
    label: 'Meeting Types',
    contentScope: TYPE_SCOPES,
    panel: lazyPage(() => import('../meeting-types/list/meeting-types-tab.tsx'), 'MeetingTypesTab'),
  },
  documentBranding: {
    label: 'Document Branding',
    scope: 'branding.view_team',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../branding/document-branding.tsx'), 'DocumentBranding'),
  },
  notifications: {
    label: 'Notifications',
    panel: lazyPage(() => import('../preferences/notifications-tab.tsx'), 'NotificationsTab'),
  },
  voip: {
    label: 'Assign Phone Numbers',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/numbers/phone-numbers-tab.tsx'), 'VoIPTab'),
  },
  packages: {
    label: 'VoIP Calling Packages',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/packages/packages-tab.tsx'), 'PackagesTab'),
  },
  billing: {
    label: 'Billing',
    scope: 'billing.view',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/billing/billing-tab.tsx'), 'BillingTab'),
  },
  webhooks: {
    label: 'Webhooks',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../webhooks/webhooks-tab.tsx'), 'WebhooksTab'),
  },
  integration: {
    label: 'Integration Detail',
    scope: INTEGRATION_SCOPES,
    parent: 'integrations',
    labelState: 'integrationDisplayName',
    panel: lazyPage(
      () => import('../integrations/integration-item-details-tab.tsx'),
      'IntegrationItemDetailsTab',
    ),
  },
  webhook: {
    label: 'Webhook Detail',
    scope: '*',
    parent: 'webhooks',
    labelState: 'subscriptionName',
    panel: lazyPage(() => import('../webhooks/webhook-detail-tab.tsx'), 'WebhookDetailTab'),
  },
  configurePersonRecords: {
    label: 'Manage Person Fields',
    scope: '*',
    flag: 'showPersonRecords',
    panel: ManagePersonFieldsTab,
  },
  customDictionary: {
    label: 'Vocabulary & Custom Spellings',
    parent: 'general',
    panel: lazyPage(() => import('../vocabulary/custom-dictionary-tab.tsx'), 'CustomDictionaryTab'),
  },
  teamDefaults: {
    label: 'Team Defaults',
    scope: 'settings:team.view',
    parent: 'general',
    panel: lazyPage(() => import('../preferences/team-defaults-tab.tsx'), 'TeamDefaults'),
  },
  role: {
    label: 'Edit Role',
    scope: '*',
    parent: 'roles',
    labelState: 'roleName',
    panel: EditRolePage,
  },
  roleMembers: {
    label: 'Edit Role',
    scope: '*',
    parent: 'roles',
    labelState: 'roleName',
    panel: RoleMembersPage,
  },
};

export const SETTINGS_TABS: readonly SettingsTab[] = Object.entries(TABS).map(([name, tab]) => ({
  name: name as SettingsTabName,
  ...tab,
}));

type HasScope = (scope: Scope) => boolean;

const hasOneOf = (hasScope: HasScope, scope: SettingsTab['scope']) =>
  !scope || [scope].flat().some((one) => hasScope(one));

export const mayOpen = ({ scope }: SettingsTab, hasScope: HasScope) => hasOneOf(hasScope, scope);

/** The tab that opens for a member who may not see "General": the first one that shows them something. */
export const firstOpenTab = (hasScope: HasScope): SettingsTab =>
  SETTINGS_TABS.find((tab) => !tab.flag && mayOpen(tab, hasScope) && hasOneOf(hasScope, tab.contentScope))!;
