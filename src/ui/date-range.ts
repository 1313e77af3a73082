import { endOfDay } from 'date-fns/endOfDay';
import { format } from 'date-fns/format';
import { isSameDay } from 'date-fns/isSameDay';
import { startOfDay } from 'date-fns/startOfDay';
import { startOfMonth } from 'date-fns/startOfMonth';
import { subDays } from 'date-fns/subDays';

/** Range of days as ISO 8601 strings; while it is being picked, either end may be missing. */
export interface DateRange {
  from?: string;
  to?: string;
  /** Label of the chosen preset, whose ends move on with the current day. */
  preset?: string;
}

interface DateRangePreset {
  label: string;
  /** Undefined for all time. */
  range?: DateRange;
}

const STARTS: [label: string, startOf: (today: Date) => Date][] = [
  ['Today', startOfDay],
  ['7 Days', (today) => startOfDay(subDays(today, 7))],
  ['14 Days', (today) => startOfDay(subDays(today, 14))],
  ['30 Days', (today) => startOfDay(subDays(today, 30))],
  ['60 Days', (today) => startOfDay(subDays(today, 60))],
  ['This Month', startOfMonth],
];

export function getPredefinedRanges(today: Date): DateRangePreset[] {
  const to = endOfDay(today).toISOString();
  const ranges = STARTS.map(([label, startOf]) => ({
    label,
    range: { from: startOf(today).toISOString(), to, preset: label },
  }));
  return [{ label: 'All Time' }, ...ranges];
}

/** Presets for analytics. There, no range means the default one, so "All Time" has a range too. */
export function getAnalyticsPredefinedRanges(today: Date): DateRangePreset[] {
  const from = new Date(1970, 0, 1).toISOString();
  const to = endOfDay(today).toISOString();
  return getPredefinedRanges(today).map(({ label, range }) => ({
    label,
    range: range ?? { from, to, preset: label },
  }));
}

export function isAllTimeRange({ from, to }: DateRange, now = new Date()): boolean {
  return Boolean(from && to && isSameDay(from, new Date(1970, 0, 1)) && isSameDay(to, now));
}

/** The range for today: "7 Days", chosen a week ago, now means the last seven days. */
export function rangeOfToday(range: DateRange | undefined, today: Date): DateRange | undefined {
  const preset = getAnalyticsPredefinedRanges(today).find(({ label }) => label === range?.preset);
  return preset?.range ?? range;
}

/** "Mar 05, 2025 - Mar 08, 2025"; empty while an end is missing. */
export function formatDateRange({ from, to }: DateRange, separator = ' - '): string {
  return from && to ? [from, to].map((end) => format(end, 'MMM dd, yyyy')).join(separator) : '';
}
