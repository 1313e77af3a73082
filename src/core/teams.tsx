import { queryOptions, useQuery } from '@tanstack/react-query';
import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { useMatch } from 'react-router';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatNewIds } from '../ui/ids.ts';
import { useAccountContext } from './account.tsx';
import { instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';
import { teamPaths } from './app-paths.ts';
import { toRoutePath } from './app-routes.ts';
import { resetApplication } from './logout.ts';
import { isOld, teamsKey } from './query-client.ts';
import type { Team } from './records.ts';
import { LoadingFailedCard } from './retry-card.tsx';
import { takeInvitingTeam, useTeamStore } from './selected-team.ts';

export async function getTeams() {
  return (await instance.get(endpoints.v1.teams.getTeams)).data;
}

export const teamsQuery = queryOptions({
  queryKey: teamsKey,
  queryFn: getTeams,
  select: ({ data }) => data,
  // A member of no team may have been let into one meanwhile.
  refetchOnWindowFocus: (query) => (query.state.data?.data.length === 0 ? 'always' : isOld(query)),
});

export function useTeams({ enabled = true }: { enabled?: boolean } = {}) {
  return useQuery({ ...teamsQuery, enabled });
}

interface TeamsContextValue {
  loading: boolean;
  teams: Team[];
  refreshTeams: () => Promise<unknown>;
  /** Whether the list was read at least once. */
  isInitialized: boolean;
}

const TeamsContext = createContext<TeamsContextValue>({
  loading: true,
  teams: [],
  refreshTeams: async () => {},
  isInitialized: false,
});

export const useTeamsContext = () => useContext(TeamsContext);

const NO_TEAMS: Team[] = [];

/** Reads the member's teams, at the same time as the account. */
export function TeamsProvider({ children }: { children: ReactNode }) {
  const { account } = useAccountContext();
  const { data, isLoading, isFetched, errorUpdateCount, refetch } = useTeams({ enabled: account !== null });
  const teams = data ?? NO_TEAMS;

  const context = useMemo(
    () => ({ loading: isLoading, teams, refreshTeams: refetch, isInitialized: isFetched }),
    [isLoading, teams, refetch, isFetched],
  );

  if (account && errorUpdateCount > 0 && !data)
    return <LoadingFailedCard onReload={refetch} onReset={resetApplication} />;
  return <TeamsContext value={context}>{children}</TeamsContext>;
}

export function findTeamById(teamId: string | null | undefined, teams: readonly Team[]): Team | null {
  return teams.find(({ $id }) => $id === teamId) ?? null;
}

/** Id of the team that the address names, if it names one. */
export function useAddressTeamId(): string | null {
  const plural = useMatch(toRoutePath(teamPaths.plural));
  const singular = useMatch(toRoutePath(teamPaths.singular));
  const { teamId } = (plural ?? singular)?.params ?? {};
  return teamId ? formatNewIds(teamId) : null;
}

const OTHERS_INVITATION =
  "Your account isn't in the team of this invitation. If it went to another address, log out and open it again.";

/**
 * Selects the team that the address names or that has just invited the member, or the first one while none is selected.
 * Returns the address's id.
 */
export function useSyncTeamFromUrl(): string | null {
  const teamId = useAddressTeamId();
  const { teams, isInitialized } = useTeamsContext();
  const { showAlert } = useAlertContext();

  // Follows the address and the list, but not the selection, which may run ahead of the address and ends at logout.
  useEffect(() => {
    if (!isInitialized) return;
    const { selectedTeam, setSelectedTeam } = useTeamStore.getState();
    const current = findTeamById(selectedTeam?.$id, teams);
    const invitingId = takeInvitingTeam();
    const inviting = findTeamById(invitingId, teams);
    if (invitingId && !inviting) showAlert(OTHERS_INVITATION, 'warning');
    const wanted = findTeamById(teamId, teams) ?? inviting ?? current ?? teams[0] ?? null;
    if (wanted?.$id !== selectedTeam?.$id) setSelectedTeam(wanted);
  }, [teamId, teams, isInitialized, showAlert]);

  return teamId;
}
