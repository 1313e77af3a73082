import { boolean, object, string } from 'yup';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import { missingPermission } from '../server/routing.ts';
import { aMeetingName } from './create-meeting.ts';
import { type MeetingCall, meetingOf } from './meeting-access.ts';
import { meetingContents, meetings } from './meetings.ts';
import { sendDueNotes } from './notes-push.ts';

export async function renameMeeting(call: MeetingCall): Promise<void> {
  const { $id } = meetingOf(call, 'edit');
  const { name } = await call.body(object({ name: aMeetingName.max(130) }));
  call.store.update(meetings, $id, { description: name, isDescriptionGenerated: false });
}

export async function changeMeetingType(call: MeetingCall): Promise<void> {
  const { store, params, body } = call;
  const meeting = meetingOf(call, 'edit');
  const { meetingTypeId } = await body(object({ meetingTypeId: string().nullable().defined() }));
  if (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.teamId !== params.teamId) {
    throw new Refusal(404, 'meeting_type_not_found');
  }
  store.transaction(() => {
    store.update(meetings, meeting.$id, { meetingTypeId: meetingTypeId || null });
    store.update(meetingContents, meeting.$id, ({ meetingNotes }) =>
      contentsOfType(store, meetingTypeId, meetingNotes ?? []),
    );
  });
}

/** Whether a bot joins the meeting by itself. */
export async function setAutoJoin(call: MeetingCall): Promise<void> {
  const { $id } = meetingOf(call, 'edit');
  const { autoJoinEnabled } = await call.body(object({ autoJoinEnabled: boolean().required() }));
  call.store.update(meetings, $id, ({ tags }) => {
    const others = tags.filter((tag) => tag !== 'autoJoin');
    return { tags: autoJoinEnabled ? [...others, 'autoJoin'] : others };
  });
}

export async function changePrivacy(call: MeetingCall): Promise<void> {
  const meeting = meetingOf(call, 'edit');
  if (meeting.accountId !== call.caller.account.$id) throw missingPermission();
  const { private: isPrivate } = await call.body(object({ private: boolean().required() }));
  call.store.update(meetings, meeting.$id, { private: isPrivate });
  sendDueNotes(call.store, meeting.$id);
}

/** The meeting leaves the lists and can be restored. */
export function deleteMeeting(call: MeetingCall): void {
  const { $id, deletionId } = meetingOf(call, 'delete');
  if (deletionId) throw new Refusal(404, 'meeting_not_found');
  call.store.update(meetings, $id, { deletionId: newId() });
}

export function restoreMeeting(call: MeetingCall): void {
  call.store.update(meetings, meetingOf(call, 'delete').$id, { deletionId: null });
}
