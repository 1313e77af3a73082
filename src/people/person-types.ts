import type { SelectOption } from '../ui/select-option.ts';

/** Types that a person can have; several, or none. */
export const TYPES_FILTERS_OPTIONS: SelectOption[] = [
  { label: 'Candidate', value: 'candidate' },
  { label: 'Client', value: 'client' },
  { label: 'Contact', value: 'contact' },
];
