import type { Meeting } from '../../src/meetings/meetings.ts';
import { Refusal } from '../server/refusal.ts';
import { type Call, missingPermission } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { meetings } from './meetings.ts';

/** A request about the meeting in its path. */
export type MeetingCall = Call<'{teamId}/{meetingId}'>;

export type MeetingAction = 'view' | 'edit' | 'delete';

/** Whether the caller's role allows this with the meeting. Nobody but its owner reaches a private one. */
export function mayWithMeeting(caller: Caller, action: MeetingAction, meeting: Meeting): boolean {
  const own = meeting.accountId === caller.account.$id;
  if (meeting.private && !own) return false;
  return caller.may(meeting.teamId, own ? `meetings.${action}` : `meetings.${action}_team`);
}

/** The meeting named in the path, for callers who may do this with it. */
export function meetingOf(
  { store, caller, params }: Pick<MeetingCall, 'store' | 'caller' | 'params'>,
  action: MeetingAction,
): Meeting {
  const meeting = store.get(meetings, params.meetingId);
  if (!meeting || meeting.teamId !== params.teamId || !mayWithMeeting(caller, 'view', meeting)) {
    throw new Refusal(404, 'meeting_not_found');
  }
  if (!mayWithMeeting(caller, action, meeting)) throw missingPermission();
  return meeting;
}
