import { Box, Button, Popover } from '@mui/material';
import { useState } from 'react';
import { useController } from 'react-hook-form';
import { AppIcon } from '../app-icon.tsx';
import {
  type DateRange,
  formatDateRange,
  getAnalyticsPredefinedRanges,
  isAllTimeRange,
  rangeOfToday,
} from '../date-range.ts';
import { lazyPart } from '../lazy-part.tsx';
import { useToday } from '../use-today.ts';

const RangeCalendar = lazyPart(
  async () => (await import('../range-calendar.tsx')).RangeCalendar,
  'The calendar',
);

/** Form field for a date range, with presets and a calendar. */
export function DateRangeFilters() {
  const today = useToday();
  const { field } = useController({ name: 'dateRange' });
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const range = rangeOfToday(field.value as DateRange | undefined, today) ?? {};
  const text = isAllTimeRange(range) ? 'All Time' : formatDateRange(range, ' to ') || 'Select Option';

  return (
    <>
      <Button
        fullWidth
        variant="outlined"
        color="grey"
        aria-label={`Date Range: ${text}`}
        aria-haspopup="dialog"
        aria-expanded={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
        endIcon={<AppIcon icon="mdi:calendar-range-outline" />}
        sx={{ justifyContent: 'space-between', textTransform: 'none', minHeight: 40 }}
      >
        {text}
      </Button>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{
          paper: {
            role: 'dialog',
            'aria-label': 'Date range',
            sx: { p: 2, maxWidth: 'min(620px, 100vw - 32px)' },
          },
        }}
      >
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mb: 2 }}>
          {getAnalyticsPredefinedRanges(today).map((preset) => (
            <Button
              key={preset.label}
              size="small"
              variant="outlined"
              onClick={() => {
                field.onChange(preset.range);
                setAnchor(null);
              }}
            >
              {preset.label}
            </Button>
          ))}
        </Box>
        {/* The calendar's size, reserved while it loads: the popover is placed only once, when it opens. */}
        <Box sx={{ minHeight: { xs: 620, sm: 310 } }}>
          <RangeCalendar range={range} onChange={field.onChange} today={today} />
        </Box>
        {/* In narrow windows, nothing is left beside the popover that could be pressed to close it. */}
        <Box
          sx={{
            display: { md: 'none' },
            position: 'sticky',
            bottom: -16,
            zIndex: 2,
            m: -2,
            mt: 0,
            p: 2,
            bgcolor: 'background.paper',
          }}
        >
          <Button fullWidth size="small" variant="contained" onClick={() => setAnchor(null)}>
            Done
          </Button>
        </Box>
      </Popover>
    </>
  );
}
