import { createFilterStore } from '../core/filter-store.ts';
import type { DateRange } from '../ui/date-range.ts';
import type { SelectOption } from '../ui/select-option.ts';
import { ANALYTICS_SOURCES } from './analytics-sources.ts';

export interface AnalyticsFilterState {
  /** An empty list means the member's own calls. */
  accountIds: string[];
  /** "null" stands for the type "General"; an empty list means every type. */
  meetingTypeIds: string[];
  /** An empty list means every source. */
  sources: string[];
  /** Absent for the last 30 days. */
  dateRange?: DateRange;
}

export const INITIAL_FILTERS: AnalyticsFilterState = {
  accountIds: [],
  meetingTypeIds: [],
  sources: [],
  dateRange: undefined,
};

export const meetingSourceOptions: SelectOption[] = ANALYTICS_SOURCES.filter(
  ({ isFilter = true }) => isFilter,
).map(({ label, value }) => ({ label, value }));

export const useAnalyticsStore = createFilterStore('analytics', INITIAL_FILTERS);
