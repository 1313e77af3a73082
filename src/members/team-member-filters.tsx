import { FilterField } from '../ui/filters/filters-dialog.tsx';
import { RHFMultiSelectField } from '../ui/form/rhf-multi-select-field.tsx';
import { useMemberOptions } from './member-options.ts';

/** The field of a filter form for the meetings' owners. */
export function TeamMemberFilters({ teamId }: { teamId: string | undefined }) {
  return (
    <FilterField label="From">
      <RHFMultiSelectField name="accountIds" label="From" options={useMemberOptions(teamId)} />
    </FilterField>
  );
}
