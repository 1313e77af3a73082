import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { atLogout } from '../core/logout.ts';
import type { PersonSortOrder } from './persons.ts';

interface PeopleFilters {
  /** What is searched for. */
  description: string;
  /** The types of persons; none means all. */
  tag: string[];
  orderBy: PersonSortOrder;
}

const INITIAL_FILTERS: PeopleFilters = { description: '', tag: [], orderBy: 'RELEVANCE' };

interface PeopleStore {
  filters: PeopleFilters;
  setFilters: (filters: Partial<PeopleFilters>) => void;
  reset: () => void;
}

/** What the member narrowed the list of persons to, for as long as the browser's session lasts. */
export const usePeopleStore = create<PeopleStore>()(
  persist(
    (set) => ({
      filters: INITIAL_FILTERS,
      setFilters: (filters) => set((state) => ({ filters: { ...state.filters, ...filters } })),
      reset: () => set({ filters: INITIAL_FILTERS }),
    }),
    {
      name: 'people',
      storage: createJSONStorage(() => sessionStorage),
      partialize: ({ filters }) => ({ filters }),
    },
  ),
);

atLogout(() => usePeopleStore.getState().reset());
