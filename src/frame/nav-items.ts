import { appPaths } from '../core/app-paths.ts';
import { anyOf, appRoutes, exactly } from '../core/app-routes.ts';
import type { IconName } from '../ui/app-icon.tsx';

export interface NavItemConfig {
  title?: string;
  /** Paths of the screens on which the item is active. */
  match: RegExp;
  action: string;
  ariaLabel: string;
  icon?: IconName;
  onMouseEnter?: () => void;
}

export function getNavItems(teamId: string, prefetchSettings: () => void): NavItemConfig[] {
  return [
    {
      title: 'Meetings',
      match: exactly(appPaths.dashboard),
      action: appRoutes.dashboard,
      ariaLabel: 'meetings',
    },
    { title: 'Calls', match: exactly(appPaths.calls), action: appRoutes.calls, ariaLabel: 'calls' },
    {
      title: 'People',
      match: exactly(appPaths.people),
      action: appRoutes.people(teamId),
      ariaLabel: 'People',
    },
    {
      title: 'Analytics',
      match: exactly(appPaths.analytics),
      action: appRoutes.analytics(teamId),
      ariaLabel: 'analytics',
    },
    {
      match: anyOf(appPaths.settings.start),
      action: appRoutes.settings.start(teamId),
      ariaLabel: 'settings',
      icon: 'mdi:settings-outline',
      onMouseEnter: prefetchSettings,
    },
  ];
}

/** Number of items that move to the overflow menu in a window of this width. */
export function countOverflow(windowWidth: number): number {
  if (windowWidth < 435) return 3;
  return windowWidth < 520 ? 2 : 0;
}
