import { html } from 'hono/html';
import { formatCurrency } from '../../src/ui/numbers.ts';
import { ownAddress, ownPage } from '../server/own-pages.ts';
import { teams } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, TeamContext } from '../server/routing.ts';
import { kind } from '../server/store.ts';
import { billingOf } from './billing.ts';

/** Visits to the portal; each has an address that is good for an hour. */
const visits = kind<{ teamId: string }>('billing-portal-visits');

const LONGEST_VISIT_MS = 60 * 60_000;

export const PORTAL_PATH = '/billing-portal/{visitId}';

export function openPortal({ store, params: { teamId }, settings }: TeamContext): string {
  const { $id } = store.insert(visits, { teamId });
  return ownAddress(settings, PORTAL_PATH.replace('{visitId}', $id));
}

/** Page of the payment company, where a team would manage its cards and invoices. */
export function showPortal({ store, params }: Context<typeof PORTAL_PATH>): Promise<Response> {
  const visit = store.get(visits, params.visitId);
  if (!visit || Date.now() - Date.parse(visit.$createdAt) > LONGEST_VISIT_MS) {
    throw new Refusal(404, 'visit_over', 'This page is no longer open. Please open it again from Noterra.');
  }
  const billing = billingOf(store, visit.teamId);
  const items = [
    ...(billing?.callingPackages ?? []).map((one) => ({ ...one, name: one.productName })),
    ...(billing?.voipNumbers ?? []).map((one) => ({
      ...one,
      name: `Phone numbers, ${one.region}, ${one.numberType}`,
    })),
  ].map(({ name, licenseCount, pricePerUnit }) => ({
    name,
    licenseCount,
    cost: licenseCount * +pricePerUnit,
  }));
  const total = items.reduce((sum, { cost }) => sum + cost, 0);
  return ownPage(
    'Billing',
    html`<h2>Billing of ${store.get(teams, visit.teamId)?.name}</h2>
      <p>Payment cards and invoices are managed here. On this machine nothing is paid.</p>
      <table>
        <tr><th>Each month</th><th>Number</th><th>Cost</th></tr>
        ${items.map(
          ({ name, licenseCount, cost }) =>
            html`<tr><td>${name}</td><td>${licenseCount}</td><td>${formatCurrency(cost)}</td></tr>`,
        )}
        <tr><th>Total</th><th></th><th>${formatCurrency(total)}</th></tr>
      </table>`,
  );
}
