import { Box, Divider, InputAdornment, Popover, type PopoverProps, TextField } from '@mui/material';
import { type KeyboardEvent, type ReactNode, useRef } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { LongMenuList } from './long-menu-list.tsx';

/** Mark of an entry that ArrowDown skips on its way from the search field to the first option. */
export const SKIPPED = { 'data-skipped': true };

interface Props extends Pick<PopoverProps, 'anchorEl' | 'anchorOrigin' | 'transformOrigin'> {
  onClose: () => void;
  /** The search text and its setter; without them there is no search field. */
  search?: [text: string, setText: (text: string) => void];
  placeholder?: string;
  label: string;
  width?: number | string;
  /** Menu items, each with a key. */
  children: ReactNode;
}

/** Menu with a search field; it is open while it has an anchor. */
export function SearchPopover({
  anchorEl,
  onClose,
  search,
  placeholder = 'Search...',
  label,
  width,
  children,
  ...position
}: Props) {
  const list = useRef<HTMLUListElement>(null);

  const leaveField = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown') return;
    event.preventDefault();
    const options = '[role^="menuitem"]:not([aria-disabled="true"], [data-skipped]), button';
    list.current?.querySelector<HTMLElement>(options)?.focus();
  };

  return (
    <Popover
      open={Boolean(anchorEl)}
      anchorEl={anchorEl}
      onClose={onClose}
      onKeyDown={(event) => event.key === 'Tab' && onClose()}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      slotProps={{ paper: { sx: { width, minWidth: 200, maxWidth: 'calc(100vw - 32px)', mt: 0.5 } } }}
      {...position}
    >
      {search && (
        <>
          <Box sx={{ p: 1 }}>
            <TextField
              autoFocus
              fullWidth
              size="small"
              placeholder={placeholder}
              value={search[0]}
              onChange={(event) => search[1](event.target.value)}
              onKeyDown={leaveField}
              slotProps={{
                htmlInput: { 'aria-label': placeholder, maxLength: 255 },
                input: {
                  startAdornment: (
                    <InputAdornment position="start">
                      <AppIcon icon="mdi:magnify" fontSize="small" />
                    </InputAdornment>
                  ),
                },
              }}
            />
          </Box>
          <Divider />
        </>
      )}
      <LongMenuList
        ref={list}
        aria-label={label}
        autoFocusItem={!search}
        sx={{ maxHeight: 300, overflowY: 'auto' }}
      >
        {children}
      </LongMenuList>
    </Popover>
  );
}
