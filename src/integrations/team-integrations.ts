import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { SLOWLY_MS } from '../core/api/list-refresh.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { CATALOG_ENTRIES, type CatalogEntry, type IntegrationCategory } from './integration-catalog.ts';

export interface IntegrationConnection {
  /** Absent until the team has a connection record. */
  $id?: string;
  connected: boolean;
  status: 'connected' | 'disconnected' | 'configuration_pending' | 'error';
  /** "ats" for applicant-tracking systems. */
  type?: string;
  /** The signed-in member may connect or disconnect it. */
  editable?: boolean;
}

/** By integration key. A key that is missing counts as not connected. */
export type TeamIntegrations = Partial<Record<string, IntegrationConnection>>;

export async function getTeamIntegrations({ teamId }: { teamId: string }) {
  const path = endpoints.v1.teams.getTeamIntegrations(teamId);
  return (await instance.get<ApiResponse<TeamIntegrations>>(path)).data;
}

export const teamIntegrationsQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['team-integrations', teamId],
    queryFn: teamId ? () => getTeamIntegrations({ teamId }) : skipToken,
    select: ({ data }) => data,
  });

export function useTeamIntegrations({ teamId, config }: { teamId?: string; config?: ReadConfig }) {
  return useQuery({ ...teamIntegrationsQuery(teamId), ...config });
}

/** An integration as a team has it. */
export interface OfferedIntegration extends CatalogEntry {
  category: IntegrationCategory;
  /** How each of its parts stands, in their order. */
  states: [IntegrationConnection, ...IntegrationConnection[]];
}

/** The integrations that the service offers to a team, in the catalogue's order. */
export const offeredIntegrations = (integrations: TeamIntegrations = {}): OfferedIntegration[] =>
  CATALOG_ENTRIES.flatMap((entry) => {
    const [first, ...others] = entry.parts.map(({ key }) => integrations[key]);
    if (!first || !others.every((state) => state !== undefined)) return [];
    return [{ ...entry, states: [first, ...others] }];
  });

/** The same, always fresh when a page opens and followed while it stays open. */
export const useWatchedIntegrations = (teamId: string) =>
  useTeamIntegrations({ teamId, config: { refetchOnMount: 'always', refetchInterval: SLOWLY_MS } });
