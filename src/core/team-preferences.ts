import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';
import { useFailureAlert } from './failure-alert.ts';

/** Settings that the service made for a team, by key. The values are texts, even "true" and "false". */
type TeamPreferences = { key: string; value: string }[];

export async function getTeamPreferences({ teamId }: { teamId: string }) {
  const path = endpoints.v1.teams.getTeamPreferences(teamId);
  return (await instance.get(path)).data;
}

export const teamPreferencesQuery = (teamId?: string) =>
  queryOptions({
    queryKey: ['team-preferences', teamId],
    queryFn: teamId ? () => getTeamPreferences({ teamId }) : skipToken,
    select: ({ data }) => data,
  });

export function useTeamPreferences({ teamId }: { teamId?: string }) {
  const query = useQuery(teamPreferencesQuery(teamId));
  useFailureAlert(query.error);
  return query;
}

export function findTeamPreference(
  preferences: TeamPreferences | undefined,
  key: string,
): string | undefined {
  return preferences?.find((entry) => entry.key === key)?.value;
}
