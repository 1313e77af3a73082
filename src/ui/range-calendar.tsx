import Box from '@mui/material/Box';
import { addMonths } from 'date-fns/addMonths';
import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { subMonths } from 'date-fns/subMonths';
import { DayPicker } from 'react-day-picker';
import 'react-day-picker/style.css';
import type { DateRange } from './date-range.ts';

interface Props {
  range: DateRange | undefined;
  onChange: (range: DateRange | undefined) => void;
  today: Date;
  /** How many months after the current one can be reached. */
  monthsAhead?: number;
}

const toDate = (text: string | undefined) => (text ? new Date(text) : undefined);

/** Two months side by side, last month first, in which a span of whole days is picked. */
export function RangeCalendar({ range, onChange, today, monthsAhead }: Props) {
  return (
    <Box
      sx={{
        '& .rdp-root': {
          '--rdp-accent-color': (theme) => theme.palette.primary.main,
          '--rdp-accent-background-color': (theme) => theme.palette.purpleBase[98],
          '--rdp-day-width': '36px',
          '--rdp-day-height': '36px',
          '--rdp-day_button-width': '34px',
          '--rdp-day_button-height': '34px',
          '--rdp-nav-height': '40px',
          '--rdp-months-gap': '24px',
        },
        typography: 'body2',
        '& .rdp-selected': { fontSize: 'inherit' },
        '& .rdp-month_caption': { justifyContent: 'center', fontSize: 16 },
        '& .rdp-nav': { insetInlineStart: 0, justifyContent: 'space-between', pointerEvents: 'none' },
        '& .rdp-nav button': { pointerEvents: 'auto' },
        '& .rdp-today:not(.rdp-outside) .rdp-day_button': {
          border: '1px solid',
          borderColor: 'primary.main',
        },
      }}
    >
      <DayPicker
        mode="range"
        numberOfMonths={2}
        defaultMonth={subMonths(today, 1)}
        endMonth={monthsAhead === undefined ? undefined : addMonths(today, monthsAhead)}
        today={today}
        disabled={{ after: endOfDay(today) }}
        selected={range && { from: toDate(range.from), to: toDate(range.to) }}
        onSelect={(picked) =>
          onChange(
            picked && {
              from: picked.from && startOfDay(picked.from).toISOString(),
              to: picked.to && endOfDay(picked.to).toISOString(),
            },
          )
        }
      />
    </Box>
  );
}
