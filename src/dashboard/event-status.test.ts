import { expect, it } from 'vitest';
import type { MeetingStatus } from '../meetings/meeting.ts';
import { type EventStatus, getEventStatus } from './event-status.ts';

it('places a meeting in the day by its status first, then by its times', () => {
  const cases: [MeetingStatus, start: string, end: string, EventStatus][] = [
    ['created', '13:00', '14:00', 'future'],
    ['created', '08:00', '09:00', 'current'],
    ['completed', '13:00', '14:00', 'past'],
    ['cancelled', '08:00', '09:00', 'past'],
    ['pending', '11:00', '13:00', 'current'],
    ['failed', '13:00', '14:00', 'future'],
    ['failed', '11:00', '', 'default'],
  ];
  const at = (time: string) => time && `2026-03-02T${time}:00Z`;
  for (const [status, start, end, expected] of cases) {
    const meeting = { status, startTime: at(start), endTime: at(end) };
    expect(getEventStatus(meeting, Date.parse(at('12:00'))), `${status} ${start}`).toBe(expected);
  }
});
