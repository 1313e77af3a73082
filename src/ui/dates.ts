type DateLike = Date | string | number | null | undefined;

// Dates are English like the interface, with the month as a word, which every region understands.
const formatter = (options: Intl.DateTimeFormatOptions) => {
  const format = new Intl.DateTimeFormat('en-US', options);
  return (value: DateLike) => {
    const date = new Date(value ?? Number.NaN);
    return Number.isNaN(date.getTime()) ? '' : format.format(date);
  };
};

/** "March 5, 2025 at 3:07 PM" */
export const getLongDateTime = formatter({ dateStyle: 'long', timeStyle: 'short' });
/** "March 5, 2025" */
export const getLongDate = formatter({ dateStyle: 'long' });
/** "Mar 5, 2025, 3:07 PM" */
export const getShortDateTime = formatter({ dateStyle: 'medium', timeStyle: 'short' });
/** "Mar 5, 2025" */
export const getShortDate = formatter({ dateStyle: 'medium' });

/** "Mar 05, 2025", which lines up in a column. */
export const formatDate = formatter({ month: 'short', day: '2-digit', year: 'numeric' });
/** "3:07 PM" */
export const getTimeOfDay = formatter({ timeStyle: 'short' });

const NOON = 12;

/** Stored form of a day without a time: its noon in UTC, which is the same day in nearly every time zone. */
export const toStoredDay = (day: Date) =>
  new Date(Date.UTC(day.getFullYear(), day.getMonth(), day.getDate(), NOON)).toISOString();

/** Local beginning of a stored day. Earlier versions stored that itself, by the clock of the member who chose it. */
export function readStoredDay(value?: string): Date | undefined {
  const date = new Date(value || Number.NaN);
  if (Number.isNaN(date.getTime())) return undefined;
  const isNoon = date.getTime() % 86_400_000 === NOON * 3_600_000;
  return isNoon ? new Date(date.getUTCFullYear(), date.getUTCMonth(), date.getUTCDate()) : date;
}

/** Minutes and seconds: 754 gives "12:34", 6000 gives "100:00". */
export function formatTime(seconds: number) {
  const whole = Math.floor(seconds);
  return [Math.floor(whole / 60), whole % 60].map((part) => String(part).padStart(2, '0')).join(':');
}
