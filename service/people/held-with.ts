import type { Meeting } from '../../src/meetings/meeting.ts';
import { toOneLine } from '../../src/ui/text.ts';
import {
  contactIdOf,
  findLinkedRecord,
  type TrackingRecord,
  trackingRecordsOf,
} from '../integrations/tracking-system.ts';
import { callerIds, meetingList, meetings, membersOf } from '../server/records.ts';
import { holdsOneOf, type Store } from '../server/store.ts';
import {
  changePerson,
  findPersonAt,
  findPersonsAt,
  makePerson,
  ofTeam,
  personList,
  persons,
  removePerson,
  type StoredPerson,
  toPlain,
  toSearched,
} from './persons.ts';

export function splitName(name: string) {
  const [firstName = '', ...others] = toOneLine(name).split(' ');
  return { firstName, lastName: others.join(' ') };
}

/** Contacts are compared without accents, capitals and the spaces of a number. */
const holdsContact = (contacts: string[], wanted: string) =>
  contacts.some((contact) => toSearched(contact) === toSearched(wanted));

const asEntry = (value: string) => ({ value, type: 'other' });

/** Content of a person that the tracking system knows. */
export function contentOfRecord(record: TrackingRecord) {
  return {
    contactId: contactIdOf(record),
    // A company may follow the name in brackets.
    ...splitName(record.name.replace(/ \(.*/, '')),
    tags: [record.type],
    emails: record.emails.map(asEntry),
    phoneNumbers: record.phoneNumbers.map(asEntry),
  };
}

const holdsAny = ({ emails, phoneNumbers }: TrackingRecord, contact: string) =>
  holdsContact([...emails, ...phoneNumbers], contact);

const firstNameOf = ({ name }: Pick<TrackingRecord, 'name'>) => toPlain(splitName(name).firstName);

/** Whether several persons are reached there, as by a company's telephone or a couple's. */
function isShared(records: TrackingRecord[], contact: string): boolean {
  const [first, ...others] = records.filter((record) => holdsAny(record, contact));
  return first !== undefined && others.some((other) => firstNameOf(other) !== firstNameOf(first));
}

/** Person behind a record of the tracking system: linked already, known by a contact, or new. */
function findOrMakePersonOf(store: Store, record: TrackingRecord, records: TrackingRecord[]): string {
  const { teamId, emails, phoneNumbers } = record;
  const { contactId, firstName, lastName, ...others } = contentOfRecord(record);
  const [linked] = store.findPage(personList, [ofTeam(teamId), ['contactId = ?', contactId]], {
    orderBy: 'id',
    limit: 1,
  });
  if (linked) return linked.$id;
  const known = [...emails, ...phoneNumbers]
    .flatMap((contact) =>
      findPersonsAt(store, teamId, contact).filter(
        (person) =>
          toPlain(person.firstName) === firstNameOf(record) ||
          // An address is one person's, whatever they are called, but a telephone may be a couple's.
          (!isShared(records, contact) && (contact.includes('@') || !(person.firstName || person.lastName))),
      ),
    )
    .at(0);
  if (!known) return makePerson(store, teamId, { contactId, firstName, lastName, ...others }).$id;
  const isNamed = known.firstName || known.lastName;
  changePerson(store, known.$id, () => ({ contactId, ...(!isNamed && { firstName, lastName }) }));
  return known.$id;
}

/** Somebody who was invited in a calendar. */
export interface Guest {
  name: string;
  email: string;
}

function findOrMakePersonAt(
  store: Store,
  teamId: string,
  contact: string,
  records: TrackingRecord[],
  guests: Guest[],
): string {
  const guest = guests.find(({ email }) => holdsContact([email], contact));
  const name = splitName(guest?.name ?? '');
  const isOfSeveral = isShared(records, contact);
  const known = isOfSeveral
    ? findPersonsAt(store, teamId, contact).find(isUnnamed)
    : findPersonAt(store, teamId, contact);
  if (known) {
    if (guest && !known.firstName && !known.lastName) changePerson(store, known.$id, () => name);
    return known.$id;
  }
  const record = isOfSeveral ? undefined : records.find((one) => holdsAny(one, contact));
  if (record) return findOrMakePersonOf(store, record, records);
  const entries = [asEntry(contact)];
  return makePerson(store, teamId, {
    ...name,
    ...(contact.includes('@') ? { emails: entries } : { phoneNumbers: entries }),
  }).$id;
}

/**
 * Unnamed contacts are persons of whom only the number or address is known. What meetings have told of them was
 * entered by nobody, so it doesn't count.
 */
function isUnnamed(person: StoredPerson) {
  const { firstName, lastName, contactId, tags, values, documents, ...contacts } = person;
  const entered = Object.values(values).filter(Boolean);
  const others = [...tags, ...entered, ...documents];
  const reachedAt = [...contacts.emails, ...contacts.phoneNumbers];
  return !firstName && !lastName && !contactId && others.length === 0 && reachedAt.length === 1;
}

/**
 * Phone numbers that are nobody's yet may be the linked person's. E-mail addresses never are: an invited guest can
 * be another person.
 */
function isUnnamedNumber(store: Store, teamId: string, contact: string, records: TrackingRecord[]): boolean {
  if (contact.includes('@')) return false;
  if (records.some(({ phoneNumbers }) => holdsContact(phoneNumbers, contact))) return false;
  const person = findPersonAt(store, teamId, contact);
  return !person || isUnnamed(person);
}

/**
 * Removes an unnamed contact who turned out to be another person, unless another meeting was held with them. The
 * other person gets what was heard.
 */
export function removeUnnamed(
  store: Store,
  personId: string,
  isHeldWith: (personId: string) => boolean,
  otherId: string | undefined,
): void {
  const person = store.get(persons, personId);
  if (!person || !isUnnamed(person) || isHeldWith(personId)) return;
  if (otherId && person.heard.length > 0) {
    changePerson(store, otherId, ({ heard }) => ({ heard: [...person.heard, ...heard] }));
  }
  removePerson(store, person);
}

/**
 * Gives a person all that was held with unnamed contacts, now that a member has entered their number or address as the
 * person's own.
 */
export function takeOverUnnamed(store: Store, personId: string, contacts: string[]): void {
  const teamId = store.get(persons, personId)?.teamId ?? '';
  const found = contacts.flatMap((contact) => findPersonsAt(store, teamId, contact));
  for (const { $id: unnamedId } of found.filter((one) => one.$id !== personId && isUnnamed(one))) {
    const held = store.findPage(
      meetingList,
      [ofTeam(teamId), [holdsOneOf('personIds'), JSON.stringify([unnamedId])]],
      { orderBy: 'id', limit: -1 },
    );
    for (const { $id, personIds } of held) {
      const met = new Set(personIds.map((id) => (id === unnamedId ? personId : id)));
      store.update(meetings, $id, { personIds: [...met] });
    }
    removeUnnamed(store, unnamedId, () => false, personId);
  }
}

/**
 * Persons with whom a meeting was held. Members of the team and callers with a hidden number are none.
 *
 * | The meeting has                                         | Persons                                        |
 * | ------------------------------------------------------- | ---------------------------------------------- |
 * | a contact of a known person                             | that person                                    |
 * | a contact of a record in the tracking system            | the record's person                            |
 * | a contact that several of them share                    | a person without a name                        |
 * | any other contact                                       | a new person, named if a calendar has the name |
 * | a linked record                                         | the record's person, and those of the contacts |
 * | a linked record and one phone number that is nobody's   | the record's person alone                      |
 */
export function personsHeldWith(store: Store, meeting: Meeting, guests: Guest[]): string[] {
  const { teamId, externalContactId, emails, phoneNumbers } = meeting;
  const own = new Set(
    [
      ...membersOf(store, teamId).map(({ email }) => email),
      ...store.find(callerIds, { teamId }).map(({ value }) => value),
    ].map((contact = '') => toSearched(contact)),
  );
  const records = trackingRecordsOf(store, teamId).filter(({ type }) => type !== 'job');
  const found = externalContactId ? findLinkedRecord(store, teamId, externalContactId) : undefined;
  const linked = found?.type === 'job' ? undefined : found;
  const linkedId = linked && findOrMakePersonOf(store, linked, records);
  const contacts = [...emails.filter((text) => text.includes('@')), ...phoneNumbers].filter(
    // Hidden numbers come as a word instead.
    (contact) =>
      toSearched(contact) && !own.has(toSearched(contact)) && !(linked && holdsAny(linked, contact)),
  );
  const [contact, ...others] = contacts;
  const isOneToOne = linkedId && contact && others.length === 0;
  if (isOneToOne && isUnnamedNumber(store, teamId, contact, records)) return [linkedId];
  return [
    ...new Set([
      ...(linkedId ? [linkedId] : []),
      ...contacts.map((one) => findOrMakePersonAt(store, teamId, one, records, guests)),
    ]),
  ];
}
