import { isLive } from '../../src/meetings/meeting-states.ts';
import { personsHeldWith } from '../people/held-with.ts';
import type { Store } from '../server/store.ts';
import { meetings } from './meetings.ts';

/** Notes with whom a meeting was held, once it has ended. A private one is its owner's matter alone. */
export function notePersons(store: Store, meetingId: string): void {
  store.transaction(() => {
    const meeting = store.get(meetings, meetingId);
    if (!meeting || isLive(meeting) || meeting.status === 'cancelled') return;
    store.update(meetings, meetingId, { personIds: meeting.private ? [] : personsHeldWith(store, meeting) });
  });
}
