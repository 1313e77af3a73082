import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** One setting of an integration, as the service offers it to a team. */
export interface IntegrationFlag {
  key: string;
  label: string;
  type: 'select' | 'multi-select' | 'boolean';
  /** "multi-select": the JSON text of a list. */
  value: string | boolean;
  options?: { label: string; value: string; description?: string }[];
}

interface IntegrationIds {
  teamId: string;
  /** The integration's key. */
  integrationType: string;
}

const { useGetIntegrationsFlags: flagsPath } = endpoints.v1.teams.integrations;

export async function getIntegrationFlags({ teamId, integrationType }: IntegrationIds) {
  const path = flagsPath(teamId, integrationType);
  return (await instance.get<ApiResponse<IntegrationFlag[]>>(path)).data.data;
}

export const integrationFlagsQuery = ({ teamId, integrationType }: Partial<IntegrationIds>) =>
  queryOptions({
    queryKey: ['integration-flags', teamId, integrationType],
    queryFn: teamId && integrationType ? () => getIntegrationFlags({ teamId, integrationType }) : skipToken,
  });

/** Nothing is read before both the team and the integration are known. */
export const useGetIntegrationFlags = (ids: Partial<IntegrationIds>) => useQuery(integrationFlagsQuery(ids));
