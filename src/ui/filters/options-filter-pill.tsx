import { type ReactNode, useState } from 'react';
import { isDivider } from '../menus/divider-option.ts';
import { MultiSelectFiltersMenu } from '../menus/option-menu.tsx';
import type { SelectOption } from '../select-option.ts';
import { FilterItemPill } from './filter-item-pill.tsx';

interface Props<Option extends SelectOption> {
  label: string;
  /** Name of the pill for screen readers. */
  'aria-label': string;
  /** Value of the pill's chip. */
  chip: number | string;
  options: Option[];
  /** Values that are selected when the menu opens. */
  value: string[];
  /** Called with the new selection when the menu closes, only if it was changed. */
  onChange: (values: string[]) => void;
  all?: boolean;
  showSearch?: boolean;
  width?: number;
  renderOptionEndAdornment?: (option: Option) => ReactNode;
}

/** Filter pill with a menu for several choices, applied together when the menu closes. */
export function OptionsFilterPill<Option extends SelectOption>({
  label,
  'aria-label': name,
  chip,
  value,
  onChange,
  width = 300,
  ...menu
}: Props<Option>) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [pending, setPending] = useState<string[]>();

  const ticked = menu.options.filter((option) => !isDivider(option) && value.includes(option.value));
  const spokenValue = typeof chip === 'string' ? chip : ticked.map((option) => option.label).join(', ');

  const close = () => {
    setAnchor(null);
    setPending(undefined);
    if (pending) onChange(pending);
  };

  return (
    <>
      <FilterItemPill
        label={label}
        value={chip}
        aria-label={name}
        spokenValue={spokenValue}
        isMenuOpen={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <MultiSelectFiltersMenu
        {...menu}
        label={label}
        value={pending ?? value}
        onSelect={(selected) => setPending(selected.map((option) => option.value))}
        width={width}
        anchorEl={anchor}
        onClose={close}
      />
    </>
  );
}
