import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { SLOWLY_MS } from '../core/api/list-refresh.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { meetingsKey, onboardingStatusKey, scheduledMeetingsKey } from '../core/shared-query-keys.ts';

export interface IntegrationConnection {
  /** Absent until the team has a connection record. */
  $id?: string;
  connected: boolean;
  status: 'connected' | 'disconnected' | 'configuration_pending' | 'error';
  /** "ats" for applicant-tracking systems. */
  type?: 'ats';
  /** Whether the signed-in member may connect or disconnect it. */
  editable?: boolean;
}

/** Connections by integration key. A key that is missing counts as not connected. */
export type TeamIntegrations = Partial<Record<string, IntegrationConnection>>;

async function getTeamIntegrations({ teamId }: { teamId: string }) {
  const path = endpoints.v1.teams.getTeamIntegrations(teamId);
  return (await instance.get(path)).data;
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

/** Keys of the queries that show what a team has connected, and what a calendar brings. */
export const connectionLists = (teamId: string) => [
  teamIntegrationsQuery(teamId).queryKey,
  onboardingStatusKey(teamId),
  meetingsKey(teamId),
  scheduledMeetingsKey(teamId),
];

/** Connections for a page that shows them: read when it opens, and again while it stays open. */
export const useWatchedIntegrations = (teamId: string) =>
  useTeamIntegrations({ teamId, config: { refetchOnMount: 'always', refetchInterval: SLOWLY_MS } });
