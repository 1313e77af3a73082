import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';
import { atLogout } from '../core/logout.ts';
import type { DateRange } from '../ui/date-range.ts';
import type { SelectOption } from '../ui/select-option.ts';

export interface AnalyticsFilterState {
  /** None means the member's own calls. */
  accountIds: string[];
  /** "null" stands for the type "General"; none means every type. */
  meetingTypeIds: string[];
  /** None means every source. */
  sources: string[];
  /** Absent for the usual window. */
  dateRange?: DateRange;
}

export const INITIAL_FILTERS: AnalyticsFilterState = {
  accountIds: [],
  meetingTypeIds: [],
  sources: [],
  dateRange: undefined,
};

export const meetingSourceOptions: SelectOption[] = [
  { label: 'Local', value: 'local' },
  { label: 'Bot', value: 'bot' },
  { label: 'Phone', value: 'phone' },
  { label: 'Phone Inbound', value: 'inbound_phone' },
  { label: 'Phone Outbound', value: 'outbound_phone' },
  { label: 'Conference', value: 'conference' },
  { label: 'Upload', value: 'upload' },
];

interface AnalyticsStore {
  filters: AnalyticsFilterState;
  setFilters: (filters: Partial<AnalyticsFilterState>) => void;
  reset: () => void;
}

/** What the member narrowed the analytics to, for as long as the browser's session lasts. */
export const useAnalyticsStore = create<AnalyticsStore>()(
  persist(
    (set) => ({
      filters: INITIAL_FILTERS,
      setFilters: (filters) => set((state) => ({ filters: { ...state.filters, ...filters } })),
      reset: () => set({ filters: INITIAL_FILTERS }),
    }),
    {
      name: 'analytics',
      storage: createJSONStorage(() => sessionStorage),
      partialize: ({ filters }) => ({ filters }),
    },
  ),
);

// The next member to sign in must not inherit the filters.
atLogout(() => useAnalyticsStore.getState().reset());
