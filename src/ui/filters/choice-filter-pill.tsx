import { Menu, MenuItem } from '@mui/material';
import { type ComponentProps, useState } from 'react';
import type { SelectOption } from '../select-option.ts';
import { FilterItemPill } from './filter-item-pill.tsx';

type Props<Value extends string> = Omit<ComponentProps<typeof FilterItemPill>, 'onChange' | 'value'> & {
  options: readonly SelectOption<Value>[];
  filterValue: Value | undefined;
  setFilterValue: (value: Value) => void;
  /** Text of the pill's chip. */
  chip?: string;
};

/** Filter pill with a menu for one choice. */
export function ChoiceFilterPill<Value extends string>({
  options,
  filterValue,
  setFilterValue,
  chip,
  ...pill
}: Props<Value>) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const choose = (value: Value) => {
    setFilterValue(value);
    setAnchor(null);
  };
  const chosen = options.find(({ value }) => value === filterValue)?.label;
  return (
    <>
      <FilterItemPill
        label={chosen}
        spokenValue={chosen}
        {...pill}
        value={chip}
        isMenuOpen={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {options.map(({ label, value }) => (
          <MenuItem key={value} selected={value === filterValue} onClick={() => choose(value)}>
            {label}
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
