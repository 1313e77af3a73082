import type { Meeting } from '../../meetings/meeting.ts';
import { getShortDateTime } from '../../ui/dates.ts';

export interface MeetingGroup {
  /** The minute in which they began. */
  key: string;
  /** The longest, which stands for all. */
  primary: Meeting;
  others: Meeting[];
}

/** One conversation may have several note-takers: meetings that began in the same minute belong together. */
export function groupMeetings(meetings: Meeting[]): MeetingGroup[] {
  const groups = Map.groupBy(meetings, ({ startTime }) => getShortDateTime(startTime));
  return [...groups].map(([key, members]) => {
    const primary = members.reduce((longest, meeting) =>
      (meeting.duration ?? 0) > (longest.duration ?? 0) ? meeting : longest,
    );
    return { key, primary, others: members.filter((meeting) => meeting !== primary) };
  });
}
