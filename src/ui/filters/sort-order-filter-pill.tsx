import type { SelectOption } from '../select-option.ts';
import { ChoiceFilterPill } from './choice-filter-pill.tsx';

export type SortOrder = 'asc' | 'desc';

const SORT_OPTIONS: SelectOption<SortOrder>[] = [
  { label: 'A - Z', value: 'asc' },
  { label: 'Z - A', value: 'desc' },
];

interface Props {
  filterValue?: SortOrder;
  setFilterValue: (value: SortOrder) => void;
}

export const SortOrderFilterPill = ({ filterValue, setFilterValue }: Props) => (
  <ChoiceFilterPill options={SORT_OPTIONS} filterValue={filterValue} setFilterValue={setFilterValue} />
);
