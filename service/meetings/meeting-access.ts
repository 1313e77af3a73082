import type { Meeting } from '../../src/meetings/meeting.ts';
import { Refusal } from '../server/refusal.ts';
import { type Access, type Context, may, member, missingPermission } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { meetings } from './meetings.ts';

type MeetingAction = 'view' | 'edit' | 'delete';

function isAllowed(caller: Caller, action: MeetingAction, meeting: Meeting): boolean {
  const own = meeting.accountId === caller.account.$id;
  if (meeting.private && !own) return false;
  return caller.may(meeting.teamId, own ? `meetings.${action}` : `meetings.${action}_team`);
}

/** Whether the meeting exists for the caller. A deleted one does only for those who may restore it. */
const isThere = (caller: Caller, meeting: Meeting): boolean =>
  !meeting.deletionId || isAllowed(caller, 'delete', meeting);

/** Whether the caller's role allows this with the meeting. Private ones belong to their owner alone. */
export const mayWithMeeting = (caller: Caller, action: MeetingAction, meeting: Meeting): boolean =>
  isThere(caller, meeting) && isAllowed(caller, action, meeting);

/** Meeting of the team, if the caller may do this with it. */
export function findMeeting(
  { store, caller }: Pick<Context, 'store' | 'caller'>,
  action: MeetingAction,
  { teamId, meetingId = '' }: { teamId?: string; meetingId?: string },
): Meeting {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || meeting.teamId !== teamId || !isThere(caller, meeting)) {
    throw new Refusal(404, 'meeting_not_found');
  }
  if (meeting.private && meeting.accountId !== caller.account.$id) throw new Refusal(403, 'meeting_of_owner');
  if (!mayWithMeeting(caller, 'view', meeting) || !mayWithMeeting(caller, action, meeting)) {
    throw missingPermission();
  }
  return meeting;
}

type MeetingAccess = Access<{ meeting: Meeting }>;

const mayDo =
  (action: MeetingAction): MeetingAccess =>
  (context) => {
    member(context);
    return { meeting: findMeeting(context, action, context.params) };
  };

/** Access to the meeting in the path, which the answer gets as `meeting`. */
export const mayView = mayDo('view');
export const mayEdit = mayDo('edit');
export const mayDelete = mayDo('delete');

/** Access for the owner alone, to make a meeting private or public. */
export const mayChangePrivacy: MeetingAccess = (context) => {
  may('meetings:private.edit')(context);
  const found = mayEdit(context);
  if (found.meeting.accountId !== context.caller.account.$id) throw missingPermission();
  return found;
};

/** Context of a request about one meeting, with further parameters of its path. */
export type MeetingContext<More extends string = ''> = Context<`{teamId}/{meetingId}/${More}`> & {
  meeting: Meeting;
};
