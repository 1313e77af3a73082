import { addYears } from 'date-fns/addYears';
import { startOfDay } from 'date-fns/startOfDay';
import { DayPicker } from 'react-day-picker';
import { CalendarFrame } from './calendar-frame.tsx';

interface Props {
  day: Date | undefined;
  onChange: (day: Date) => void;
}

const YEARS_AHEAD = 10;

/** Calendar of one month to pick a day. */
export function DayPickerCalendar({ day, onChange }: Props) {
  return (
    <CalendarFrame>
      <DayPicker
        mode="single"
        required
        autoFocus
        showOutsideDays
        captionLayout="dropdown"
        endMonth={addYears(new Date(), YEARS_AHEAD)}
        defaultMonth={day}
        selected={day}
        onSelect={(picked) => onChange(startOfDay(picked))}
      />
    </CalendarFrame>
  );
}
