import { Box } from '@mui/material';
import type { ComponentProps } from 'react';
import { ChoiceFilterPill } from '../ui/filters/choice-filter-pill.tsx';
import { OptionsFilterPill } from '../ui/filters/options-filter-pill.tsx';
import { SearchField } from '../ui/filters/search-field.tsx';
import type { SelectOption } from '../ui/select-option.ts';

export type MemberSortOrder = 'nameAsc' | 'nameDesc' | 'dateAsc' | 'dateDesc';

const SORT_OPTIONS: readonly SelectOption<MemberSortOrder>[] = [
  { label: 'A - Z', value: 'nameAsc' },
  { label: 'Z - A', value: 'nameDesc' },
  { label: 'Oldest To Newest', value: 'dateAsc' },
  { label: 'Newest To Oldest', value: 'dateDesc' },
];

type MemberStatusFilter = 'active' | 'allMembers';

const STATUS_OPTIONS: readonly SelectOption<MemberStatusFilter>[] = [
  { label: 'Active', value: 'active' },
  { label: 'All Members', value: 'allMembers' },
];

interface Props {
  searchQuery: string;
  onSearchChange: (text: string) => void;
  availableRoles: string[];
  selectedRoles: string[];
  onRolesChange: (roles: string[]) => void;
  sortOrder: MemberSortOrder;
  onSortOrderChange: (order: MemberSortOrder) => void;
  /** Optional filters: each appears only if its props are given. */
  memberStatusFilter?: MemberStatusFilter;
  onMemberStatusFilterChange?: (status: MemberStatusFilter) => void;
  availablePackages?: string[];
  selectedPackages?: string[];
  onPackagesChange?: (packages: string[]) => void;
}

/** Search field and filter pills above a table of team members. */
export function TeamMembersTableFilters({
  searchQuery,
  onSearchChange,
  availableRoles,
  selectedRoles,
  onRolesChange,
  sortOrder,
  onSortOrderChange,
  memberStatusFilter,
  onMemberStatusFilterChange,
  availablePackages,
  selectedPackages,
  onPackagesChange,
}: Props) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, py: 2 }}>
      <SearchField
        aria-label="search-team-members"
        placeholder="Search by name or email"
        value={searchQuery}
        onChange={onSearchChange}
        width={230}
        focusedWidth={400}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, width: { xs: '100%', md: 'auto' } }}>
        <TextsFilterPill
          label="Roles"
          aria-label="filter-roles"
          texts={availableRoles}
          value={selectedRoles}
          onChange={onRolesChange}
        />
        {memberStatusFilter && onMemberStatusFilterChange && (
          <ChoiceFilterPill
            label="Member Status"
            chip={STATUS_OPTIONS.find(({ value }) => value === memberStatusFilter)?.label}
            options={STATUS_OPTIONS}
            filterValue={memberStatusFilter}
            setFilterValue={onMemberStatusFilterChange}
          />
        )}
        {availablePackages && selectedPackages && onPackagesChange && (
          <TextsFilterPill
            label="Packages"
            aria-label="filter-packages"
            texts={availablePackages}
            value={selectedPackages}
            onChange={onPackagesChange}
            width={600}
          />
        )}
        <ChoiceFilterPill
          options={SORT_OPTIONS}
          filterValue={sortOrder}
          setFilterValue={onSortOrderChange}
          aria-label="filter-sort"
        />
      </Box>
    </Box>
  );
}

type TextsFilterPillProps = Omit<ComponentProps<typeof OptionsFilterPill>, 'options' | 'chip'> & {
  texts: string[];
};

const TextsFilterPill = ({ texts, ...pill }: TextsFilterPillProps) => (
  <OptionsFilterPill
    {...pill}
    chip={pill.value.length}
    options={texts.map((text) => ({ label: text, value: text }))}
    showSearch={false}
  />
);
