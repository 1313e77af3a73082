// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { EMPTY_MEETING } from '../meetings/meeting-states.ts';
import { ThemeProvider } from '../ui/theme-provider.tsx';
import { MeetingList } from './day-meetings.tsx';

afterEach(cleanup);

it('waits no longer at once than timers can, which would otherwise fire without end', () => {
  const setTimer = vi.spyOn(globalThis, 'setTimeout');
  const startTime = new Date(Date.now() + 40 * 86_400_000).toISOString();
  const meetings = [{ ...EMPTY_MEETING, startTime, endTime: startTime }];
  const list = { isSelectedDateToday: false, isScheduledMeetingLoading: false, onEventClick: () => {} };
  render(
    <ThemeProvider>
      <MeetingList {...list} scheduledMeetings={meetings} />
    </ThemeProvider>,
  );
  const waits = setTimer.mock.calls.map(([, wait = 0]) => wait);
  expect(Math.max(...waits)).toBeGreaterThan(0);
  expect(Math.max(...waits)).toBeLessThan(2 ** 31);
});
