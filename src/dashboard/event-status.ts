import type { Meeting } from '../meetings/meeting.ts';

/** State of a meeting on the calendar. */
export type EventStatus = 'past' | 'current' | 'future' | 'default';

export function getEventStatus(
  { status, startTime, endTime }: Pick<Meeting, 'status' | 'startTime' | 'endTime'>,
  now = Date.now(),
): EventStatus {
  const start = Date.parse(startTime);
  const end = Date.parse(endTime);
  if (status === 'completed') return 'past';
  if (start > now) return 'future';
  if (status === 'created') return 'current';
  if (start < now && end > now) return 'current';
  return start < now && end < now ? 'past' : 'default';
}

const LIVE = { bgcolor: 'primary.light', color: 'grey.contrastText' };

/** Colours of a tile on the calendar. */
export const CALENDAR_EVENT_COLORS = {
  past: { bgcolor: 'elevation.5', color: 'text.tertiary' },
  current: LIVE,
  future: { bgcolor: 'elevation.1', color: 'text.primary' },
  default: LIVE,
};

/** Colours of the details dialog's title bar. */
export const CALENDAR_HEADER_COLORS = {
  past: { bgcolor: 'elevationDark.5', color: 'text.tertiary' },
  current: LIVE,
  future: {
    bgcolor: 'elevation.2',
    color: 'text.primary',
    borderBottom: '1px solid',
    borderColor: 'elevation.5',
  },
  default: LIVE,
};

export const CLOSE_ICON_COLORS = {
  past: 'primary.contrastText',
  current: 'primary.contrastText',
  future: 'text.secondary',
  default: 'primary.contrastText',
};
