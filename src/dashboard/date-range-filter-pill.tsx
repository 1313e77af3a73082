import { Box, Button, CircularProgress, ListItemButton, Popover, Stack } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { type DateRange, formatDateRange, getPredefinedRanges, rangeOfToday } from '../ui/date-range.ts';
import { FilterItemPill } from '../ui/filters/filter-item-pill.tsx';
import { lazyPart } from '../ui/lazy-part.tsx';
import { useToday } from '../ui/use-today.ts';
import type { DashboardFilters } from './dashboard-store.ts';

const RangeCalendar = lazyPart(
  async () => (await import('../ui/range-calendar.tsx')).RangeCalendar,
  'The calendar',
);

interface Props {
  filterValue: DateRange | undefined;
  setFilterValue: (filters: Pick<DashboardFilters, 'dateRange'>) => void;
}

/** Filter pill for a span of days, which takes effect with "Apply". */
export function DateRangeFilterPill({ filterValue, setFilterValue }: Props) {
  const today = useToday();
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const [pending, setPending] = useState(filterValue);
  const [applied, setApplied] = useState(filterValue);
  if (applied !== filterValue) {
    setApplied(filterValue);
    setPending(filterValue);
  }
  const isCompact = useMediaQuery('(max-width: 1729.95px)', { noSsr: true });
  const dates = filterValue && formatDateRange(rangeOfToday(filterValue, today) ?? {});
  const label = dates ?? (
    <>
      Date Range
      <AppIcon icon="mdi:all-inclusive" fontSize="small" sx={{ ml: 1 }} />
    </>
  );

  const close = () => setAnchor(null);
  const cancel = () => {
    setPending(filterValue);
    close();
  };
  const apply = () => {
    setFilterValue({ dateRange: pending });
    close();
  };

  return (
    <>
      <FilterItemPill
        label={isCompact ? '' : label}
        hideEndIcon={isCompact}
        startIcon={<AppIcon icon="material-symbols:date-range-outline" />}
        aria-label="filter-date-range"
        spokenValue={dates ?? 'All Time'}
        title={dates ?? 'All Time'}
        aria-haspopup="dialog"
        isMenuOpen={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
        sx={filterValue && isCompact ? { color: 'primary.main', borderColor: 'primary.main' } : undefined}
      />
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { role: 'dialog', 'aria-label': 'Date range' } }}
      >
        <Stack direction="row">
          <Box sx={{ p: 2, minWidth: 560, minHeight: 320, display: 'grid', placeItems: 'center' }}>
            <RangeCalendar
              range={pending}
              onChange={setPending}
              today={today}
              monthsAhead={3}
              waiting={<CircularProgress size={24} aria-label="Loading" />}
            />
          </Box>
          <Stack sx={{ width: 140, py: 2, borderLeft: 1, borderColor: 'divider' }}>
            {getPredefinedRanges(today).map((preset) => (
              <ListItemButton
                key={preset.label}
                selected={preset.label === (pending ? pending.preset : 'All Time')}
                onClick={() => setPending(preset.range)}
                sx={{ flexGrow: 0 }}
              >
                {preset.label}
              </ListItemButton>
            ))}
          </Stack>
        </Stack>
        <Stack
          direction="row"
          sx={{ justifyContent: 'flex-end', gap: 1, p: 1.5, borderTop: 1, borderColor: 'divider' }}
        >
          <Button variant="outlined" color="grey" size="small" onClick={cancel}>
            Cancel
          </Button>
          <Button variant="contained" size="small" onClick={apply}>
            Apply
          </Button>
        </Stack>
      </Popover>
    </>
  );
}
