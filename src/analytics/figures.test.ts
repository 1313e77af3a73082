import { expect, it } from 'vitest';
import type { AnalyticsDay } from './analytics.ts';
import {
  formatDay,
  getAvgCallDuration,
  getCallLengthStatus,
  getConnectPercentage,
  getOthers,
} from './figures.ts';

it('puts connected calls into proportion', () => {
  const shares = [
    [29, 100, 29],
    [57, 100, 57],
    [2, 3, 66],
    [0, 0, 0],
  ] as const;
  for (const [totalConnects, totalMeetings, share] of shares) {
    expect(getConnectPercentage({ totalConnects, totalMeetings })).toBe(share);
  }
});

it.each([
  { minutes: 2, connects: 0, average: 0, status: 'Good' },
  { minutes: 0, connects: 0, average: 0, status: 'Needs work' },
  { minutes: 10, connects: 4, average: 2, status: 'Good' },
  { minutes: 50, connects: 7, average: 7, status: 'Good' },
])('calls an average of $average min over $minutes min $status', ({ minutes, connects, average, status }) => {
  expect(getAvgCallDuration(minutes, connects)).toBe(average);
  expect(getCallLengthStatus(minutes, average)).toBe(status);
});

const DAY: AnalyticsDay = {
  date: '2026-03-05',
  totalMeetings: 10,
  totalLocalMeetings: 2,
  totalBotMeetings: 1,
  totalPhoneMeetings: 4,
  totalPhoneInboundMeetings: 0,
  totalPhoneOutboundMeetings: 0,
  totalUploadMeetings: 1,
  totalVoicemailMeetings: 0,
  totalTimeOnMeetings: 0,
};

it('counts what has no source of its own, never less than none', () => {
  expect(getOthers(DAY)).toBe(2);
  expect(getOthers({ ...DAY, totalMeetings: 7 })).toBe(0);
});

it('names days whatever the time zone here', () => {
  expect(formatDay(DAY.date)).toBe('Mar 5');
});
