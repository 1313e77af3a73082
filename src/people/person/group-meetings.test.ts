import { expect, test } from 'vitest';
import { EMPTY_MEETING } from '../../meetings/meeting-states.ts';
import { groupMeetings } from './group-meetings.ts';

test('meetings of one minute stand behind the longest of them', () => {
  const meeting = ($id: string, time: string, duration: number | null) =>
    ({ ...EMPTY_MEETING, $id, startTime: new Date(`2025-01-05T${time}`).toISOString(), duration }) as const;
  const groups = groupMeetings([
    meeting('a', '10:16:00', 60),
    meeting('b', '10:15:40', null),
    meeting('c', '10:15:20', 90),
    meeting('d', '10:15:05', 90),
  ] as Parameters<typeof groupMeetings>[0]);
  expect(groups.map(({ primary, others }) => [primary.$id, ...others.map(({ $id }) => $id)])).toEqual([
    ['a'],
    ['c', 'b', 'd'],
  ]);
});
