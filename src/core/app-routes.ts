import { appPaths } from './app-paths.ts';
import { toPathBuilders } from './path-builders.ts';

/** Addresses of the screens for links: `appRoutes.profile`, `appRoutes.meeting(teamId, meetingId)`. */
export const appRoutes = toPathBuilders(appPaths);

/** Path of the table in React Router's form. */
export function toRoutePath(path: string): string {
  return path.replace(/\?.*/, '').replace(/\{(\w+)\}/g, ':$1');
}

const withAnyId = (path: string) => toRoutePath(path).replace(/:\w+/g, '[A-Za-z0-9]+');

/** Pattern for the addresses of these screens, and of all below them. */
export function anyOf(...paths: string[]): RegExp {
  return new RegExp(paths.map(withAnyId).join('|'));
}

/** Pattern for the addresses of one screen alone. */
export function exactly(path: string): RegExp {
  return new RegExp(`^${withAnyId(path)}$`);
}
