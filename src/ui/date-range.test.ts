import { expect, it } from 'vitest';
import {
  formatDateRange,
  getAnalyticsPredefinedRanges,
  getPredefinedRanges,
  isAllTimeRange,
  rangeOfToday,
} from './date-range.ts';

const MONDAY = new Date(2026, 2, 9, 15);
const TUESDAY = new Date(2026, 2, 10, 8);

it('lets a chosen preset follow the date, and keeps picked days', () => {
  const week = getPredefinedRanges(MONDAY).find(({ label }) => label === '7 Days')?.range;
  expect(formatDateRange(week!)).toBe('Mar 02, 2026 - Mar 09, 2026');
  // As it comes back from the browser's storage.
  const stored = JSON.parse(JSON.stringify(week));
  expect(formatDateRange(rangeOfToday(stored, TUESDAY)!)).toBe('Mar 03, 2026 - Mar 10, 2026');
  const picked = { from: week?.from, to: week?.to };
  expect(rangeOfToday(picked, TUESDAY)).toBe(picked);
  expect(rangeOfToday(undefined, TUESDAY)).toBeUndefined();
  expect(formatDateRange({ from: week?.from })).toBe('');
});

it('knows the range that stands for all time, also on the next day', () => {
  const [allTime, today] = getAnalyticsPredefinedRanges(MONDAY);
  expect(isAllTimeRange(allTime!.range!, MONDAY)).toBe(true);
  expect(isAllTimeRange(rangeOfToday(allTime!.range, TUESDAY)!, TUESDAY)).toBe(true);
  expect(isAllTimeRange(today!.range!, MONDAY)).toBe(false);
});
