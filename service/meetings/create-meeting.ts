import { array, object, string } from 'yup';
import { SUGGESTED_MINUTES } from '../../src/core/time-limits.ts';
import { CALL_NAME } from '../../src/meetings/made-up-names.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { getNumberToDial } from '../../src/ui/form/typed-phone-number.ts';
import { hasVisibleText } from '../../src/ui/text.ts';
import { contactIdOf, findRecordOfPerson, storedContactId } from '../integrations/tracking-system.ts';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { isOffered, typesFor } from '../meeting-types/meeting-types.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { aLine } from '../server/a-line.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, Context, Sends, TeamContext } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { type Condition, field } from '../server/store.ts';
import { mayWithMeeting } from './meeting-access.ts';
import { openTypes } from './meeting-type.ts';
import { makeMeeting, meetings } from './meetings.ts';
import { noteLinksOf } from './note-links.ts';

/** Most characters of a name that comes with a link or from a calendar. People type shorter ones. */
const LONGEST_GIVEN_NAME = 1000;

/** Schema of a meeting's name. Blanks of any kind are no name. */
export const aMeetingName = aLine(LONGEST_GIVEN_NAME)
  .required()
  .test('visible', 'A name is missing', (name) => hasVisibleText(name ?? ''));

/** Most people who are invited to one meeting: each becomes a person of the team. */
export const MOST_GUESTS = 500;

interface MeetingChoices {
  description: string;
  /** Null or an empty text means "General"; undefined, the usual type of the team. */
  meetingTypeId?: string | null;
  participants?: string[];
  phoneNumbers?: string[];
  externalContactId?: string;
}

/** Numbers in international form, since the same one may come in two spellings. What is no number stays as it is. */
const spellNumbers = (phoneNumbers: string[], country?: string) => [
  ...new Set(phoneNumbers.map((number) => getNumberToDial(number, country) ?? number)),
];

/** Makes a meeting of the caller, with the script and notes of its type. */
export function addMeeting(
  { store, caller }: Pick<Context, 'store'> & { caller: Pick<Caller, 'account'> },
  teamId: string,
  { description, meetingTypeId, participants = [], externalContactId, ...choices }: MeetingChoices,
): Meeting {
  const phoneNumbers = spellNumbers(choices.phoneNumbers ?? [], caller.account.prefs.defaultRegion?.code);
  const types = typesFor(store, caller, teamId).filter(isOffered);
  const typeId =
    (meetingTypeId === undefined ? types.find((type) => type.default)?.$id : meetingTypeId) || null;
  if (typeId && !types.some(({ $id }) => $id === typeId)) throw new Refusal(404, 'meeting_type_not_found');
  const linksItself = types.find(({ $id }) => $id === typeId)?.autoLinkContact ?? true;
  const found = linksItself && findRecordOfPerson(store, teamId, [...participants, ...phoneNumbers]);
  const contactId = externalContactId
    ? storedContactId(store, teamId, externalContactId)
    : found && contactIdOf(found);
  const owner = { teamId, accountId: caller.account.$id, name: caller.account.name ?? '' };
  const made = makeMeeting(store, owner, {
    meeting: {
      description,
      meetingTypeId: typeId,
      participants,
      emails: participants,
      phoneNumbers,
      externalContactId: contactId || null,
      private: preferenceOf(store, owner, 'privacy'),
    },
    contents: {
      ...contentsOfType(store, typeId),
      noteLinks: contactId ? noteLinksOf(store, { teamId, meetingTypeId: typeId }) : [],
    },
  });
  // Calls from the dial pad bring the usual type, which nobody has chosen either.
  const isChosen = meetingTypeId !== undefined && !description.startsWith(CALL_NAME);
  if (!isChosen) store.insert(openTypes, { $id: made.$id });
  return made;
}

const someContacts = array(aLine().required()).max(
  MOST_GUESTS,
  `No more than ${MOST_GUESTS} people can be invited.`,
);

const aNewMeeting = object({
  meetingTypeId: string().nullable(),
  description: aMeetingName,
  participants: someContacts,
  phoneNumbers: someContacts,
  externalContactId: string(),
});

export async function createMeeting(context: TeamContext & Sends<typeof aNewMeeting>) {
  const meeting = await context.body(aNewMeeting);
  return { meeting: addMeeting(context, context.params.teamId, meeting) };
}

const SCHEDULED_TAGS = ['google_calendar', 'microsoft_outlook', 'autoJoin'];

/** Scheduled meetings close to the given time, so that a member joins one instead of making it twice. */
export function suggestMeetings({
  store,
  caller,
  params,
  query,
}: TeamContext & Asks<'currentTime' | 'meetingName'>) {
  const now = Date.parse(query.get('currentTime') ?? '') || Date.now();
  const name = query.get('meetingName')?.trim().toLowerCase();
  const isNamed = (meeting: Meeting) => Number(name === meeting.description.trim().toLowerCase());
  const isScheduled = ({ tags }: Meeting) => tags.some((tag) => SCHEDULED_TAGS.includes(tag));
  const span = SUGGESTED_MINUTES * 60_000;
  const [from, to] = [now - span, now + span].map((time) => new Date(time).toISOString());
  const around: Condition[] = [
    [`${field('teamId')} = ?`, params.teamId],
    [`${field('startTime')} BETWEEN ? AND ?`, from!, to!],
  ];
  return {
    suggestedMeetings: store
      .findPage(meetings, around, { orderBy: 'id', limit: -1 })
      .filter(isScheduled)
      .filter(({ status, deletionId }) => !deletionId && ['created', 'completed'].includes(status))
      .filter((meeting) => mayWithMeeting(caller, 'edit', meeting))
      .sort((a, b) => isNamed(b) - isNamed(a) || a.startTime.localeCompare(b.startTime)),
  };
}
