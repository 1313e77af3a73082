import { isValidPhoneNumber } from 'libphonenumber-js/max';
import { array, object, string } from 'yup';
import { isDropdown, type PersonField } from '../../src/people/field-types.ts';
import {
  findFault,
  LONGEST_PERSON_NAME,
  MOST_CONTACTS,
  parseMultiSelectValue,
} from '../../src/people/field-values.ts';
import { aLine } from '../server/a-line.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends } from '../server/routing.ts';
import { someOf } from '../server/some-of.ts';
import type { Store } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { takeOverUnnamed } from './held-with.ts';
import { fieldsOnPersons } from './person-fields.ts';
import {
  changePerson,
  enterValues,
  type PersonContext,
  readValue,
  type StoredPerson,
  withHeardValues,
} from './persons.ts';

/** Most characters of a field's value, since lists of persons come with all of them. */
const LONGEST_VALUE = 10_000;

const someContacts = array(object({ value: aLine().required(), type: aLine().required() }));
const someValues = array(
  object({
    key: string().required(),
    value: string().ensure().max(LONGEST_VALUE),
    // Fields come back as they were read.
    ...unneeded('$id', 'label', 'prompt', 'recordType', 'hidden', 'disabled', 'lock', 'validation'),
  }),
);

/** Whether a dropdown offers the value. A person's present value may stay after it has left the options. */
function isOffered(person: StoredPerson, field: PersonField, value: string): boolean {
  const { type, options = [] } = field.validation;
  if (!isDropdown(type)) return true;
  const choicesOf = (text: string) => (type === 'picklist' ? [text] : parseMultiSelectValue(text));
  const known = [...options.map((option) => option.value), ...choicesOf(readValue(person, field))];
  return choicesOf(value).every((choice) => known.includes(choice));
}

function checkValue(person: StoredPerson, field: PersonField, value: string): void {
  const { label, validation } = field;
  const fault =
    findFault(validation, value, isValidPhoneNumber) ??
    (isOffered(person, field, value) ? undefined : 'There is no such option');
  if (fault) throw new Refusal(400, 'validation_error', `${label}: ${fault}`);
}

/** Fields with texts as values; documents are uploaded instead. */
const textFieldsOf = (store: Store, teamId: string) =>
  fieldsOnPersons(store, teamId).filter(({ validation }) => validation.type !== 'file');

const aPerson = object({
  firstName: aLine(),
  lastName: aLine(),
  tags: array(aLine().required()),
  emails: someContacts,
  phoneNumbers: someContacts,
  fields: someValues,
}).test(...someOf());

/** Changes only the properties and fields in the request. */
export async function updatePerson({
  store,
  person,
  body,
}: PersonContext & Sends<typeof aPerson>): Promise<void> {
  const { fields = [], ...carried } = await body(aPerson);
  if ([carried.emails, carried.phoneNumbers].some((list = []) => list.length > MOST_CONTACTS)) {
    throw new Refusal(400, 'too_many_contacts');
  }
  const known = textFieldsOf(store, person.teamId);
  changePerson(store, person.$id, (now) => {
    for (const part of ['firstName', 'lastName'] as const) {
      const name = carried[part] ?? '';
      // Unchanged names aren't checked: linked records may have longer ones.
      if (name.length > LONGEST_PERSON_NAME && name !== now[part]) throw new Refusal(400, 'text_too_long');
    }
    const entered: Record<string, string> = {};
    const shown = withHeardValues(store, now);
    for (const { key, value } of fields) {
      const field = known.find((one) => one.key === key);
      // Unchanged values aren't checked: they may be older than their field's rule.
      if (!field || value === readValue(shown, field)) continue;
      checkValue(shown, field, value);
      entered[key] = value;
    }
    return { ...carried, ...enterValues(now, entered) };
  });
  const contacts = [...(carried.emails ?? []), ...(carried.phoneNumbers ?? [])];
  takeOverUnnamed(
    store,
    person.$id,
    contacts.map(({ value }) => value),
  );
}

const someChanges = object({ fields: someValues.required() });

export async function updateValues({
  store,
  person,
  body,
}: PersonContext & Sends<typeof someChanges>): Promise<void> {
  const { fields } = await body(someChanges);
  const known = textFieldsOf(store, person.teamId);
  for (const { key, value } of fields) {
    const field = known.find((one) => one.key === key);
    // An owner may have hidden or removed the field meanwhile.
    if (!field) throw new Refusal(404, 'person_field_not_found');
    checkValue(person, field, value);
  }
  const sent = Object.fromEntries(fields.map(({ key, value }) => [key, value]));
  changePerson(store, person.$id, (now) => enterValues(now, sent));
}
