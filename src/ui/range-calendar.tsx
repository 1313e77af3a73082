import { addMonths } from 'date-fns/addMonths';
import { endOfDay } from 'date-fns/endOfDay';
import { startOfDay } from 'date-fns/startOfDay';
import { subMonths } from 'date-fns/subMonths';
import { DayPicker } from 'react-day-picker';
import { CalendarFrame } from './calendar-frame.tsx';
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
    <CalendarFrame>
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
    </CalendarFrame>
  );
}
