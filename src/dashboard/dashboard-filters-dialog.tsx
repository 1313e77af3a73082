import { MenuItem } from '@mui/material';
import { useController } from 'react-hook-form';
import { useAccountContext } from '../core/account.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { MeetingTypeFilters } from '../meeting-types/meeting-type-filters.tsx';
import { useMeetingTypeOptions } from '../meeting-types/meeting-type-options.ts';
import { TeamMemberFilters } from '../members/team-member-filters.tsx';
import { FilterField, FiltersFullDialog } from '../ui/filters/filters-dialog.tsx';
import { DateRangeFilters } from '../ui/form/date-range-filters.tsx';
import { RHFSelect } from '../ui/form/rhf-select.tsx';
import { isDivider } from '../ui/menus/divider-option.ts';
import { MultiSelectField } from '../ui/menus/option-menu.tsx';
import { type SelectOption, withoutFullChoice } from '../ui/select-option.ts';
import { type DashboardFilters, INITIAL_FILTERS, useDashboardStore } from './dashboard-store.ts';
import { EXTRA_OPTIONS, withOwnAccount } from './filter-pills.tsx';
import { getOwnTags, replaceOwnTags, SOURCE_OPTIONS } from './tag-filter.ts';

/** Filter for a group of tags, which leaves the others in the shared list alone. */
function TagField({ label, options }: { label: string; options: SelectOption[] }) {
  const { field } = useController({ name: 'tag' });
  const ownValues = options.map(({ value }) => value);
  const choose = (selected: SelectOption[]) => {
    // All options ticked means the same as none: no restriction.
    const chosen = selected.length === options.length ? [] : selected.map(({ value }) => value);
    field.onChange(replaceOwnTags(field.value, ownValues, chosen));
  };
  return (
    <MultiSelectField
      label={label}
      options={options}
      value={getOwnTags(field.value, ownValues)}
      onSelect={choose}
      all={false}
    />
  );
}

function ExtraFiltersSelector() {
  const { field } = useController({ name: 'externalContactId' });
  return (
    <MultiSelectField
      label="Other"
      options={EXTRA_OPTIONS}
      value={field.value === 'null' ? ['null'] : []}
      onSelect={(selected) => field.onChange(selected.length > 0 ? 'null' : undefined)}
      all={false}
    />
  );
}

interface Props {
  onClose: () => void;
  tagOptions: SelectOption[];
}

/** Dialog with all filters of the meeting list but the search text, for windows without room for the pills. */
export function DashboardFiltersDialog({ onClose, tagOptions }: Props) {
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { account } = useAccountContext();
  const { filters, setFilters, reset, resetPage } = useDashboardStore();
  const meetingTypes = useMeetingTypeOptions(teamId);
  return (
    <FiltersFullDialog
      open
      onClose={onClose}
      filters={{ ...filters, accountIds: withOwnAccount(filters.accountIds, account?.$id) }}
      initialFilters={INITIAL_FILTERS}
      setFilters={({ description: _, meetingTypeIds, ...chosen }: DashboardFilters) => {
        const all = meetingTypes.map(({ value }) => value);
        setFilters({ ...chosen, meetingTypeIds: withoutFullChoice(meetingTypeIds, all) });
      }}
      onResetFilters={reset}
      onResetPage={resetPage}
    >
      <TeamMemberFilters teamId={teamId} />
      <MeetingTypeFilters teamId={teamId} />
      <FilterField label="Sources">
        <TagField label="Sources" options={SOURCE_OPTIONS} />
      </FilterField>
      <FilterField label="Tags">
        <TagField label="Tags" options={tagOptions.filter((option) => !isDivider(option))} />
      </FilterField>
      <FilterField label="Other">
        <ExtraFiltersSelector />
      </FilterField>
      <FilterField label="Date Range">
        <DateRangeFilters />
      </FilterField>
      <FilterField label="Sorting Order">
        <RHFSelect name="orderBy" size="small" inputProps={{ 'aria-label': 'Sorting Order' }}>
          <MenuItem value="" disabled>
            Select Order
          </MenuItem>
          <MenuItem value="dateDESC">Newest To Oldest</MenuItem>
          <MenuItem value="dateASC">Oldest To Newest</MenuItem>
        </RHFSelect>
      </FilterField>
    </FiltersFullDialog>
  );
}
