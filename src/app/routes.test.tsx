// @vitest-environment happy-dom
import { matchRoutes } from 'react-router';
import { expect, test } from 'vitest';
import { appPaths } from '../core/app-paths.ts';
import { toRoutePath } from '../core/app-routes.ts';
import { routes } from './routes.tsx';

test('every address leads to a screen', () => {
  const { settings, ...others } = appPaths;
  const lost = [...Object.values(others), ...Object.values(settings)].filter((path) => {
    const address = toRoutePath(path).replace(/:\w+/g, 'abc123');
    return matchRoutes(routes, address)?.at(-1)?.route.path === '*';
  });
  expect(lost).toEqual([]);
});
