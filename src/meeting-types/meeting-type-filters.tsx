import { FilterField } from '../ui/filters/filters-dialog.tsx';
import { RHFMultiSelectField } from '../ui/form/rhf-multi-select-field.tsx';
import { useMeetingTypeOptions } from './meeting-type-options.ts';
import { PersonalMeetingTypeChip } from './personal-meeting-type-chip.tsx';

export function MeetingTypeFilters({ teamId }: { teamId: string | undefined }) {
  return (
    <FilterField label="Meeting Type">
      <RHFMultiSelectField
        name="meetingTypeIds"
        label="Meeting Type"
        options={useMeetingTypeOptions(teamId)}
        renderOptionEndAdornment={({ scope }) => scope === 'account' && <PersonalMeetingTypeChip />}
      />
    </FilterField>
  );
}
