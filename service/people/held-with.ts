import type { Meeting } from '../../src/meetings/meetings.ts';
import { contactIdOf, type TrackingRecord, trackingRecordsOf } from '../integrations/tracking-system.ts';
import { accounts, callerIds, memberships } from '../server/records.ts';
import { field, type Store } from '../server/store.ts';
import { changePerson, findPersonAt, makePerson, ofTeam, persons, toSearched } from './persons.ts';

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

/**
 * The persons with whom a meeting was held: whoever is known by an e-mail address, a phone number or the linked
 * record of the tracking system. Who isn't among the team's persons yet becomes one; its own members never do.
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
  const records = trackingRecordsOf(store, teamId).filter(({ type }) => type !== 'job');
  const linked = records.find((record) => contactIdOf(record) === externalContactId);
  return [
    ...new Set([
      ...(linked ? [personOfRecord(store, linked)] : []),
      ...contacts.map((contact) => personAt(store, teamId, contact, records)),
    ]),
  ];
}
