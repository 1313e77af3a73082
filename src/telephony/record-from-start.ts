import { queryOptions } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** Whether a member's phone calls are recorded from their first second. */
export const memberRecordFromStartQuery = (accountId: string, teamId: string) =>
  queryOptions({
    queryKey: ['record-from-start', accountId, teamId],
    queryFn: async () => {
      const path = endpoints.v2.teams.members.preferences.getMemberRecordFromStart(teamId, accountId);
      return (await instance.get<ApiResponse<{ value?: boolean }>>(path)).data.data;
    },
  });
