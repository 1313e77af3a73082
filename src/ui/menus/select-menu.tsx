import { Menu, MenuItem } from '@mui/material';
import { useState } from 'react';
import { OverflowSpan } from '../overflow-span.tsx';
import { PickerButton } from './picker-button.tsx';
import type { MenuOption } from './searchable-menu.tsx';

interface Props {
  label: string;
  value?: MenuOption;
  options: MenuOption[];
  onChange: (option: MenuOption) => void;
  placeholder?: string;
  disabled?: boolean;
  saving?: boolean;
}

/** Button that shows the chosen option and opens a short menu without a search field. */
export function SelectMenu({
  label,
  value,
  options,
  onChange,
  placeholder = 'Select an option',
  ...button
}: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const choose = (option: MenuOption) => {
    onChange(option);
    setAnchor(null);
  };
  return (
    <>
      <PickerButton
        {...button}
        label={label}
        isOpen={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {value?.name ?? placeholder}
      </PickerButton>
      <Menu
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{
          paper: { sx: { minWidth: anchor?.offsetWidth, maxWidth: 'calc(100vw - 32px)', maxHeight: 300 } },
          list: { 'aria-label': label },
        }}
      >
        {options.map((option) => (
          <MenuItem key={option.id} selected={option.id === value?.id} onClick={() => choose(option)}>
            <OverflowSpan>{option.name}</OverflowSpan>
          </MenuItem>
        ))}
      </Menu>
    </>
  );
}
