import { useEffect, useRef, useState } from 'react';
import { SearchField } from '../ui/filters/search-field.tsx';
import { INITIAL_FILTERS, useDashboardStore } from './dashboard-store.ts';

const REST_MS = 1000;

interface Props {
  onFocusChange: (hasFocus: boolean) => void;
  isLoading: boolean;
}

/** Search for meetings by name, which begins once the typed text has rested for a second. */
export function SearchBox({ onFocusChange, isLoading }: Props) {
  const [text, setText] = useState(() => useDashboardStore.getState().filters.description);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // A reset also empties text that was not searched for yet.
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
    <SearchField
      value={text}
      placeholder="Search"
      aria-label="search-meetings"
      onChange={type}
      onFocus={() => onFocusChange(true)}
      onBlur={() => onFocusChange(false)}
      isLoading={isLoading}
      width={100}
      focusedWidth={400}
    />
  );
}
