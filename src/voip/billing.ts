import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';

/** The team's calling subscription; null when it has none. */
export type VoipBillingDetail = Record<string, unknown> | null;

export async function getVoIPBillingDetails({ teamId }: { teamId: string }) {
  return (await instance.get<ApiResponse<VoipBillingDetail>>(endpoints.v1.teams.billing.voip(teamId))).data;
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
