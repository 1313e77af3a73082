import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useRef } from 'react';
import { membershipQuery, teamBannerQuery } from '../core/membership.ts';
import { teamsQuery } from '../core/teams.tsx';
import { meetingTypesQuery } from '../meeting-types/meeting-types.ts';
import { callerIdQuery } from '../telephony/caller-ids.ts';

/** Reads ahead what the settings page needs, once for each team and account. */
export function usePrefetchTeamSettings() {
  const queryClient = useQueryClient();
  const handled = useRef(new Set<string>());
  return useCallback(
    (teamId: string, accountId: string) => {
      const pair = `${teamId}:${accountId}`;
      if (handled.current.has(pair)) return;
      handled.current.add(pair);
      queryClient.prefetchQuery(teamsQuery);
      queryClient.prefetchQuery(membershipQuery(teamId, accountId));
      queryClient.prefetchQuery(teamBannerQuery(teamId));
      queryClient.prefetchQuery(callerIdQuery(teamId));
      queryClient.prefetchQuery(meetingTypesQuery(teamId, { includeArchived: true, includeDraft: true }));
    },
    [queryClient],
  );
}
