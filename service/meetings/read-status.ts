import type { MeetingStatus } from '../../src/meetings/meeting.ts';
import { feedingSources } from './feeding-sources.ts';
import { holdMeeting, OPEN_MS, SENDING_MS, sendersOf } from './held-meetings.ts';
import { type MeetingContext, mayWithMeeting } from './meeting-access.ts';

/**
 * Answers with a meeting's status. Whoever goes on with the meeting holds it by asking: its owner, and members who have
 * talked or typed in it. Once there are any, others with the page open only look on.
 */
export function readStatus({ store, meeting, caller }: MeetingContext): MeetingStatus {
  const { $id: meetingId, accountId: ownerId } = meeting;
  const { $id } = caller.account;
  const senders = sendersOf(meetingId);
  const callers = store.find(feedingSources, { meetingId }).filter(({ type }) => type !== 'local');
  const active = new Set([...senders, ...callers.map(({ accountId }) => accountId)]);
  const isWith = $id === ownerId || active.size === 0 || active.has($id);
  if (isWith && mayWithMeeting(caller, 'edit', meeting)) {
    holdMeeting(meetingId, $id, senders.has($id) ? SENDING_MS : OPEN_MS);
  }
  return meeting.status;
}
