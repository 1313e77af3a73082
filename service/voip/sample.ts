/*
 * Fills a team with example phone data by writing straight to the store. Numbers, packages and
 * filings come from fixed lists, the contract from a single record, and all of them carry the same
 * teamId. Numbers and packages get rising creation times, while filings are made first and then
 * moved to their state. The order of the colleagues decides who holds which number and seat.
 */
import { subDays } from 'date-fns/subDays';
import { callerIds } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { contracts } from './billing.ts';
import { callingPackages } from './calling-packages.ts';
import { filings, makeFiling } from './filings.ts';

/** Creation times in the order of the list, since screens sort by them. */
const madeAt = (index: number) => ({ $createdAt: subDays(new Date(), 400 - index).toISOString() });

/** Adds the team's numbers, packages, contract and filings. */
export function addSampleVoip(store: Store, { teamId, accountId }: Member, colleagues: Member[]): void {
  // With fewer than three colleagues the missing ones become null, so their numbers stay
  // unassigned.
  const [marcus = null, priya = null, tom = null] = colleagues.map((colleague) => colleague.accountId);
  const numbers = [
    { value: '+12125550107', accountId: marcus },
    { value: '+14155550114', accountId: priya },
    { value: '+13125550121', accountId: tom, scope: 'forwarded' as const },
    { value: '+447700900107' },
    { value: '+12065550128' },
  ];
  for (const [index, number] of numbers.entries()) {
    // The entry is spread after the defaults, so its own accountId or scope wins: the third number
    // ends up forwarded, the fourth keeps null and account.
    store.insert(callerIds, {
      teamId,
      accountId: null,
      type: 'native',
      scope: 'account',
      ...number,
      ...madeAt(index),
    });
  }

  // A seat takes undefined rather than null when there is no colleague to fill it.
  const seatOf = (id: string | null) => ({ scope: 'member' as const, accountId: id ?? undefined });
  const active = { teamId, status: 'ACTIVE' as const, isCurrent: true };
  const packages = [
    {
      ...active,
      subscriptionName: 'Inbound Calls',
      totalLicenseCount: 1,
      price: 19,
      assignments: [{ scope: 'team' as const }],
    },
    {
      ...active,
      subscriptionName: 'US & Canada Unlimited',
      totalLicenseCount: 5,
      price: 15,
      assignments: [seatOf(accountId), seatOf(marcus)],
    },
    {
      ...active,
      subscriptionName: 'UK & Ireland Unlimited',
      totalLicenseCount: 2,
      price: 18,
      assignments: [seatOf(priya), seatOf(tom)],
    },
    {
      ...active,
      status: 'CANCELED' as const,
      isCurrent: false,
      subscriptionName: 'US Starter',
      totalLicenseCount: 3,
      price: 9,
      assignments: [],
    },
  ];
  for (const [index, one] of packages.entries()) {
    store.insert(callingPackages, { ...one, ...madeAt(index) });
  }
  store.insert(contracts, {
    $id: teamId,
    since: subDays(new Date(), 500).toISOString(),
    frequency: 'YEAR',
    credit: 50,
    deskPhones: 32.4,
  });

  const bundles = [
    { countryCode: 'GB', numberType: 'mobile', status: 'submitted', submittedAt: 0 },
    { countryCode: 'DE', numberType: 'local', status: 'rejected' },
    { countryCode: 'FR', numberType: 'local', status: 'draft' },
  ] as const;
  for (const { countryCode, numberType, ...state } of bundles) {
    // These fields identify the filing; what is left in state, such as the status, is written over
    // the new record.
    const about = { teamId, about: 'bundle', countryCode, numberType, endUserType: 'business' } as const;
    store.update(filings, makeFiling(store, about).$id, state);
  }
}
