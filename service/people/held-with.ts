import type { Meeting } from '../../src/meetings/meeting.ts';
import {
  contactIdOf,
  findLinkedRecord,
  type TrackingRecord,
  trackingRecordsOf,
} from '../integrations/tracking-system.ts';
import { accounts, callerIds, memberships } from '../server/records.ts';
import { field, type Store } from '../server/store.ts';
import {
  changePerson,
  findPersonAt,
  makePerson,
  ofTeam,
  persons,
  removePerson,
  type StoredPerson,
  toSearched,
} from './persons.ts';

export function splitName(name: string) {
  const [firstName = '', ...others] = name.trim().split(' ');
  return { firstName, lastName: others.join(' ') };
}

/** However it is written. */
const holdsContact = (contacts: (string | undefined)[], wanted: string) =>
  contacts.some((contact = '') => toSearched(contact) === toSearched(wanted));

const ofNoKind = (value: string) => ({ value, type: 'other' });

/** A person as the tracking system knows them. */
export function fromRecord(record: TrackingRecord) {
  return {
    contactId: contactIdOf(record),
    // Some names have a company behind them in brackets.
    ...splitName(record.name.replace(/ \(.*/, '')),
    tags: [record.type],
    emails: record.emails.map(ofNoKind),
    phoneNumbers: record.phoneNumbers.map(ofNoKind),
  };
}

/** The person behind a record of the tracking system, made when nobody is known by it. */
function personOfRecord(store: Store, record: TrackingRecord): string {
  const { teamId, emails, phoneNumbers } = record;
  const { contactId, firstName, lastName, ...others } = fromRecord(record);
  const [linked] = store.findPage(persons, [ofTeam(teamId), [`${field('contactId')} = ?`, contactId]], {
    orderBy: 'id',
    limit: 1,
  });
  if (linked) return linked.$id;
  const known = [...emails, ...phoneNumbers]
    .map((contact) => findPersonAt(store, teamId, contact))
    .find(Boolean);
  if (!known) return makePerson(store, teamId, { contactId, firstName, lastName, ...others }).$id;
  const isNamed = known.firstName || known.lastName;
  changePerson(store, known.$id, () => ({ contactId, ...(!isNamed && { firstName, lastName }) }));
  return known.$id;
}

function personAt(store: Store, teamId: string, contact: string, records: TrackingRecord[]): string {
  const known = findPersonAt(store, teamId, contact);
  if (known) return known.$id;
  const record = records.find(({ emails, phoneNumbers }) =>
    holdsContact([...emails, ...phoneNumbers], contact),
  );
  if (record) return personOfRecord(store, record);
  const entries = [ofNoKind(contact)];
  return makePerson(store, teamId, contact.includes('@') ? { emails: entries } : { phoneNumbers: entries })
    .$id;
}

/** Whether members know nothing but the number or address itself of the person behind it. */
function isStranger(person: StoredPerson) {
  const { firstName, lastName, contactId, tags, values, heardValues, documents, ...contacts } = person;
  const entered = Object.entries(values).filter(([key, value]) => value && value !== heardValues?.[key]);
  const others = [...tags, ...entered, ...documents];
  const reachedAt = [...contacts.emails, ...contacts.phoneNumbers];
  return !firstName && !lastName && !contactId && others.length === 0 && reachedAt.length === 1;
}

/** Whether a phone number is nobody's yet. Whoever was invited by an address may have come along with somebody else. */
function isStrangersNumber(
  store: Store,
  teamId: string,
  contact: string,
  records: TrackingRecord[],
): boolean {
  if (contact.includes('@')) return false;
  if (records.some(({ phoneNumbers }) => holdsContact(phoneNumbers, contact))) return false;
  const person = findPersonAt(store, teamId, contact);
  return !person || isStranger(person);
}

/**
 * Forgets a stranger who turned out to be somebody else, unless another meeting was held with them. What was heard of
 * the one is kept for the other.
 */
export function forgetStranger(
  store: Store,
  personId: string,
  isHeldWith: (personId: string) => boolean,
  otherId: string | undefined,
): void {
  const person = store.get(persons, personId);
  if (!person || !isStranger(person) || isHeldWith(personId)) return;
  // A stranger has no others.
  const heard = person.values;
  if (otherId && Object.keys(heard).length > 0) {
    changePerson(store, otherId, ({ values, heardValues }) => ({
      values: { ...heard, ...values },
      heardValues: { ...heard, ...heardValues },
    }));
  }
  removePerson(store, person);
}

/**
 * The persons with whom a meeting was held: whoever is known by an e-mail address, a phone number or the linked
 * record of the tracking system. Who isn't among the team's persons yet becomes one; its own members never do.
 * The other side of a linked phone call is the record's person, also at an unknown number.
 */
export function personsHeldWith(store: Store, meeting: Meeting): string[] {
  const { teamId, externalContactId, emails, phoneNumbers } = meeting;
  const own = [
    ...store.find(memberships, { teamId }).map(({ accountId }) => store.get(accounts, accountId)?.email),
    ...store.find(callerIds, { teamId }).map(({ value }) => value),
  ];
  const contacts = [...emails.filter((text) => text.includes('@')), ...phoneNumbers].filter(
    // A caller who hides their number is nobody that could be known again.
    (contact) => toSearched(contact) && !holdsContact(own, contact),
  );
  const linked = externalContactId ? findLinkedRecord(store, teamId, externalContactId) : undefined;
  const linkedId = linked && linked.type !== 'job' ? personOfRecord(store, linked) : undefined;
  const records = trackingRecordsOf(store, teamId).filter(({ type }) => type !== 'job');
  const [contact, ...others] = contacts;
  const isOneToOne = linkedId && contact && others.length === 0;
  if (isOneToOne && isStrangersNumber(store, teamId, contact, records)) return [linkedId];
  return [
    ...new Set([
      ...(linkedId ? [linkedId] : []),
      ...contacts.map((one) => personAt(store, teamId, one, records)),
    ]),
  ];
}
