import { useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

async function listActivityTypes(teamId: string) {
  const path = endpoints.v1.teams.integrations.activityTypes.getActivityTypes(teamId);
  return (await instance.get(path)).data.data;
}

/** Names of the kinds of activity that the team's applicant-tracking system knows. */
export const useActivityTypes = (teamId: string) =>
  useQuery({
    queryKey: ['activity-types', teamId],
    queryFn: () => listActivityTypes(teamId),
    refetchOnMount: 'always',
  });
