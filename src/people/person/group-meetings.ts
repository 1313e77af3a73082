import type { Meeting } from '../../meetings/meeting.ts';
import { getShortDateTime } from '../../ui/dates.ts';

export interface MeetingGroup {
  /** Minute in which the meetings began. */
  key: string;
  /** The longest meeting, which represents the group. */
  primary: Meeting;
  others: Meeting[];
}

/** Groups meetings that began in the same minute: they record one conversation for several members. */
export function groupMeetings(meetings: Meeting[]): MeetingGroup[] {
  const groups = Map.groupBy(meetings, ({ startTime }) => getShortDateTime(startTime));
  return [...groups].map(([key, members]) => {
    const primary = members.reduce((longest, meeting) =>
      (meeting.duration ?? 0) > (longest.duration ?? 0) ? meeting : longest,
    );
    return { key, primary, others: members.filter((meeting) => meeting !== primary) };
  });
}
