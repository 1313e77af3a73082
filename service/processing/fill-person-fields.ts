import { format } from 'date-fns/format';
import { isValidPhoneNumber } from 'libphonenumber-js/max';
import type { FieldValue } from '../../src/fields/fields.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { type FieldType, isDropdown, type PersonField } from '../../src/people/field-types.ts';
import { findFault, parseMultiSelectValue, toStored } from '../../src/people/field-values.ts';
import { meetings } from '../meetings/meetings.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import type { Models } from '../models/model-server.ts';
import { fieldsOf } from '../people/person-fields.ts';
import { changePerson, type HeardValue, persons, withHeardValues } from '../people/persons.ts';
import type { Service } from '../server/routing.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { findSureValues } from '../writing/tasks.ts';
import type { AskedField } from '../writing/values/from-labels.ts';

/** Types under which the fields' values are asked for. */
const ASKED_TYPES: Record<FieldType, AskedField['type']> = {
  text: 'text',
  multiText: 'text',
  number: 'number',
  boolean: 'boolean',
  picklist: 'select',
  multiSelectPicklist: 'multi-select',
  currency: 'money',
  date: 'text',
  phoneNumber: 'text',
  file: 'text',
};

const ISO_DAY = /^\d{4}-\d\d-\d\d$/;
/** Day with the month's name, such as "1 March 2027", which can't be mistaken for another. */
const WRITTEN_DAY = /^(?:\d{1,2} [a-z]+|[a-z]+ \d{1,2},?) \d{4}$/i;

function toQuestion({ key, label, prompt, validation }: PersonField, value?: string): AskedField {
  const { type, options, tickers } = validation;
  const form =
    type === 'date' ? ' (as YYYY-MM-DD)' : type === 'phoneNumber' ? ' (with + and the country’s code)' : '';
  return {
    id: key,
    label,
    type: ASKED_TYPES[type] ?? 'text',
    value,
    schema: {
      description: `${label}${form}: ${prompt}`,
      options: options?.map((option) => ({ label: option.label, value: option.value })),
      properties: tickers && { currency: { enum: tickers } },
    },
  };
}

/** Answer in the form that persons store. Undefined when it doesn't fit the field. */
function toValue({ validation }: PersonField, answer: FieldValue | undefined): string | undefined {
  const { type, options = [], tickers = [] } = validation;
  let value: string;
  if (type === 'currency') {
    const { amount, currency } = Object(answer);
    if (!Number.isFinite(amount) || !tickers.includes(currency)) return undefined;
    value = `${currency} ${amount}`;
  } else if (Array.isArray(answer) && type !== 'text') value = JSON.stringify(answer);
  else if (['string', 'number', 'boolean'].includes(typeof answer)) {
    value = toStored(type, type === 'multiText' ? String(answer).replace(/[,;]/g, ' ') : String(answer));
    if (type === 'phoneNumber') value = value.replace(/[ ()./-]/g, '');
  } else return undefined;

  if (type === 'date') {
    const day = WRITTEN_DAY.test(value) && Date.parse(value) ? format(value, 'yyyy-MM-dd') : value;
    // Noon in UTC is the same day for nearly everybody.
    return ISO_DAY.test(day) && Date.parse(day) ? `${day}T12:00:00.000Z` : undefined;
  }
  const chosen = type === 'picklist' ? [value] : parseMultiSelectValue(value);
  const isOffered =
    !isDropdown(type) || chosen.every((one) => options.some((option) => option.value === one));
  return value && isOffered && !findFault(validation, value, isValidPhoneNumber) ? value : undefined;
}

/** Those of the values that fit their fields, in the form that persons store. */
function toHeard(fields: PersonField[], values: Record<string, FieldValue>): Omit<HeardValue, 'meetingId'>[] {
  return fields.flatMap((field) => {
    const { key } = field;
    const value = toValue(field, Object.hasOwn(values, key) ? values[key] : undefined);
    return value === undefined ? [] : [{ key, value }];
  });
}

/**
 * Fills the fields of the person with whom a meeting was held. Locked fields stay as they are, and so do values that a
 * member has entered. With several persons there is no telling of whom something was said.
 */
export async function fillPersonFields(service: Service & Models, meeting: Meeting): Promise<void> {
  const { store } = service;
  const { $id, teamId, personIds } = meeting;
  const [personId, ...others] = personIds;
  const fields = fieldsOf(store, teamId).filter(
    ({ lock, disabled, validation }) => !lock && !disabled && validation.type !== 'file',
  );
  if (!personId || others.length > 0 || fields.length === 0) return;

  const texts = shareable(teamTextsOf(store, meeting));
  // Most values that plain rules find are good enough to be looked at, not to be kept unseen.
  const before = store.get(persons, personId);
  const held = before && withHeardValues(store, before).values;
  const questions = fields.map((field) => toQuestion(field, held?.[field.key]));
  const values = await findSureValues(service, questions, texts);
  const person = store.get(persons, personId);
  // The meeting may have been made private meanwhile, or linked to somebody else.
  if (!person || !store.get(meetings, $id)?.personIds.includes(personId)) return;
  const found = toHeard(fields, values)
    .filter(({ key }) => !person.values[key])
    .map((heard) => ({ ...heard, meetingId: $id }));
  if (found.length === 0) return;
  const isOlder = (heard: HeardValue) =>
    heard.meetingId === $id && found.some(({ key }) => key === heard.key);
  changePerson(store, personId, ({ heard }) => ({
    heard: [...heard.filter((one) => !isOlder(one)), ...found],
  }));
}
