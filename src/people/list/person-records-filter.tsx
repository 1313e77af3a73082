import { Box, IconButton, Stack } from '@mui/material';
import { useEffect, useState } from 'react';
import { AppIcon } from '../../ui/app-icon.tsx';
import { useDebounce } from '../../ui/debounce.ts';
import { ChoiceFilterPill } from '../../ui/filters/choice-filter-pill.tsx';
import { OptionsFilterPill } from '../../ui/filters/options-filter-pill.tsx';
import { SearchField } from '../../ui/filters/search-field.tsx';
import { usePillsVisibility } from '../../ui/filters/use-pills-visibility.ts';
import { TYPES_FILTERS_OPTIONS } from '../person-types.ts';
import { SORTING_ORDER_OPTIONS } from '../persons.ts';
import { usePeopleStore } from './people-store.ts';

const REST_MS = 700;
const ALL_TYPES = TYPES_FILTERS_OPTIONS.map(({ value }) => value);

/** Search, filters and order of the list of persons. */
export function PersonRecordsFilter({ isFetching }: { isFetching: boolean }) {
  const { filters, setFilters, reset } = usePeopleStore();
  const [text, setText] = useState(filters.description);
  const rested = useDebounce(text, REST_MS);
  const { arePillsVisible, onSearchFocusChange } = usePillsVisibility();
  useEffect(() => {
    // Depends on both, so that a text is also found that is typed again right after a reset.
    if (text === rested) setFilters({ description: text });
  }, [text, rested, setFilters]);

  const { tag, orderBy } = filters;
  const areAllTypes = tag.length === 0 || tag.length === ALL_TYPES.length;
  return (
    <Stack
      direction="row"
      sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 0.75, px: { xs: 1, sm: 2 }, py: 1.5 }}
    >
      <Box sx={{ flex: { xs: 1, md: 'none' } }}>
        <SearchField
          aria-label="search-people"
          placeholder="Search for a person record by name, email or phone number"
          value={text}
          onChange={setText}
          onFocus={() => onSearchFocusChange(true)}
          onBlur={() => onSearchFocusChange(false)}
          isLoading={isFetching}
          width={200}
          focusedWidth={470}
        />
      </Box>
      {!arePillsVisible && (
        <IconButton
          aria-label="Show filters"
          // "Tab" leads to the pills themselves, which takes this button away.
          tabIndex={-1}
          onClick={() => onSearchFocusChange(false)}
          sx={{ display: { xs: 'none', md: 'inline-flex' } }}
        >
          <AppIcon icon="mdi:filter-list" />
        </IconButton>
      )}
      {/*
       * Filter pills. Narrow windows give them a line of their own. Hidden pills can still be reached: "Tab"
       * leads from the search field to the first one.
       */}
      <Stack
        direction="row"
        sx={{
          gap: 0.75,
          order: { xs: 1, md: 0 },
          width: { xs: '100%', md: 'auto' },
          ...(!arePillsVisible && { position: { md: 'absolute' }, transform: { md: 'scale(0)' } }),
        }}
      >
        <OptionsFilterPill
          label="Type"
          aria-label="filter-type"
          chip={areAllTypes ? 'All' : tag.length}
          options={TYPES_FILTERS_OPTIONS}
          value={areAllTypes ? ALL_TYPES : tag}
          onChange={(chosen) => setFilters({ tag: chosen })}
          showSearch={false}
        />
        <ChoiceFilterPill
          aria-label="filter-sort"
          options={SORTING_ORDER_OPTIONS}
          filterValue={orderBy}
          setFilterValue={(chosen) => setFilters({ orderBy: chosen })}
        />
      </Stack>
      <IconButton
        aria-label="Reset filters"
        title="Reset filters"
        onClick={() => {
          reset();
          setText('');
        }}
        sx={{ ml: 'auto' }}
      >
        <AppIcon icon="material-symbols:refresh" sx={{ color: 'error.main' }} />
      </IconButton>
    </Stack>
  );
}
