import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';
import type { NumberType } from './numbers/regions.ts';

/** The price of something that the team pays for every billing term. */
export interface Recurring {
  licenseCount: number;
  /** Price of one licence per billing term, as a decimal string. */
  pricePerUnit: string;
  currency: string;
  billingTermFrequency: string;
  /** Number of `billingTermFrequency` units in one billing term. */
  billingTermCount: number;
}

/** The team's numbers of one region and type. */
export interface VoipNumberLicense extends Recurring {
  countryCode: string;
  region: string;
  numberType: NumberType;
}

export interface BilledPackage extends Recurring {
  packageId: string;
  productName: string;
}

/** Amounts of money for calls, as numbers or decimal strings; an absent one is 0. */
export interface CallingMinutesUsage {
  /** Cost of this month's calls. */
  totalUsageAmount?: number | string;
  /** Credit that is included each month. */
  totalCreditAmount?: number | string;
  /** Amount that is charged beyond the credit. */
  totalEffectiveUsageAmount?: number | string;
}

export interface VoipBillingDetail {
  subscription?: { billingTermFrequency: string; renewalDate: string };
  voipNumbers: VoipNumberLicense[];
  callingPackages: BilledPackage[];
  callingMinutesUsage?: CallingMinutesUsage;
}

/** The team's calling subscription; null when it has none. */
async function getVoIPBillingDetails({ teamId }: { teamId: string }) {
  const path = endpoints.v1.teams.billing.voip(teamId);
  return (await instance.get(path)).data;
}

export const voipBillingQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['billing-voip', teamId],
    queryFn: teamId ? () => getVoIPBillingDetails({ teamId }) : skipToken,
    select: ({ data }) => data,
  });

export function useGetVoIPBillingDetails(teamId?: string, enabled = true, config?: ReadConfig) {
  return useQuery({ ...voipBillingQuery(teamId), ...config, enabled });
}

/** Address of the page on which the team manages its payments. */
async function createBillingPortal({ teamId }: { teamId: string }) {
  return (await instance.post(endpoints.v1.teams.createBillingPortal(teamId))).data.data;
}

export const useCreateBillingPortal = () => useChange(createBillingPortal);
