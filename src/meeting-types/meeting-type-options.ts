import { useMemo } from 'react';
import type { SelectOption } from '../ui/select-option.ts';
import { DEFAULT_MEETING_TYPE, type MeetingType, useMeetingTypes } from './meeting-types.ts';

type FilterOption = SelectOption & Pick<MeetingType, 'scope'>;

/** The meeting types as filter options; "null" stands for the built-in type. */
export function useMeetingTypeOptions(teamId: string | undefined): FilterOption[] {
  const { data } = useMeetingTypes(teamId);
  return useMemo(
    () => [
      { label: DEFAULT_MEETING_TYPE.name, value: 'null', scope: 'team' },
      ...(data ?? []).map(({ $id, name, scope }) => ({ label: name, value: $id, scope })),
    ],
    [data],
  );
}
