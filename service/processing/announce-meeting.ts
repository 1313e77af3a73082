import { appPaths } from '../../src/core/app-paths.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { NotificationType } from '../../src/preferences/notification-types.ts';
import { firstDocumentMails } from '../documents/deliver.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { isTextAwaited } from '../meetings/due-texts.ts';
import { PREDICTED } from '../meetings/meeting-type.ts';
import { meetingContents, meetings, nameOfMeeting } from '../meetings/meetings.ts';
import { workForOwner } from '../meetings/work-for-owner.ts';
import { firstNotesMail } from '../notes/notes.ts';
import { nameAt } from '../people/persons.ts';
import { notify } from '../preferences/notifications.ts';
import { interfaceLink } from '../server/interface-link.ts';
import type { MailText } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { tellWebhooks, writeEvent } from '../webhooks/webhooks.ts';
import { isAnyToCheck } from '../writing/reading/kept-parts.ts';
import { promisesIn } from './remember-promises.ts';

/** Completed meetings, by their ids, of which nobody was told yet. */
export const untoldMeetings = kind<object>('untold-meetings', { isOfMeeting: true });

/** Tells webhooks and the owner of a meeting that has just completed, once its texts are there: a model may take its time. */
export async function announceMeeting(service: Service, meetingId: string): Promise<void> {
  service.store.save(untoldMeetings, meetingId, {});
  await tellOnceWritten(service, meetingId);
}

/** Whether a meeting waits to be told of, and nothing holds that up any more. */
function isReady(store: Store, meetingId: string): boolean {
  if (!store.get(untoldMeetings, meetingId)) return false;
  if (isTextAwaited(store, meetingId)) return false;
  if (store.get(meetings, meetingId)?.deletionId) return false;
  return !isAnyToCheck(store.get(meetingContents, meetingId)?.meetingNotes);
}

/** Mails that tell a meeting's owner what was written. */
async function writeMails(store: Store, meetingId: string): Promise<[NotificationType, MailText][]> {
  const meeting = store.get(meetings, meetingId);
  if (!meeting) return [];
  const notes = await firstNotesMail(store, meeting);
  const documents = await firstDocumentMails(store, meeting);
  return [
    ...(notes ? [['MeetingDatabaseNotes', notes] as [NotificationType, MailText]] : []),
    ...documents.map((mail): [NotificationType, MailText] => ['MeetingFollowUpMaterial', mail]),
  ];
}

/** Meetings of which people are about to be told. */
const underWay = new Set<string>();

/**
 * Tells of a waiting meeting once none of its texts is due; called whenever the last may have come. One that is deleted waits
 * until somebody restores it, and one of an earlier version until its notes are checked.
 */
export async function tellOnceWritten(service: Service, meetingId: string): Promise<void> {
  const { store } = service;
  if (underWay.has(meetingId) || !isReady(store, meetingId)) return;
  underWay.add(meetingId);
  try {
    const [event, texts] = await workForOwner(store, meetingId, async () => [
      await writeEvent(service, 'meeting.completed', meetingId),
      await writeMails(store, meetingId),
    ]);
    store.transaction(() => {
      if (!isReady(store, meetingId) || !store.remove(untoldMeetings, meetingId)) return;
      tellWebhooks(service, meetingId, event);
      const meeting = store.get(meetings, meetingId);
      if (meeting) mailOwner(service, meeting, texts);
    });
  } finally {
    underWay.delete(meetingId);
  }
}

/** Tells of the meetings that have waited: the service had stopped, or they were deleted. */
export async function resumeAnnouncing(service: Service): Promise<void> {
  for (const { $id } of service.store.find(untoldMeetings)) await tellOnceWritten(service, $id);
}

function mailOwner(service: Service, meeting: Meeting, texts: [NotificationType, MailText][]): void {
  const { store } = service;
  const { $id, teamId, tags, phoneNumbers } = meeting;
  const link = interfaceLink(service, appPaths.meetingHistory, { teamId, meetingId: $id });
  if (tags.includes('voicemail')) {
    const { speechData } = store.get(meetingContents, $id) ?? {};
    const words = (speechData ?? [])
      .filter(wasSaid)
      .map(({ text, isUnclear }) => (isUnclear ? `${text} (unclear)` : text));
    const mail = mailTexts.voicemail(nameAt(store, teamId, phoneNumbers[0] ?? ''), words.join('\n'));
    notify(store, meeting, 'VoipVoicemail', { ...mail, link });
  }
  const type = tags.includes(PREDICTED) && store.get(meetingTypes, meeting.meetingTypeId ?? '');
  if (type) {
    const percent = Math.round(meeting.embeddingPredictedConfidence);
    const mail = mailTexts.typePredicted(nameOfMeeting(meeting), type.name, percent);
    notify(store, meeting, 'MeetingTypeAutoAssigned', { ...mail, link });
  }
  for (const [about, mail] of texts) notify(store, meeting, about, { ...mail, link });
  const promises = promisesIn(store, $id);
  if (promises.length > 0) {
    const mail = mailTexts.reminder(nameOfMeeting(meeting), promises);
    notify(store, meeting, 'MeetingFollowUpReminder', { ...mail, link });
  }
}
