import { appPaths } from './app-paths.ts';
import { toPathBuilders } from './path-builders.ts';

/** The screens' addresses for links: `appRoutes.profile`, `appRoutes.meeting(teamId, meetingId)`. */
export const appRoutes = toPathBuilders(appPaths);

/** A path of the table as React Router writes it. */
export function toRoutePath(path: string): string {
  return path.replace(/\?.*/, '').replace(/\{(\w+)\}/g, ':$1');
}

const withAnyId = (path: string) => toRoutePath(path).replace(/:\w+/g, '[A-Za-z0-9]+');

/** Matches the addresses of these screens, and whatever lies below them. */
export function anyOf(...paths: string[]): RegExp {
  return new RegExp(paths.map(withAnyId).join('|'));
}

/** Matches the addresses of one screen alone. */
export function exactly(path: string): RegExp {
  return new RegExp(`^${withAnyId(path)}$`);
}
