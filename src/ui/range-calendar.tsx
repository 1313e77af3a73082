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
  /** Number of months after the current one that can be shown; by default no limit. */
  monthsAhead?: number;
}

const toDate = (text: string | undefined) => (text ? new Date(text) : undefined);

/** Calendar of two months, the last and the current one, to pick a range of days. */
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
