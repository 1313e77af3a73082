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
