import { appPaths } from '../../src/core/app-paths.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { mailFirstDocuments } from '../documents/deliver.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { PREDICTED } from '../meetings/meeting-type.ts';
import { meetingContents, meetings, nameOfMeeting } from '../meetings/meetings.ts';
import { mailFirstNotes } from '../notes/notes.ts';
import { nameAt } from '../people/persons.ts';
import { notify } from '../preferences/notifications.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { mailTexts } from '../server/mail-texts.ts';
import type { Service } from '../server/routing.ts';
import { kind } from '../server/store.ts';
import { tellWebhooks } from '../webhooks/webhooks.ts';
import { isAnyToCheck } from '../writing/reading/kept-parts.ts';
import { speechOf } from '../writing/reading/passages.ts';
import { promisesIn } from './remember-promises.ts';

/** Completed meetings, by their ids, of which nobody was told yet. */
export const untoldMeetings = kind<object>('untold-meetings', { isOfMeeting: true });

/** Tells webhooks and the owner of a meeting that has just completed, once its texts are there: a model may take its time. */
export function announceMeeting(service: Service, meetingId: string): void {
  service.store.save(untoldMeetings, meetingId, {});
  tellOnceWritten(service, meetingId);
}

/**
 * Tells of a waiting meeting once none of its texts is due; called whenever the last may have come. One that is deleted waits
 * until somebody restores it, and one of an earlier version until its notes are checked.
 */
export function tellOnceWritten(service: Service, meetingId: string): void {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  if ((due && !due.isGivenUp) || store.get(meetings, meetingId)?.deletionId) return;
  store.transaction(() => {
    if (isAnyToCheck(store.get(meetingContents, meetingId)?.meetingNotes)) return;
    if (!store.remove(untoldMeetings, meetingId)) return;
    tellWebhooks(service, meetingId);
    const meeting = store.get(meetings, meetingId);
    if (meeting) mailOwner(service, meeting);
  });
}

/** Tells of the meetings that have waited: the service had stopped, or they were deleted. */
export function resumeAnnouncing(service: Service): void {
  for (const { $id } of service.store.find(untoldMeetings)) tellOnceWritten(service, $id);
}

function mailOwner(service: Service, meeting: Meeting): void {
  const { store } = service;
  const { $id, teamId, tags, phoneNumbers } = meeting;
  const link = interfaceLink(service, appPaths.meetingHistory, { teamId, meetingId: $id });
  if (tags.includes('voicemail')) {
    const { meetingNotes = null, speechData = null } = store.get(meetingContents, $id) ?? {};
    const words = speechOf({ meetingNotes, speechData }).map(({ text, isUnclear }) =>
      isUnclear ? `${text} (unclear)` : text,
    );
    const mail = mailTexts.voicemail(nameAt(store, teamId, phoneNumbers[0] ?? ''), words.join('\n'));
    notify(store, meeting, 'VoipVoicemail', { ...mail, link });
  }
  const type = tags.includes(PREDICTED) && store.get(meetingTypes, meeting.meetingTypeId ?? '');
  if (type) {
    const percent = Math.round(meeting.embeddingPredictedConfidence);
    const mail = mailTexts.typePredicted(nameOfMeeting(meeting), type.name, percent);
    notify(store, meeting, 'MeetingTypeAutoAssigned', { ...mail, link });
  }
  mailFirstNotes(store, meeting, link);
  mailFirstDocuments(store, meeting, link);
  const promises = promisesIn(store, $id);
  if (promises.length > 0) {
    const mail = mailTexts.reminder(nameOfMeeting(meeting), promises);
    notify(store, meeting, 'MeetingFollowUpReminder', { ...mail, link });
  }
}
