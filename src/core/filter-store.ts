import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { atLogout } from './logout.ts';

interface FilterStore<Filters> {
  filters: Filters;
  setFilters: (filters: Partial<Filters>) => void;
  reset: () => void;
}

/** Store for a screen's filters. They are kept under this name for as long as the browser's session lasts. */
export function createFilterStore<Filters>(name: string, initial: Filters) {
  const useFilters = create<FilterStore<Filters>>()(
    persist(
      (set) => ({
        filters: initial,
        setFilters: (filters) => set((state) => ({ filters: { ...state.filters, ...filters } })),
        reset: () => set({ filters: initial }),
      }),
      {
        name,
        storage: createJSONStorage(() => sessionStorage),
        partialize: ({ filters }) => ({ filters }),
      },
    ),
  );
  // The next member to sign in must not inherit the filters.
  atLogout(() => useFilters.getState().reset());
  return useFilters;
}
