import { formatCurrency } from '../../ui/numbers.ts';
import { capitalizeFirstLetter } from '../../ui/text.ts';
import type { CallingMinutesUsage, Recurring, VoipNumberLicense } from '../billing.ts';

/** Words for one unit of each billing term. */
const BILLING_TERM: Record<string, string> = {
  HOUR: 'hour',
  DAY: 'day',
  WEEK: 'week',
  BI_MONTH: 'two-month period',
  MONTH: 'month',
  QUARTER: 'quarter',
  BI_ANNUAL: 'half-year',
  YEAR: 'year',
  ONETIME: 'one-time fee',
};

export const termWord = (frequency: string) => BILLING_TERM[frequency] ?? frequency.toLowerCase();

type Term = Pick<Recurring, 'currency' | 'billingTermFrequency' | 'billingTermCount'>;

/** "month", or "3 months" */
const termText = ({ billingTermFrequency, billingTermCount }: Term) => {
  const word = termWord(billingTermFrequency);
  return billingTermCount > 1 ? `${billingTermCount} ${word}s` : word;
};

/** "$12.00/month" */
export const costText = (cost: number, term: Term, slash = '/') =>
  `${formatCurrency(cost, term.currency)}${slash}${termText(term)}`;

export const costOf = ({ licenseCount, pricePerUnit }: Recurring) => licenseCount * Number(pricePerUnit);

/** A region's numbers with the same currency and billing term, added up. */
interface PhoneNumberRow extends Term {
  key: string;
  region: string;
  description: string;
  cost: number;
}

const { compare } = new Intl.Collator();

/** Adds up the licences by region; other terms or currencies get a row of their own. */
export function getGroupedVoipNumbers(licenses: readonly VoipNumberLicense[]): PhoneNumberRow[] {
  const groups = Map.groupBy(
    licenses,
    ({ countryCode, currency, billingTermFrequency, billingTermCount }) =>
      `${countryCode} ${currency} ${billingTermCount} ${billingTermFrequency}`,
  );
  return [...groups].map(([key, group]) => {
    const { region, currency, billingTermFrequency, billingTermCount } = group[0]!;
    const description = group
      .toSorted((a, b) => compare(a.numberType, b.numberType))
      .map(({ licenseCount, numberType }) => `${licenseCount} ${capitalizeFirstLetter(numberType)}`)
      .join(' • ');
    const cost = group.reduce((sum, license) => sum + costOf(license), 0);
    return { key, region, description, cost, currency, billingTermFrequency, billingTermCount };
  });
}

/** The month's usage as numbers; `percent` is the used part of the credit, 100 at most. */
export function readUsage({
  totalUsageAmount = 0,
  totalCreditAmount = 0,
  totalEffectiveUsageAmount = 0,
}: CallingMinutesUsage = {}) {
  const used = Number(totalUsageAmount);
  const credit = Number(totalCreditAmount);
  const percent = Math.min((used / Math.max(credit, 1)) * 100, 100);
  return { used, credit, percent, overage: Number(totalEffectiveUsageAmount) };
}
