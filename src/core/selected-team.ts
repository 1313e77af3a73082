import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import type { Team } from './records.ts';

interface SelectedTeam {
  selectedTeam: Team | null;
  setSelectedTeam: (team: Team | null) => void;
  reset: () => void;
}

/** Team in which the member works, kept for as long as the browser's session lasts. */
export const useTeamStore = create<SelectedTeam>()(
  persist(
    (set) => ({
      selectedTeam: null,
      setSelectedTeam: (selectedTeam) => set({ selectedTeam }),
      reset: () => set({ selectedTeam: null }),
    }),
    {
      name: 'team',
      storage: createJSONStorage(() => sessionStorage),
      partialize: ({ selectedTeam }) => ({ selectedTeam }),
    },
  ),
);

const INVITING_TEAM = 'invitingTeam';

/** Remembers the team that has invited a member, by its id, until the member is in. */
export const keepInvitingTeam = (teamId: string): void => localStorage.setItem(INVITING_TEAM, teamId);

/** Takes the id of the team that has invited the member, once. */
export function takeInvitingTeam(): string | null {
  const teamId = localStorage.getItem(INVITING_TEAM);
  localStorage.removeItem(INVITING_TEAM);
  return teamId;
}
