import type { AnalyticsDay } from './analytics.ts';
import { ANALYTICS_SOURCES } from './analytics-sources.ts';
import { getOthers } from './figures.ts';

export interface Line {
  dataKey: string;
  label: string;
  stroke: string;
  /** Number of the line's calls on one day. */
  countOf: (day: AnalyticsDay) => number;
}

const SOURCE_LINES = ANALYTICS_SOURCES.flatMap(({ label, stroke, total }): Line[] =>
  total && stroke
    ? [{ dataKey: label.toLowerCase().replace(' ', '-'), label, stroke, countOf: (day) => day[total] }]
    : [],
);

/** Lines of the calls chart. */
export const LINES: Line[] = [
  { dataKey: 'total', label: 'Total', stroke: '#FF4747', countOf: (day) => day.totalMeetings },
  ...SOURCE_LINES,
  { dataKey: 'others', label: 'Others', stroke: '#20B2AA', countOf: getOthers },
];

export const dataKeys = LINES.map(({ dataKey }) => dataKey);
