import type { AnalyticsDay, AnalyticsTotals } from './analytics.ts';
import { ANALYTICS_SOURCES } from './analytics-sources.ts';

/** Whole minutes; the service may send sums of seconds as text. */
export const toMinutes = (seconds: number | string) => Math.floor(Number(seconds) / 60);

/** Average length of a connected call in whole minutes. */
export const getAvgCallDuration = (totalMinutes: number, totalConnects: number) =>
  totalConnects === 0 ? 0 : Math.floor(totalMinutes / totalConnects);

// Multiplied first: 29 of 100 would otherwise come out as 28.999….
export const getConnectPercentage = ({
  totalConnects,
  totalMeetings,
}: Pick<AnalyticsTotals, 'totalConnects' | 'totalMeetings'>) =>
  totalMeetings === 0 ? 0 : Math.floor((totalConnects * 100) / totalMeetings);

type CallLengthStatus = 'Good' | 'Average' | 'Needs work';

export function getCallLengthStatus(totalMinutes: number, avgCallDuration: number): CallLengthStatus {
  const ratio = (totalMinutes / avgCallDuration) * 100;
  if (ratio >= 60) return 'Good';
  return ratio >= 25 ? 'Average' : 'Needs work';
}

export type ChipColor = 'success' | 'warning' | 'error';

const CHIP_COLORS: Record<string, ChipColor> = { Average: 'warning', 'Needs work': 'error' };

export const getChipColor = (value: string): ChipColor => CHIP_COLORS[value] ?? 'success';

/** Number of the day's calls whose source has no total of its own. */
export function getOthers(day: AnalyticsDay): number {
  let others = day.totalMeetings;
  for (const { total, partOf } of ANALYTICS_SOURCES) if (total && !partOf) others -= day[total];
  return Math.max(others, 0);
}

/** Whether the window spans more than a year, so that "Mar 5" may name several of its days. */
export const isLongWindow = (days: readonly AnalyticsDay[]) => days.length > 366;

const dateFormat = (parts: Intl.DateTimeFormatOptions) => {
  const format = new Intl.DateTimeFormat('en-US', { month: 'short', timeZone: 'UTC', ...parts });
  return (date: string) => format.format(new Date(date));
};

/** Formats a day such as "2026-03-05" as "Mar 5". */
export const formatDay = dateFormat({ day: 'numeric' });
export const formatDayOfYear = dateFormat({ day: 'numeric', year: 'numeric' });
export const formatMonth = dateFormat({ year: 'numeric' });
