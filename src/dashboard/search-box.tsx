import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import { useEffect, useRef, useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { INITIAL_FILTERS, useDashboardStore } from './dashboard-store.ts';

const REST_MS = 1000;

interface Props {
  onFocusChange: (hasFocus: boolean) => void;
  isLoading: boolean;
}

/** Searches the meetings by name, once the typed text has rested for a second. */
export function SearchBox({ onFocusChange, isLoading }: Props) {
  const [text, setText] = useState(() => useDashboardStore.getState().filters.description);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // A reset empties the box too, also of text that was not searched for yet.
  useEffect(() => {
    const unsubscribe = useDashboardStore.subscribe(({ filters }, before) => {
      if (filters !== INITIAL_FILTERS && filters.description === before.filters.description) return;
      clearTimeout(timer.current);
      setText(filters.description);
    });
    return () => {
      unsubscribe();
      clearTimeout(timer.current);
    };
  }, []);

  const type = (newText: string) => {
    setText(newText);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      useDashboardStore.getState().setFilters({ description: newText });
    }, REST_MS);
  };

  return (
    <InputBase
      value={text}
      placeholder="Search"
      onChange={(event) => type(event.target.value)}
      onFocus={() => onFocusChange(true)}
      onBlur={() => onFocusChange(false)}
      inputProps={{ 'aria-label': 'search-meetings', type: 'search', maxLength: 255 }}
      endAdornment={
        <Box
          sx={{
            display: 'grid',
            placeItems: 'center',
            flexShrink: 0,
            width: 34,
            height: 26,
            borderRadius: 100,
            color: text ? 'primary.contrastText' : 'text.secondary',
            bgcolor: text ? 'primary.main' : undefined,
          }}
        >
          <AppIcon icon={isLoading ? 'mdi:dots-horizontal' : 'mdi:magnify'} fontSize="small" />
        </Box>
      }
      sx={{
        height: 28,
        width: { xs: '100%', md: 100 },
        pl: 1.5,
        flexShrink: { xs: 1, md: 0 },
        typography: 'body2',
        border: 1,
        borderColor: 'greyBase.90',
        borderRadius: 100,
        bgcolor: 'background.paper',
        overflow: 'hidden',
        transition: 'width 0.3s',
        '&.Mui-focused': { width: { xs: '100%', md: 400 }, borderColor: 'primary.main' },
        '& input::-webkit-search-cancel-button': { display: 'none' },
      }}
    />
  );
}
