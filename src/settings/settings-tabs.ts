import type { ComponentType } from 'react';
import type { appPaths } from '../core/app-paths.ts';
import { lazyPage } from '../core/page-loading.ts';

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
  /** Its address's name in the table of addresses. */
  name: SettingsTabName;
  label: string;
  /** What the member's role must grant; "*" is granted to owners alone. Without it every member sees the tab. */
  scope?: string;
  /** The tab's own part of the page, loaded when it is first opened. */
  panel: ComponentType;
  /** The tab below which this one stands in the list, as long as it is open. */
  parent?: SettingsTabName;
  /** The entry of the navigation state by which a link hands over a better label. */
  labelState?: string;
  /** Listed only while this key of the local storage holds true. */
  flag?: string;
  /** A placeholder keeps its place in the list while the membership is being read. */
  hasPlaceholder?: boolean;
}

/** The settings page by its tabs. List, drawer, addresses and access follow from this table. */
export const SETTINGS_TABS: readonly SettingsTab[] = [
  { name: 'general', label: 'General', scope: 'settings:member.view', panel: GeneralTab },
  {
    name: 'teamMembers',
    label: 'Team Members',
    scope: 'members.view_team',
    hasPlaceholder: true,
    panel: TeamMembersTab,
  },
  { name: 'roles', label: 'Roles', scope: '*', panel: RolesTab },
  {
    name: 'integrations',
    label: 'Integrations',
    scope: 'integrations.view',
    panel: lazyPage(() => import('../integrations/integrations-tab.tsx'), 'IntegrationsTab'),
  },
  {
    name: 'meetingTypes',
    label: 'Meeting Types',
    panel: lazyPage(() => import('../meeting-types/list/meeting-types-tab.tsx'), 'MeetingTypesTab'),
  },
  {
    name: 'documentBranding',
    label: 'Document Branding',
    scope: 'branding.view_team',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../branding/document-branding.tsx'), 'DocumentBranding'),
  },
  {
    name: 'notifications',
    label: 'Notifications',
    panel: lazyPage(() => import('../preferences/notifications-tab.tsx'), 'NotificationsTab'),
  },
  {
    name: 'voip',
    label: 'Assign Phone Numbers',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/numbers/phone-numbers-tab.tsx'), 'VoIPTab'),
  },
  {
    name: 'packages',
    label: 'VoIP Calling Packages',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/packages/packages-tab.tsx'), 'PackagesTab'),
  },
  {
    name: 'billing',
    label: 'Billing',
    scope: 'billing.view',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../voip/billing/billing-tab.tsx'), 'BillingTab'),
  },
  {
    name: 'webhooks',
    label: 'Webhooks',
    scope: '*',
    hasPlaceholder: true,
    panel: lazyPage(() => import('../webhooks/webhooks-tab.tsx'), 'WebhooksTab'),
  },
  {
    name: 'integration',
    label: 'Integration Detail',
    scope: 'integrations.view',
    parent: 'integrations',
    labelState: 'integrationDisplayName',
    panel: lazyPage(
      () => import('../integrations/integration-item-details-tab.tsx'),
      'IntegrationItemDetailsTab',
    ),
  },
  {
    name: 'webhook',
    label: 'Webhook Detail',
    scope: '*',
    parent: 'webhooks',
    labelState: 'subscriptionName',
    panel: lazyPage(() => import('../webhooks/webhook-detail-tab.tsx'), 'WebhookDetailTab'),
  },
  {
    name: 'configurePersonRecords',
    label: 'Manage Person Fields',
    scope: '*',
    flag: 'showPersonRecords',
    panel: ManagePersonFieldsTab,
  },
  {
    name: 'customDictionary',
    label: 'Vocabulary & Custom Spellings',
    parent: 'general',
    panel: lazyPage(() => import('../vocabulary/custom-dictionary-tab.tsx'), 'CustomDictionaryTab'),
  },
  {
    name: 'teamDefaults',
    label: 'Team Defaults',
    scope: 'settings:team.view',
    parent: 'general',
    panel: lazyPage(() => import('../preferences/team-defaults-tab.tsx'), 'TeamDefaults'),
  },
  {
    name: 'role',
    label: 'Edit Role',
    scope: '*',
    parent: 'roles',
    labelState: 'roleName',
    panel: EditRolePage,
  },
  {
    name: 'roleMembers',
    label: 'Edit Role',
    scope: '*',
    parent: 'roles',
    labelState: 'roleName',
    panel: RoleMembersPage,
  },
];

type HasScope = (scope: string) => boolean;

export const mayOpen = ({ scope }: SettingsTab, hasScope: HasScope) => !scope || hasScope(scope);

/** Where a member lands who may not see the page's first tab. */
export function firstOpenTab(hasScope: HasScope): SettingsTab {
  return SETTINGS_TABS.find((tab) => !tab.flag && mayOpen(tab, hasScope))!;
}
