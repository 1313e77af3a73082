import {
  Box,
  Divider,
  InputAdornment,
  Popover,
  type PopoverActions,
  type PopoverProps,
  TextField,
} from '@mui/material';
import { type KeyboardEvent, type ReactNode, useCallback, useRef } from 'react';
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
  /** The least width. The menu is as wide as its longest entry, within the window. */
  width?: number;
  /** Menu items, each with a key. */
  children: ReactNode;
}

const WIDEST = 'min(100vw - 32px, 800px)';
const atLeast = (width: number) => `min(${width}px, ${WIDEST})`;

/** Lets an open menu grow with entries that come later, and not shrink while somebody searches. */
function useGrowingPaper() {
  const action = useRef<PopoverActions>(null);
  const ref = useCallback((paper: HTMLDivElement) => {
    const observer = new ResizeObserver(() => {
      paper.style.minWidth = atLeast(paper.offsetWidth);
      action.current?.updatePosition();
    });
    observer.observe(paper);
    return () => observer.disconnect();
  }, []);
  return { action, ref };
}

/** Menu with a search field; it is open while it has an anchor. */
export function SearchPopover({
  anchorEl,
  onClose,
  search,
  placeholder = 'Search...',
  label,
  width = 200,
  children,
  ...position
}: Props) {
  const list = useRef<HTMLUListElement>(null);
  const { action, ref } = useGrowingPaper();

  const leaveField = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown') return;
    event.preventDefault();
    const options = '[role^="menuitem"]:not([aria-disabled="true"], [data-skipped]), button';
    list.current?.querySelector<HTMLElement>(options)?.focus();
  };

  return (
    <Popover
      open={Boolean(anchorEl)}
      action={action}
      anchorEl={anchorEl}
      onClose={onClose}
      onKeyDown={(event) => event.key === 'Tab' && onClose()}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      slotProps={{
        paper: { ref, sx: { minWidth: atLeast(width), width: 'max-content', maxWidth: WIDEST, mt: 0.5 } },
      }}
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
