// @vitest-environment happy-dom
import { matchRoutes } from 'react-router';
import { expect, test } from 'vitest';
import { appPaths } from '../core/app-paths.ts';
import { toRoutePath } from '../core/app-routes.ts';
import { openRoutes } from './open-routes.tsx';
import { signedInRoutes } from './routes.tsx';

test('every address leads to a screen', () => {
  const { settings, ...others } = appPaths;
  const lost = [...Object.values(others), ...Object.values(settings)].filter((path) => {
    const address = toRoutePath(path).replace(/:\w+/g, 'abc123');
    const found = matchRoutes(openRoutes, address)?.at(-1);
    const isSignedIn = found?.route.path === `${appPaths.dashboard}/*`;
    const last = isSignedIn
      ? matchRoutes(signedInRoutes, address.slice(appPaths.dashboard.length) || '/')?.at(-1)
      : found;
    return !last || last.route.path === '*';
  });
  expect(lost).toEqual([]);
});
