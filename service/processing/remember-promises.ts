import type { Meeting } from '../../src/meetings/meeting.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import type { Models } from '../models/model-server.ts';
import { wantsMail } from '../preferences/notifications.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { findPromises } from '../writing/tasks.ts';

/** Promises that were made in a meeting, kept until its owner is reminded of them; the id is the meeting's. */
const meetingPromises = kind<{ promises: string[]; isByModel?: boolean }>('meeting-promises', {
  isOfMeeting: true,
});

export const promisesIn = (store: Store, meetingId: string): string[] =>
  store.get(meetingPromises, meetingId)?.promises ?? [];

/**
 * Looks for what was promised in a meeting whose owner wants to be reminded. What a model has found stays. A voicemail is
 * mailed word for word.
 */
export async function rememberPromises(service: Service & Models, meeting: Meeting): Promise<void> {
  const { store } = service;
  if (meeting.tags.includes('voicemail')) return;
  if (!wantsMail(store, meeting, 'MeetingFollowUpReminder')) return;
  const isByModel = service.settings.languageModel !== undefined;
  if (!isByModel && store.get(meetingPromises, meeting.$id)?.isByModel) return;
  const promises = await findPromises(service, shareable(teamTextsOf(store, meeting)));
  store.save(meetingPromises, meeting.$id, { promises, isByModel });
}
