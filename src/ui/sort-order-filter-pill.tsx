import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import { FilterItemPill } from './filter-item-pill.tsx';

export type SortOrder = 'asc' | 'desc';

export const SORT_OPTIONS: { label: string; value: SortOrder }[] = [
  { label: 'A - Z', value: 'asc' },
  { label: 'Z - A', value: 'desc' },
];

interface Props {
  filterValue?: SortOrder;
  setFilterValue: (value: SortOrder) => void;
}

export function SortOrderFilterPill({ filterValue, setFilterValue }: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const choose = (value: SortOrder) => {
    setFilterValue(value);
    setAnchor(null);
  };
  return (
    <>
      <FilterItemPill
        label={SORT_OPTIONS.find(({ value }) => value === filterValue)?.label}
        isMenuOpen={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {SORT_OPTIONS.map(({ label, value }) => (
          <MenuItem key={value} selected={value === filterValue} onClick={() => choose(value)}>
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
