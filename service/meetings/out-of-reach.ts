import type { Meeting } from '../../src/meetings/meeting.ts';
import { findSendable, isCutOff, systemIn } from '../integrations/tracking-system.ts';
import { kind, type Store } from '../server/store.ts';

/** Meetings of which a disconnected tracking system has too little or too much. */
const waitingMeetings = kind<{ teamId: string; system: string; meetingId?: string }>('waiting-notes', {
  isOfMeeting: true,
});

/** Whether a record's system is disconnected. The meeting's results are then sent or taken back afterwards. */
export function isOutOfReach(store: Store, { $id: meetingId, teamId }: Meeting, contactId: string): boolean {
  const system = systemIn(contactId);
  if (!isCutOff(store, teamId, system)) return false;
  store.save(waitingMeetings, `${meetingId} ${system}`, { teamId, system, meetingId });
  return true;
}

/** Takes the next meetings that have waited for a tracking system which is connected again. */
export const takeReachable = (store: Store): string[] =>
  findSendable(store, waitingMeetings).map(({ $id, meetingId = $id }) => {
    store.remove(waitingMeetings, $id);
    return meetingId;
  });
