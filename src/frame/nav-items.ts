import type { IconName } from '../ui/app-icon.tsx';

export interface NavItemConfig {
  title?: string;
  /** The item is active where the screen's path matches. */
  match: RegExp;
  action: string;
  ariaLabel: string;
  icon?: IconName;
  onMouseEnter?: () => void;
}

export function getNavItems(teamId: string, prefetchSettings: () => void): NavItemConfig[] {
  const team = `/app/teams/${teamId}`;
  return [
    { title: 'Meetings', match: /\/app$/, action: '/app', ariaLabel: 'meetings' },
    { title: 'Calls', match: /\/app\/calls$/, action: '/app/calls', ariaLabel: 'calls' },
    { title: 'People', match: /\/app\/teams\/.*\/people$/, action: `${team}/people`, ariaLabel: 'People' },
    {
      title: 'Analytics',
      match: /\/app\/teams\/.*\/analytics$/,
      action: `${team}/analytics`,
      ariaLabel: 'analytics',
    },
    {
      match: /\/app\/teams\/.*\/settings/,
      action: `${team}/settings`,
      ariaLabel: 'settings',
      icon: 'mdi:settings-outline',
      onMouseEnter: prefetchSettings,
    },
  ];
}

/** How many items move to the overflow menu in a window of this width. */
export function countOverflow(windowWidth: number): number {
  if (windowWidth < 435) return 3;
  return windowWidth < 520 ? 2 : 0;
}
