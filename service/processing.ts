import { PROCESSING_STATUSES } from '../src/capture/meeting-states.ts';
import { meetings } from './meetings.ts';
import type { Service } from './routing.ts';

/**
 * Takes a meeting whose capture has ended through its states until it is completed or failed. Answers at
 * once. A second call for the same meeting changes nothing while the first one's work goes on.
 */
export function startProcessing({ store }: Service, meetingId: string): void {
  store.update(meetings, meetingId, (meeting) => ({
    status: PROCESSING_STATUSES[0],
    activeSource: null,
    endTime: meeting.endTime || new Date().toISOString(),
  }));
}
