import type { PersonField } from '../../src/people/field-types.ts';
import { parseMultiSelectValue } from '../../src/people/field-values.ts';
import type { Person, PersonEmail, PersonPhoneNumber } from '../../src/people/persons.ts';
import { list } from '../server/lists.ts';
import { meetings } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { type Access, type Context, member } from '../server/routing.ts';
import { type Condition, field, kind, type Store, type Stored } from '../server/store.ts';
import { fieldsOnPersons } from './person-fields.ts';

export interface PersonDocument {
  /** Id of the file in storage. */
  $id: string;
  fieldKey: string;
  filename: string;
}

/** Value of a field that a meeting told. */
export interface HeardValue {
  key: string;
  value: string;
  /** Missing where an earlier version has heard the value and nobody knows in which meeting. */
  meetingId?: string;
}

interface PersonContent {
  teamId: string;
  firstName: string;
  lastName: string;
  tags: string[];
  emails: PersonEmail[];
  phoneNumbers: PersonPhoneNumber[];
  /** Linked record of the tracking system. */
  contactId?: string;
  /** Values that members have entered into the team's own fields, by the field's key. */
  values: Record<string, string>;
  /** Values from meetings, the latest last, for fields into which nobody has entered any. */
  heard: HeardValue[];
  documents: PersonDocument[];
}

/** Texts for sorting and searching lists, written with each change of the person. */
interface PersonIndex {
  sortName: string;
  searchText: string;
}

export const persons = kind<PersonContent & PersonIndex>('persons');

/** Fields by which persons are searched and sorted. */
export const personList = list(persons, {
  teamId: field('teamId'),
  updatedAt: field('"$updatedAt"'),
  sortName: `plain_letters(${field('sortName')})`,
  tags: field('tags'),
  contactId: field('contactId'),
  searchText: `plain_letters(${field('searchText')})`,
});

export type StoredPerson = PersonContent & PersonIndex & Stored;

/** Text in small letters and without accents, so that spellings that people take for the same are equal. */
export const toPlain = (text: string) =>
  text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().trim().replace(/\s+/g, ' ');

/** Form of an e-mail address or a phone number in searches. An extension follows a comma, and doesn't count. */
export const toSearched = (contact: string) =>
  contact.includes('@') ? toPlain(contact) : contact.replace(/,.*|\D/g, '');

function indexOf({ firstName, lastName, emails, phoneNumbers }: PersonContent): PersonIndex {
  const name = toPlain(`${firstName} ${lastName}`);
  const contacts = [...emails, ...phoneNumbers].map(({ value }) => toSearched(value));
  return { sortName: name || contacts[0] || '', searchText: ` ${[name, ...contacts].join(' ')} ` };
}

const NOBODY = {
  firstName: '',
  lastName: '',
  tags: [],
  emails: [],
  phoneNumbers: [],
  values: {},
  heard: [],
  documents: [],
};

/** Index of persons by e-mail address and phone number. Ids begin with these, so that a look-up is quick. */
const contactEntries = kind<{ personId: string }>('person-contacts');

const entryId = (teamId: string, contact: string, personId = '') =>
  `${teamId} ${toSearched(contact)} ${personId}`;

const entriesOf = (person?: StoredPerson): string[] =>
  person
    ? [...person.emails, ...person.phoneNumbers].map(({ value }) => entryId(person.teamId, value, person.$id))
    : [];

function indexContacts(store: Store, person: StoredPerson, before?: StoredPerson): void {
  for (const id of entriesOf(before)) store.remove(contactEntries, id);
  for (const id of entriesOf(person)) store.save(contactEntries, id, { personId: person.$id });
}

export function makePerson(
  store: Store,
  teamId: string,
  given: Partial<PersonContent & Stored>,
): StoredPerson {
  const content = { ...NOBODY, ...given, teamId };
  return store.transaction(() => {
    const person = store.insert(persons, { ...content, ...indexOf(content) });
    indexContacts(store, person);
    return person;
  });
}

export function changePerson(
  store: Store,
  personId: string,
  change: (person: StoredPerson) => Partial<PersonContent>,
): void {
  store.transaction(() => {
    const before = store.get(persons, personId);
    if (!before) return;
    const changed = change(before);
    const person = store.update(persons, personId, { ...changed, ...indexOf({ ...before, ...changed }) });
    if (person && (changed.emails || changed.phoneNumbers)) indexContacts(store, person, before);
  });
}

export function removePerson(store: Store, person: StoredPerson): void {
  store.transaction(() => {
    for (const id of entriesOf(person)) store.remove(contactEntries, id);
    store.remove(persons, person.$id);
  });
}

export const ofTeam = (teamId: string): Condition => ['teamId = ?', teamId];

/** Most persons at one telephone who are compared, as soon as two differ. */
const MOST_COMPARED = 20;

/** Persons of the team with this e-mail address or phone number. */
export function findPersonsAt(store: Store, teamId: string, contact: string, limit = -1): StoredPerson[] {
  if (!toSearched(contact)) return [];
  const start = entryId(teamId, contact);
  return store
    .findPage(contactEntries, [['id > ? AND id < ?', start, `${start}~`]], { orderBy: 'id', limit })
    .flatMap(({ personId }) => store.get(persons, personId) ?? []);
}

/** The person with this e-mail address or phone number. Undefined where it leads to several, as at a company. */
export function findPersonAt(store: Store, teamId: string, contact: string): StoredPerson | undefined {
  const found = findPersonsAt(store, teamId, contact, MOST_COMPARED);
  const named = found.filter(({ firstName, lastName }) => firstName || lastName);
  const [person, ...others] = named.length > 0 ? named : found;
  return others.every(({ firstName }) => toPlain(firstName) === toPlain(person!.firstName))
    ? person
    : undefined;
}

/** Name of whoever has this phone number or e-mail address, or else the number or address itself. */
export function nameAt(store: Store, teamId: string, contact: string): string {
  const { firstName = '', lastName = '' } = findPersonAt(store, teamId, contact) ?? {};
  return `${firstName} ${lastName}`.trim() || contact;
}

/** Whether the team may see what a meeting told of a person. */
function isTold(store: Store, meetingId: string | undefined, personId: string): boolean {
  if (!meetingId) return true;
  const { deletionId, private: isPrivate, personIds = [] } = store.get(meetings, meetingId) ?? {};
  return !deletionId && !isPrivate && personIds.includes(personId);
}

/** Person whose values include what meetings told: the last one, or for lists all. It goes, and comes back, with its meeting. */
export function withHeardValues(store: Store, person: StoredPerson): StoredPerson {
  const values = { ...person.values };
  for (const { key, value, meetingId } of person.heard.toReversed()) {
    if (person.values[key] || !isTold(store, meetingId, person.$id)) continue;
    const [earlier, later] = [parseMultiSelectValue(value), parseMultiSelectValue(values[key])];
    if (!values[key]) values[key] = value;
    else if (later.length > 0) values[key] = JSON.stringify([...new Set([...earlier, ...later])]);
  }
  return { ...person, values };
}

/** Changes of a person for values that a member has entered or confirmed: nothing that was heard takes their place. */
export const enterValues = (
  { values, heard }: StoredPerson,
  entered: Record<string, string>,
): Pick<PersonContent, 'values' | 'heard'> => ({
  values: { ...values, ...entered },
  heard: heard.filter(({ key }) => !Object.hasOwn(entered, key)),
});

/** Value of a person's field, as the interface receives it. */
export function readValue({ values, documents }: StoredPerson, { key, validation }: PersonField): string {
  if (validation.type !== 'file') return values[key] ?? '';
  const document = documents.find(({ fieldKey }) => fieldKey === key);
  return document ? JSON.stringify({ fileName: document.filename }) : '';
}

/** Person with the team's fields, as the interface receives it. */
export function toPerson(person: StoredPerson, fields: PersonField[]): Person {
  const { $id, $createdAt, $updatedAt, firstName, lastName, tags, emails, phoneNumbers } = person;
  return {
    ...{ $id, $createdAt, $updatedAt, firstName, lastName, tags, emails, phoneNumbers },
    fields: fields.map((one) => ({ ...one, value: readValue(person, one) })),
  };
}

/** Access for any member of the team; finds the person in the path. */
export const ofMember: Access<{ person: StoredPerson }> = (context) => {
  member(context);
  const person = context.store.get(persons, context.params.personId ?? '');
  if (!person || person.teamId !== context.params.teamId) throw new Refusal(404, 'person_not_found');
  return { person: withHeardValues(context.store, person) };
};

/** Request about one person; `More` names further parameters of its path. */
export type PersonContext<More extends string = ''> = Context<`{teamId}/{personId}/${More}`> & {
  person: StoredPerson;
};

export const readPerson = ({ store, person }: PersonContext): Person =>
  toPerson(person, fieldsOnPersons(store, person.teamId));
