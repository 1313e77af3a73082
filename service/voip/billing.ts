import { kind } from '../server/store.ts';

/** A team's calling subscription; the id is the team's. */
export const voipBilling = kind<object>('voip-billing');
