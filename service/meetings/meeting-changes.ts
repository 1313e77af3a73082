/*
 * Carries out the changes that members make to a meeting's settings: its name, type, auto-join
 * tag, privacy, and its deletion or return. Where a request has a body, it is checked against a
 * yup schema before anything is stored. Changes that touch several records run in one transaction,
 * with settleRecords as the last step, so that it works on the new state. The meeting in the
 * context was read before the body arrived, which is why some steps read the stored one again.
 */
import { boolean, object, string } from 'yup';
import { appPaths } from '../../src/core/app-paths.ts';
import { LONGEST_MEETING_NAME } from '../../src/core/text-limits.ts';
import { withoutMark } from '../../src/meetings/made-up-names.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { findType } from '../meeting-types/type-access.ts';
import { notify } from '../preferences/notifications.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends } from '../server/routing.ts';
import { aMeetingName } from './create-meeting.ts';
import { markDeleted } from './deletions.ts';
import { writeNewNotes } from './due-texts.ts';
import { tagAutoJoin } from './follow-calendars.ts';
import { anInterruption, presserOf, refuseUntold } from './interruptions.ts';
import type { MeetingContext } from './meeting-access.ts';
import { giveType } from './meeting-type.ts';
import { meetings, nameOfMeeting } from './meetings.ts';
import { nameAgain, nameLater } from './name-speakers.ts';
import { setPersonsMet } from './persons-met.ts';
import { settleRecords } from './settle-records.ts';

const aNewName = object({ name: aMeetingName.max(LONGEST_MEETING_NAME) });

export async function renameMeeting({
  store,
  meeting,
  body,
}: MeetingContext & Sends<typeof aNewName>): Promise<void> {
  const { name } = await body(aNewName);
  // Both fields change in one update, so a name given by a member is never stored while still
  // flagged as generated.
  store.update(meetings, meeting.$id, {
    description: withoutMark(name),
    isDescriptionGenerated: false,
  });
}

/**
 * Null is a valid answer and takes the team's type away, but leaving the field out is refused.
 */
const aType = object({ meetingTypeId: string().nullable().defined() });

export async function changeMeetingType({
  store,
  caller,
  meeting,
  body,
}: MeetingContext & Sends<typeof aType>): Promise<void> {
  const { meetingTypeId } = await body(aType);
  // Callers must be able to see the type, since the meeting gets its script and notes.
  if (meetingTypeId) findType(store, caller, { teamId: meeting.teamId, meetingTypeId });
  // One transaction, so a failing step doesn't leave the meeting with a new type and the old
  // notes. giveType comes first because the later steps depend on the type.
  store.transaction(() => {
    giveType(store, meeting, meetingTypeId);
    // A meeting that is still live gets no new notes written at this point.
    if (!isLive(meeting)) writeNewNotes(store, meeting.$id);
    // A reference check isn't held with the person whom it is about.
    nameLater(store, meeting.$id);
    // Another type can file the notes elsewhere.
    settleRecords(store, meeting.$id);
  });
  // Awaited outside, since the transaction's callback is synchronous. It isn't reached if the
  // transaction throws.
  await nameAgain(store, meeting.$id);
}

const anAutoJoin = object({ autoJoinEnabled: boolean().required() });

/** Sets whether a bot joins the meeting by itself. */
export async function setAutoJoin({
  store,
  meeting,
  body,
}: MeetingContext & Sends<typeof anAutoJoin>): Promise<void> {
  const { autoJoinEnabled } = await body(anAutoJoin);
  // The tags are worked out from the stored ones at the time of the update, not from the meeting
  // read earlier, so a tag added meanwhile isn't lost.
  store.update(meetings, meeting.$id, ({ tags }) => ({ tags: tagAutoJoin(tags, autoJoinEnabled) }));
}

/**
 * Extends the body of an interruption, so the request can carry interrupts beside the new privacy.
 */
const aPrivacy = anInterruption.shape({ private: boolean().required() });

export async function changePrivacy(context: MeetingContext & Sends<typeof aPrivacy>): Promise<void> {
  const { store, meeting, body } = context;
  const { private: isPrivate, interrupts } = await body(aPrivacy);
  store.transaction(() => {
    // Pressed twice, it changes and is told only once.
    if (store.get(meetings, meeting.$id)?.private === isPrivate) return;
    // Asked only when the meeting becomes private, and before the update, so a refusal leaves
    // everything as it was. Opening a meeting needs no such check.
    if (isPrivate) refuseUntold(context, meeting, interrupts);
    store.update(meetings, meeting.$id, { private: isPrivate });
    const link = interfaceLink(context, appPaths.meetingHistory, {
      teamId: meeting.teamId,
      meetingId: meeting.$id,
    });
    const mail = mailTexts.privacyChanged(nameOfMeeting(meeting), isPrivate);
    notify(store, meeting, 'MeetingPrivacyChanged', { ...mail, link });
    setPersonsMet(store, meeting.$id);
    settleRecords(store, meeting.$id);
  });
}

/** Deletes the meeting in such a way that it can be restored. */
export async function deleteMeeting(context: MeetingContext & Sends<typeof anInterruption>): Promise<void> {
  const { store, meeting, body } = context;
  const { interrupts } = await body(anInterruption);
  // A second deletion is answered as if the meeting weren't there, and keeps the first deletion's
  // record.
  if (meeting.deletionId) throw new Refusal(404, 'meeting_not_found');
  refuseUntold(context, meeting, interrupts);
  store.transaction(() => {
    markDeleted(store, meeting.$id, presserOf(context));
    settleRecords(store, meeting.$id);
  });
}

export function restoreMeeting({ store, meeting }: MeetingContext): void {
  store.transaction(() => {
    // Both marks of the deletion are cleared together, before the records are settled for a
    // meeting that is there again.
    store.update(meetings, meeting.$id, { deletionId: null, deletedBy: undefined });
    settleRecords(store, meeting.$id);
  });
}
