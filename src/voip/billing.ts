import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';

/** What is paid for again and again. */
export interface Recurring {
  licenseCount: number;
  /** Of one for one term, as a decimal text. */
  pricePerUnit: string;
  currency: string;
  billingTermFrequency: string;
  /** How many of these units make one term. */
  billingTermCount: number;
}

/** The team's numbers of one region and type. */
export interface VoipNumberLicense extends Recurring {
  countryCode: string;
  region: string;
  numberType: string;
}

export interface BilledPackage extends Recurring {
  packageId: string;
  productName: string;
}

/** Numbers or decimal texts; one that is absent is 0. */
export interface CallingMinutesUsage {
  /** Used this month. */
  totalUsageAmount?: number | string;
  /** Included each month. */
  totalCreditAmount?: number | string;
  /** Charged beyond that. */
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
  return (await instance.get<ApiResponse<VoipBillingDetail | null>>(path)).data;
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

/** Gives the address of the page on which payment is managed. */
export async function createBillingPortal({ teamId }: { teamId: string }) {
  return (await instance.post<ApiResponse<string>>(endpoints.v1.teams.createBillingPortal(teamId))).data.data;
}

export const useCreateBillingPortal = () => useChange(createBillingPortal);
