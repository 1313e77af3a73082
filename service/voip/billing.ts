import { addMonths } from 'date-fns/addMonths';
import { differenceInMonths } from 'date-fns/differenceInMonths';
import { startOfMonth } from 'date-fns/startOfMonth';
import type { Recurring, VoipBillingDetail, VoipNumberLicense } from '../../src/voip/billing.ts';
import { nameOfRegion } from '../server/region-names.ts';
import type { TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { phoneCallList } from '../telephony/phone-calls.ts';
import { callingPackages, paidTimes } from './calling-packages.ts';
import { findOffer } from './offers.ts';
import { numbersOf } from './phone-numbers.ts';

/** Contract of a team; the id is the team's. A team without one pays its numbers month by month. */
interface Contract {
  since: string;
  frequency: 'MONTH' | 'YEAR';
  /** Credit that is included each month, in dollars. */
  credit: number;
  /** Part of the credit that the team's desk phones use each month. */
  deskPhones: number;
}

export const contracts = kind<Contract>('voip-billing');

const MONTHS = { MONTH: 1, YEAR: 12 };
const PRICES = { mobile: 5, local: 2.5 };
const PRICE_OF_MINUTE = 0.02;

const monthly = (licenseCount: number, price: number): Recurring => ({
  licenseCount,
  pricePerUnit: price.toFixed(2),
  currency: 'USD',
  billingTermFrequency: 'MONTH',
  billingTermCount: 1,
});

function licensesOf(numbers: { value: string }[]): VoipNumberLicense[] {
  const kinds = numbers.map(({ value }) => {
    const { countryCode = 'US', type = 'local' } = findOffer(value) ?? {};
    return { countryCode, numberType: type };
  });
  const groups = Object.groupBy(kinds, ({ countryCode, numberType }) => `${countryCode} ${numberType}`);
  return Object.values(groups).map((group) => {
    const { countryCode, numberType } = group![0]!;
    return {
      countryCode,
      region: nameOfRegion(countryCode),
      numberType,
      ...monthly(group!.length, PRICES[numberType]),
    };
  });
}

/** Cost of this month's calls by members who had no package then. */
function costOfCalls(store: Store, teamId: string): number {
  const seats = store.find(callingPackages, { teamId, status: 'ACTIVE' }).flatMap(paidTimes);
  const [sum] = store.query<{ minutes: number }>(
    `WITH paid AS MATERIALIZED (
      SELECT value ->> 'accountId' AS accountId, value ->> 'since' AS since, value ->> 'until' AS until
      FROM json_each(?)
    )
    SELECT total(ceil(callDuration / 60.0)) AS minutes FROM ${phoneCallList.table} AS call
    WHERE teamId = ? AND callTimestamp >= ? AND callDirection = 'outbound' AND NOT EXISTS (
      SELECT 1 FROM paid WHERE paid.accountId = call.accountId
        AND callTimestamp >= ifnull(since, '') AND (until IS NULL OR callTimestamp < until)
    )`,
    ...[JSON.stringify(seats), teamId, startOfMonth(new Date()).toISOString()],
  );
  return (sum?.minutes ?? 0) * PRICE_OF_MINUTE;
}

function renewalOf({ since, frequency }: Contract): string {
  const terms = Math.floor(differenceInMonths(new Date(), since) / MONTHS[frequency]);
  return addMonths(since, (terms + 1) * MONTHS[frequency]).toISOString();
}

export function billingOf(store: Store, teamId: string): VoipBillingDetail | null {
  const numbers = numbersOf(store, teamId);
  const [firstNumber] = numbers;
  const contract: Contract | undefined =
    store.get(contracts, teamId) ??
    (firstNumber && { since: firstNumber.$createdAt, frequency: 'MONTH', credit: 10, deskPhones: 0 });
  if (!contract) return null;
  const used = contract.deskPhones + costOfCalls(store, teamId);
  return {
    subscription: { billingTermFrequency: contract.frequency, renewalDate: renewalOf(contract) },
    voipNumbers: licensesOf(numbers),
    callingPackages: store
      .find(callingPackages, { teamId, status: 'ACTIVE' })
      .map(({ $id, subscriptionName, totalLicenseCount, price }) => ({
        packageId: $id,
        productName: subscriptionName,
        ...monthly(totalLicenseCount, price),
      })),
    callingMinutesUsage: {
      totalUsageAmount: used.toFixed(2),
      totalCreditAmount: contract.credit.toFixed(2),
      totalEffectiveUsageAmount: Math.max(used - contract.credit, 0).toFixed(2),
    },
  };
}

export const readBilling = ({ store, params }: TeamContext) => billingOf(store, params.teamId);
