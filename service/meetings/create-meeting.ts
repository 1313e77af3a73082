import { array, object, string } from 'yup';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { hasVisibleText } from '../../src/ui/text.ts';
import { noteLinksFor, storedContactId } from '../integrations/tracking-system.ts';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { isOffered, typesFor } from '../meeting-types/meeting-types.ts';
import { Refusal } from '../server/refusal.ts';
import type { Call } from '../server/routing.ts';
import { mayWithMeeting } from './meeting-access.ts';
import { makeMeeting, meetings } from './meetings.ts';

/** A name that can be seen: blanks of any kind are none. */
export const aMeetingName = string()
  .trim()
  .required()
  .test('visible', 'A name is missing', (name) => hasVisibleText(name ?? ''));

export async function createMeeting({ store, caller, params, body }: Call<'{teamId}'>) {
  const { teamId } = params;
  const given = await body(
    object({
      meetingTypeId: string().nullable(),
      description: aMeetingName,
      participants: array(string().required()).default([]),
      phoneNumbers: array(string().required()).default([]),
      externalContactId: string(),
    }),
  );
  const types = typesFor(store, caller, teamId).filter(isOffered);
  const usualType = types.find((type) => type.default);
  // An empty type is the wish for "General"; without one, the team's usual type is taken.
  const meetingTypeId = given.meetingTypeId === undefined ? usualType?.$id : given.meetingTypeId;
  if (meetingTypeId && !types.some(({ $id }) => $id === meetingTypeId)) {
    throw new Refusal(404, 'meeting_type_not_found');
  }
  const contactId = given.externalContactId && storedContactId(given.externalContactId);
  const owner = { teamId, accountId: caller.account.$id, name: caller.account.name ?? '' };
  const meeting = makeMeeting(store, owner, {
    meeting: {
      description: given.description,
      meetingTypeId: meetingTypeId || null,
      participants: given.participants,
      emails: given.participants,
      phoneNumbers: given.phoneNumbers,
      externalContactId: contactId || null,
    },
    contents: {
      ...contentsOfType(store, meetingTypeId ?? null),
      noteLinks: contactId ? noteLinksFor(store, teamId) : [],
    },
  });
  return { meeting };
}

const SUGGESTED_MS = 30 * 60_000;
const SCHEDULED_TAGS = ['google_calendar', 'microsoft_outlook', 'autoJoin'];

/** Scheduled meetings close to the given time, so that a member joins one instead of making it twice. */
export function suggestMeetings({ store, caller, params, query }: Call<'{teamId}'>) {
  const now = Date.parse(query.get('currentTime') ?? '') || Date.now();
  const name = query.get('meetingName')?.trim().toLowerCase();
  const isNamed = (meeting: Meeting) => Number(name === meeting.description.trim().toLowerCase());
  const isScheduled = ({ tags }: Meeting) => tags.some((tag) => SCHEDULED_TAGS.includes(tag));
  return {
    suggestedMeetings: store
      .find(meetings, { teamId: params.teamId })
      .filter(isScheduled)
      .filter(({ status, deletionId }) => !deletionId && ['created', 'completed'].includes(status))
      .filter(({ startTime }) => Math.abs(Date.parse(startTime) - now) <= SUGGESTED_MS)
      .filter((meeting) => mayWithMeeting(caller, 'edit', meeting))
      .sort((a, b) => isNamed(b) - isNamed(a) || a.startTime.localeCompare(b.startTime)),
  };
}
