import { paths } from '../../src/core/api/paths.ts';
import { get, may } from '../server/routing.ts';
import { readAnalytics } from './analytics.ts';

export const analyticsRoutes = [
  get(paths.v1.teams.analytics.getAnalytics, may('analytics.view'), readAnalytics),
];
