import { MeetingTypeFilters } from '../meeting-types/meeting-type-filters.tsx';
import { useMeetingTypeOptions } from '../meeting-types/meeting-type-options.ts';
import { TeamMemberFilters } from '../members/team-member-filters.tsx';
import { FilterField, FiltersDialog } from '../ui/filters/filters-dialog.tsx';
import { DateRangeFilters } from '../ui/form/date-range-filters.tsx';
import { RHFMultiSelectField } from '../ui/form/rhf-multi-select-field.tsx';
import { withoutFullChoice } from '../ui/select-option.ts';
import {
  type AnalyticsFilterState,
  INITIAL_FILTERS,
  meetingSourceOptions,
  useAnalyticsStore,
} from './analytics-store.ts';
import { useUsualAccounts } from './use-analytics.ts';

interface Props {
  teamId: string;
  canViewAll: boolean;
}

export function AnalyticsFiltersDialog({ teamId, canViewAll }: Props) {
  const { filters, setFilters } = useAnalyticsStore();
  const initialFilters = { ...INITIAL_FILTERS, accountIds: useUsualAccounts(teamId).accountIds };
  const allTypes = useMeetingTypeOptions(teamId).map(({ value }) => value);
  return (
    <FiltersDialog
      id="analytics-filters-dialog"
      filters={filters}
      initialFilters={initialFilters}
      setFilters={({ meetingTypeIds, ...chosen }: AnalyticsFilterState) =>
        // Choosing every type means "no filter", so that calls of archived types count too.
        setFilters({ ...chosen, meetingTypeIds: withoutFullChoice(meetingTypeIds, allTypes) })
      }
      onResetFilters={() => setFilters(initialFilters)}
    >
      {canViewAll && <TeamMemberFilters teamId={teamId} />}
      <MeetingTypeFilters teamId={teamId} />
      <FilterField label="Source">
        <RHFMultiSelectField name="sources" label="Source" options={meetingSourceOptions} all={false} />
      </FilterField>
      <FilterField label="Date Range">
        <DateRangeFilters />
      </FilterField>
    </FiltersDialog>
  );
}
