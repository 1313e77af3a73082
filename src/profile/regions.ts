import { queryOptions, useQuery } from '@tanstack/react-query';
import { accountDetailsKey } from '../core/account.tsx';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';

async function getRegions() {
  return (await instance.get(endpoints.v1.regions.getRegions)).data;
}

const regionsQuery = (accountId: string) =>
  queryOptions({
    queryKey: ['regions', accountId],
    queryFn: getRegions,
    select: ({ data }) => data.regions,
  });

/** Countries that can be an account's region, in the service's order. */
export const useRegions = (accountId: string) => useQuery(regionsQuery(accountId));

export async function setDefaultAccountRegion({ code }: { code: string }): Promise<void> {
  await instance.post(endpoints.v1.functions.setDefaultAccountRegion, { code });
}

export const useSetDefaultAccountRegion = () =>
  useChange(setDefaultAccountRegion, {
    success: 'Region updated successfully',
    refresh: () => [accountDetailsKey],
  });
