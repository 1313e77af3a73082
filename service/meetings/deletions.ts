import type { Meeting, Presser } from '../../src/meetings/meeting.ts';
import { daysPassed } from '../server/days-passed.ts';
import { newId } from '../server/ids.ts';
import { isMember, type MemberOfTeam } from '../server/records.ts';
import { kind, type Store } from '../server/store.ts';
import { meetingList, meetings } from './meetings.ts';

/** Meetings, by their ids, that are erased some time after, unless somebody needs them again by then. */
export const deletions = kind<{
  /** Day of the deletion, as `daysPassed` counts. */
  day: number;
  isErased?: boolean;
}>('deletions');

/** Has a meeting erased when its time to be restored is over. That begins now. */
const eraseLater = (store: Store, meetingId: string) =>
  store.save(deletions, meetingId, { day: daysPassed(store), isErased: false });

/** Deletes a meeting in such a way that it can be restored for a while. Returns the id of the deletion. */
export function markDeleted(store: Store, meetingId: string, deletedBy?: Presser): string {
  const deletionId = newId();
  store.transaction(() => {
    store.update(meetings, meetingId, { deletionId, deletedBy });
    eraseLater(store, meetingId);
  });
  return deletionId;
}

/** Has the private meetings of a member who has left erased later: nobody else could ever open or delete them. */
export function leavePrivateMeetings(store: Store, { teamId, accountId }: MemberOfTeam): void {
  const own = store.findPage(
    meetingList,
    [
      ['teamId = ?', teamId],
      ['accountId = ? AND private', accountId],
    ],
    { orderBy: 'id', limit: -1 },
  );
  for (const { $id, deletionId } of own) if (!deletionId) eraseLater(store, $id);
}

/** Whether nobody needs a meeting any more: it is still deleted, or private and its owner hasn't come back. */
export const isUnneeded = (store: Store, meeting: Meeting): boolean =>
  Boolean(meeting.deletionId) || (meeting.private && !isMember(store, meeting));
