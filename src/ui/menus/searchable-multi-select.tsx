import { MenuItem } from '@mui/material';
import { useState } from 'react';
import { OverflowSpan } from '../overflow-span.tsx';
import { containsText } from '../text.ts';
import { CheckboxMenuItem } from './option-menu.tsx';
import { PickerButton } from './picker-button.tsx';
import { SearchPopover, SKIPPED } from './search-popover.tsx';
import type { MenuOption } from './searchable-menu.tsx';

interface Props {
  value: MenuOption[];
  options: MenuOption[];
  /** Called with the whole new selection after each change; the latest choice is the last one. */
  onChange: (selected: MenuOption[]) => void;
  /** Name of one option's kind, such as "Language". */
  label: string;
  disabled?: boolean;
}

/** Button with the number of chosen options. Its menu stays open while options are chosen. */
export function SearchableMultiSelect({ value, options, onChange, label, disabled }: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [text, setText] = useState('');
  const shown = options.filter(({ name }) => containsText(name, text));
  const isChosen = ({ id }: MenuOption) => value.some((option) => option.id === id);

  const close = () => {
    setAnchor(null);
    setText('');
  };
  const toggle = (option: MenuOption) =>
    onChange(isChosen(option) ? value.filter(({ id }) => id !== option.id) : [...value, option]);

  return (
    <>
      <PickerButton
        label={label}
        isOpen={anchor !== null}
        disabled={disabled}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {`${value.length} ${label}${value.length === 1 ? '' : 's'} Selected`}
      </PickerButton>
      <SearchPopover
        anchorEl={anchor}
        onClose={close}
        search={[text, setText]}
        placeholder="Search for an option"
        label={label}
        width={300}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        {value.length > 0 && (
          <MenuItem
            key="clear"
            {...SKIPPED}
            onClick={() => {
              onChange([]);
              close();
            }}
            sx={{ justifyContent: 'center', fontWeight: 700 }}
          >
            Clear All
          </MenuItem>
        )}
        {shown.map((option) => (
          <CheckboxMenuItem key={option.id} checked={isChosen(option)} onClick={() => toggle(option)}>
            <OverflowSpan>{option.name}</OverflowSpan>
          </CheckboxMenuItem>
        ))}
        {shown.length === 0 && (
          <MenuItem key="none" disabled sx={{ justifyContent: 'center' }}>
            No options found
          </MenuItem>
        )}
      </SearchPopover>
    </>
  );
}
