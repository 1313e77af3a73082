import { create } from 'zustand';
import { persist } from 'zustand/middleware';
import { atLogout } from '../core/logout.ts';
import type { DateRange } from '../ui/date-range.ts';

/** Page size of the dashboard's list. */
export const MEETING_TABLE_ROW_LIMIT = 25;

export interface DashboardFilters {
  /** "null" stands for the type "General", "all" for every type. */
  meetingTypeIds: string[];
  /** An empty list means the member's own meetings. */
  accountIds: string[];
  /** Absent for all time. */
  dateRange?: DateRange;
  orderBy: 'dateDESC' | 'dateASC';
  description: string;
  /** Tags and sources in one list. */
  tag: string[];
  /** "null" asks for meetings without a linked record. */
  externalContactId?: string;
}

export const INITIAL_FILTERS: DashboardFilters = {
  meetingTypeIds: [],
  accountIds: [],
  dateRange: undefined,
  orderBy: 'dateDESC',
  description: '',
  tag: [],
  externalContactId: undefined,
};

const FIRST_PAGE = { page: 1, limit: MEETING_TABLE_ROW_LIMIT };

interface DashboardStore {
  filters: DashboardFilters;
  meetingsPagination: { page: number; limit: number };
  setFilters: (filters: Partial<DashboardFilters>) => void;
  setMeetingsPagination: (pagination: Partial<{ page: number; limit: number }>) => void;
  resetPage: () => void;
  reset: () => void;
}

/** Filters and page of the dashboard's list. They outlive a restart, but not a change of team. */
export const useDashboardStore = create<DashboardStore>()(
  persist(
    (set) => ({
      filters: INITIAL_FILTERS,
      meetingsPagination: FIRST_PAGE,
      setFilters: (filters) => set((state) => ({ filters: { ...state.filters, ...filters } })),
      setMeetingsPagination: (pagination) =>
        set((state) => ({ meetingsPagination: { ...state.meetingsPagination, ...pagination } })),
      resetPage: () => set((state) => ({ meetingsPagination: { ...state.meetingsPagination, page: 1 } })),
      reset: () => set({ filters: INITIAL_FILTERS, meetingsPagination: FIRST_PAGE }),
    }),
    {
      name: 'dashboard',
      partialize: ({ filters, meetingsPagination }) => ({ filters, meetingsPagination }),
    },
  ),
);

// The next member to sign in must not inherit the filters.
atLogout(() => useDashboardStore.getState().reset());
