import useMediaQuery from '@mui/material/useMediaQuery';
import { useMeetingTypeOptions } from '../meeting-types/meeting-type-options.ts';
import { PersonalMeetingTypeChip } from '../meeting-types/personal-meeting-type-chip.tsx';
import { useMemberOptions } from '../members/member-options.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { ChoiceFilterPill } from '../ui/filters/choice-filter-pill.tsx';
import { OptionsFilterPill } from '../ui/filters/options-filter-pill.tsx';
import { isDivider } from '../ui/menus/divider-option.ts';
import { type SelectOption, withoutFullChoice } from '../ui/select-option.ts';
import type { DashboardFilters } from './dashboard-store.ts';
import { getOwnTags, replaceOwnTags, SOURCE_OPTIONS } from './tag-filter.ts';

type SetFilterValue = (filters: Partial<DashboardFilters>) => void;

interface PillProps<Value> {
  filterValue: Value;
  setFilterValue: SetFilterValue;
}

interface TeamPillProps extends PillProps<string[]> {
  teamId: string | undefined;
}

/** Members whose meetings are listed: without a choice, those of the signed-in one. */
export const withOwnAccount = (accountIds: string[], accountId: string | undefined): string[] =>
  accountIds.length > 0 || !accountId ? accountIds : [accountId];

export function TeamMemberFilterPill({
  filterValue,
  setFilterValue,
  teamId,
  accountId,
}: TeamPillProps & { accountId: string | undefined }) {
  const options = useMemberOptions(teamId);
  return (
    <OptionsFilterPill
      label="From"
      aria-label="filter-from"
      chip={filterValue.length || 1}
      options={options}
      value={withOwnAccount(filterValue, accountId)}
      onChange={(accountIds) => setFilterValue({ accountIds })}
    />
  );
}

export function MeetingTypeFilterPill({ filterValue, setFilterValue, teamId }: TeamPillProps) {
  const options = useMeetingTypeOptions(teamId);
  const all = options.map(({ value }) => value);
  return (
    <OptionsFilterPill
      label="Meeting Type"
      aria-label="filter-meeting-type"
      chip={filterValue.length || 'All'}
      options={options}
      value={filterValue.length > 0 ? filterValue : all}
      // Choosing every type means "no filter", so that meetings of archived types are found too.
      onChange={(chosen) => setFilterValue({ meetingTypeIds: withoutFullChoice(chosen, all) })}
      renderOptionEndAdornment={({ scope }) => scope === 'account' && <PersonalMeetingTypeChip />}
      width={350}
    />
  );
}

interface TagPillProps extends PillProps<string[]> {
  label: string;
  'aria-label': string;
  options: SelectOption[];
}

function TagPill({ filterValue, setFilterValue, options, ...names }: TagPillProps) {
  const ownValues = options.filter((option) => !isDivider(option)).map(({ value }) => value);
  const ticked = getOwnTags(filterValue, ownValues);
  return (
    <OptionsFilterPill
      {...names}
      chip={ticked.length === ownValues.length ? 'All' : ticked.length}
      options={options}
      value={ticked}
      onChange={(chosen) => setFilterValue({ tag: replaceOwnTags(filterValue, ownValues, chosen) })}
      showSearch={false}
    />
  );
}

export function SourcesFilterPill(props: PillProps<string[]>) {
  return <TagPill label="Sources" aria-label="filter-sources" options={SOURCE_OPTIONS} {...props} />;
}

export function TagsFilterPill(props: PillProps<string[]> & { options: SelectOption[] }) {
  return <TagPill label="Tags" aria-label="filter-tags" {...props} />;
}

export const EXTRA_OPTIONS: SelectOption[] = [{ value: 'null', label: 'No ATS Record Connected' }];

export function ExtraFiltersPill({
  externalContactId,
  setFilterValue,
}: Pick<DashboardFilters, 'externalContactId'> & { setFilterValue: SetFilterValue }) {
  const active = externalContactId === 'null' ? ['null'] : [];
  return (
    <OptionsFilterPill
      label="Other"
      aria-label="filter-extra"
      chip={active.length || 'None'}
      options={EXTRA_OPTIONS}
      value={active}
      onChange={(chosen) => setFilterValue({ externalContactId: chosen.length > 0 ? 'null' : undefined })}
      all={false}
      showSearch={false}
    />
  );
}

const SORT_OPTIONS: SelectOption<DashboardFilters['orderBy']>[] = [
  { label: 'New to Old', value: 'dateDESC' },
  { label: 'Old to New', value: 'dateASC' },
];

export function SortOrderFilterPill({ filterValue, setFilterValue }: PillProps<DashboardFilters['orderBy']>) {
  const isCompact = useMediaQuery('(max-width: 1539.95px)', { noSsr: true });
  const label = SORT_OPTIONS.find(({ value }) => value === filterValue)?.label;
  const icon = filterValue === 'dateASC' ? 'mdi:sort-calendar-ascending' : 'mdi:sort-calendar-descending';

  return (
    <ChoiceFilterPill
      options={SORT_OPTIONS}
      filterValue={filterValue}
      setFilterValue={(orderBy) => setFilterValue({ orderBy })}
      label={isCompact ? '' : label}
      startIcon={isCompact && <AppIcon icon={icon} />}
      hideEndIcon={isCompact}
      aria-label="filter-sort"
      title={label}
    />
  );
}
