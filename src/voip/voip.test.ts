// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { costText, getGroupedVoipNumbers, readUsage, termWord } from './billing/billing-rows.ts';
import type { VoipNumberLicense } from './billing.ts';
import { groupFailures } from './numbers/number-purchase-summary-dialog.tsx';
import { tellsApproval } from './numbers/regulatory-bundles.ts';
import { type CallingPackage, packagesOf } from './packages/calling-packages.ts';

test.each([
  ['Your registration has been approved.', true],
  ['Approved', true],
  ['It was approved, so no further steps are needed.', true],
  ['Your registration is not approved yet.', false],
  ['It hasn’t been approved.', false],
  ['You can call as soon as it will be approved.', false],
  ['We write to you once approved. Thank you.', false],
  ['Your registration is disapproved.', false],
  ['It is being reviewed.', false],
])('"%s" tells of an approval: %s', (message, isApproval) => {
  expect(tellsApproval(message)).toBe(isApproval);
});

const license = (more: Partial<VoipNumberLicense>): VoipNumberLicense => ({
  countryCode: 'US',
  region: 'United States',
  numberType: 'mobile',
  licenseCount: 2,
  pricePerUnit: '1.50',
  currency: 'USD',
  billingTermFrequency: 'MONTH',
  billingTermCount: 1,
  ...more,
});

test('licences of a region are added up, unless they are paid for in another way', () => {
  const rows = getGroupedVoipNumbers([
    license({}),
    license({ countryCode: 'GB', region: 'United Kingdom', currency: 'GBP' }),
    license({ numberType: 'local', licenseCount: 1 }),
    license({ billingTermCount: 3 }),
  ]);
  expect(rows.map((row) => [row.region, row.description, costText(row.cost, row)])).toEqual([
    ['United States', '1 Local • 2 Mobile', '$4.50/month'],
    ['United Kingdom', '2 Mobile', '£3.00/month'],
    ['United States', '2 Mobile', '$3.00/3 months'],
  ]);
  expect(termWord('FORTNIGHT')).toBe('fortnight');
});

test.each([
  [{}, 0],
  [{ totalUsageAmount: 0.5, totalCreditAmount: 0 }, 50],
  [{ totalUsageAmount: '45.00', totalCreditAmount: '50.00' }, 90],
  [{ totalUsageAmount: 80, totalCreditAmount: 50, totalEffectiveUsageAmount: 30 }, 100],
])('%o uses %i percent', (usage, percent) => {
  expect(readUsage(usage).percent).toBe(percent);
});

test('a package that was bought again is named once among those of a member', () => {
  const bought = (
    subscriptionId: string,
    subscriptionName: string,
    scope: 'team' | 'member',
  ): CallingPackage => ({
    subscriptionId,
    subscriptionName,
    status: 'ACTIVE',
    isCurrent: true,
    totalLicenseCount: 2,
    assignedLicenseCount: 1,
    assignments: [{ scope, accountId: 'ada' }],
  });
  const packages = [
    { ...bought('1', 'Unlimited', 'member'), status: 'CANCELED' as const, isCurrent: false },
    bought('2', 'Unlimited', 'member'),
    bought('3', 'Inbound', 'team'),
  ];
  expect(packagesOf(packages, 'ada')).toEqual(['Unlimited', 'Inbound']);
  expect(packagesOf(packages, 'bo')).toEqual(['Inbound']);
});

test('numbers that were not claimed stand together by their reason', () => {
  const failed = (phoneNumber: string, errorMessage?: string) => ({
    phoneNumber,
    status: 'error' as const,
    errorMessage,
  });
  const results = [
    failed('1', 'a'),
    { phoneNumber: '2', status: 'success' as const },
    failed('3'),
    failed('4', 'a'),
  ];
  expect(groupFailures(results)).toEqual([
    ['a', ['1', '4']],
    ['Unknown error', ['3']],
  ]);
});
