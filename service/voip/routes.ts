import { paths } from '../../src/core/api/paths.ts';
import { type Call, get, may, type Route } from '../server/routing.ts';
import { voipBilling } from './billing.ts';

const { billing } = paths.v1.teams;

const readBilling = ({ store, params }: Call<typeof billing.voip>) =>
  store.get(voipBilling, params.teamId) ?? null;

export const voipRoutes: Route[] = [get(billing.voip, may('billing.view'), readBilling)];
