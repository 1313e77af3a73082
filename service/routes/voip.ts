import { paths } from '../../src/core/api/paths.ts';
import { get, may, type Route } from '../routing.ts';
import { kind } from '../store.ts';

/** A team's calling subscription; the id is the team's. */
export const voipBilling = kind<object>('voip-billing');

export const voipRoutes: Route[] = [
  get(
    paths.v1.teams.billing.voip,
    may('billing.view'),
    ({ store, params }) => store.get(voipBilling, params.teamId) ?? null,
  ),
];
