import type { Meeting } from '../../src/meetings/meeting.ts';
import { findLinkedRecord } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { persons } from '../people/persons.ts';
import { accounts, membersOf } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import type { People } from '../speakers/name-voices.ts';
import { feedingSources, heldCall } from './feeding-sources.ts';

/** Id of the member whose microphone or telephone has recorded the meeting; of two, nobody knows which one speaks. */
function recordedMember(store: Store, { $id, accountId }: Meeting): string | undefined {
  const sources = store.find(feedingSources, { meetingId: $id });
  const [memberId = accountId, ...others] = new Set(sources.map((source) => source.accountId));
  return others.length > 0 ? undefined : memberId;
}

const nameOfPerson = (store: Store, personId: string) => {
  const { firstName = '', lastName = '' } = store.get(persons, personId) ?? {};
  return `${firstName} ${lastName}`.trim();
};

/** The person with whom the meeting was held: of the linked record, or else the only one who is known. */
export function guestOf(store: Store, { teamId, externalContactId, personIds }: Meeting): People['guest'] {
  const record = findLinkedRecord(store, teamId, externalContactId ?? '');
  // A company may follow the name in brackets.
  if (record && record.type !== 'job')
    return { name: record.name.replace(/ \(.*/, ''), isCandidate: record.type === 'candidate' };
  const [personId = '', ...others] = personIds;
  const name = others.length === 0 ? nameOfPerson(store, personId) : '';
  const tags = store.get(persons, personId)?.tags ?? [];
  return name ? { name, isCandidate: tags.includes('candidate') } : undefined;
}

/** Types of talks about somebody who isn't there. */
const ABOUT_OTHERS = /\breferences?\b/i;

/** Whether the meeting's type says that the talk is about its linked person, as a reference check is. */
export function isOfTypeAboutGuest(store: Store, meeting: Meeting): boolean {
  const { name = '', activityType } = store.get(meetingTypes, meeting.meetingTypeId ?? '') ?? {};
  return ABOUT_OTHERS.test(`${name} ${activityType ?? ''}`) && guestOf(store, meeting)?.isCandidate === true;
}

/** Who speaks in a meeting, or may, as far as its record and its team tell. */
export function peopleOf(store: Store, meeting: Meeting): People {
  const { $id, teamId, accountId, hostName, personIds, emails, externalContactId } = meeting;
  const recorderId = recordedMember(store, meeting);
  const members = membersOf(store, teamId).filter((member) => member.$id !== recorderId);
  const guest = guestOf(store, meeting);
  const isInvited = ({ $id: memberId, email }: (typeof members)[number]) =>
    // Whoever owns a meeting that somebody else has recorded may be there, too.
    memberId === accountId || emails.includes(email) || recorderId === undefined;
  const namesOf = (some: typeof members) => some.flatMap(({ name }) => name || []);
  // The linked person may have another name in the team's own list.
  const isLinked = (personId: string) =>
    Boolean(externalContactId) && store.get(persons, personId)?.contactId === externalContactId;
  const others = personIds
    .filter((personId) => !isLinked(personId))
    .map((personId) => nameOfPerson(store, personId) || '?')
    .filter((name) => name !== guest?.name);
  const hostIfRecorder = recorderId === accountId ? hostName : undefined;
  return {
    member: recorderId && (store.get(accounts, recorderId)?.name || hostIfRecorder),
    guest,
    // A call has two ends only, whoever was invited.
    ...(!heldCall(store, $id) && { invited: namesOf(members.filter(isInvited)), otherGuests: others }),
    colleagues: namesOf(members.filter((member) => !isInvited(member))),
    isAboutGuest: isOfTypeAboutGuest(store, meeting),
  };
}

/** Names of the people who may speak in a meeting. */
export function speakersIn(people: People): string[] {
  const { member, guest, invited = [], otherGuests = [], isAboutGuest } = people;
  const names = [member, isAboutGuest ? undefined : guest?.name, ...invited, ...otherGuests];
  return names.filter((name) => name !== undefined);
}
