import type { FieldValue } from '../../../src/fields/fields.ts';
import {
  type AnswerForm,
  aNumber,
  aRecord,
  aText,
  bare,
  listOf,
  namesFor,
  oneOf,
  orNothing,
  type Part,
} from '../../models/answer-form.ts';
import { textOf } from '../../models/take-answer.ts';
import { askedPeriod } from '../amounts/amounts.ts';
import { findCurrency, readCurrency } from '../amounts/name-currency.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { keepsTyped } from '../notes/keeps-typed.ts';
import type { Proposals } from './fill-fields.ts';
import { type AskedField, readValue } from './from-labels.ts';

/** Form of a field's value. What a talk names may be none of a field's currencies, so that these are free. */
function formOf({ type, schema }: AskedField): Part {
  const { options, enum: names, properties } = schema;
  const choices = oneOf(options?.map(({ label }) => label) ?? names ?? []);
  const amount = { amount: aNumber(), currency: aText() };
  switch (type) {
    case 'number':
      return aNumber();
    case 'boolean':
      return { type: 'boolean' };
    case 'select':
      return choices;
    case 'multi-select':
      return listOf(choices);
    case 'money':
    case 'salary':
      return aRecord(properties?.timeframe ? { ...amount, timeframe: aText() } : amount);
    default:
      return aText();
  }
}

/** What a model is told of each type of values. It would copy an example. */
const HINTS: Partial<Record<AskedField['type'], string>> = {
  money: ', with the three letters of its currency',
  salary: ', with the three letters of its currency, and "yearly", "monthly", "weekly", "daily" or "hourly"',
};

/** Names under which a model is asked for the fields' values. */
const namesOf = (fields: AskedField[]) =>
  namesFor(fields.map(({ label, schema }) => label ?? schema.description));

/** Form that asks for the values of fields, each behind the words that tell it: a model that finds none makes up no value. */
export function formFor(fields: AskedField[]): AnswerForm {
  const names = namesOf(fields);
  return Object.fromEntries(
    fields.map((field, place) => {
      const { description, isAddedTo } = field.schema;
      const hint = isAddedTo
        ? ', only what is new: the record keeps what it holds'
        : (HINTS[field.type] ?? '');
      const part = aRecord({ words_that_show_it: aText(), value: formOf(field) });
      return [names[place], orNothing({ ...part, description: description + hint })];
    }),
  );
}

/** Names of fields for what somebody earns in a month or a year. */
const OF_SALARY = /\b(?:compensation|package|salary)\b/i;
/** Less than this is an hour's or a day's pay, or thousands of which only the number was written. */
const LEAST_SALARY = 1000;

/** Amount of money whose parts may be written as people say them: "68,000", "$", "Yearly". */
function readMoney(field: AskedField, answer: Record<string, unknown>, countries: string[]) {
  const [amount, currency, time] = [answer.amount, answer.currency, answer.timeframe].map((part) =>
    String(part ?? '').toLowerCase(),
  ) as [string, string, string];
  const value = (findNumbers(amount)[0]?.value ?? 0) * (/\dk\b/.test(amount) ? 1000 : 1);
  const code = findCurrency(readCurrency(currency) ?? currency.toUpperCase(), countries);
  const { properties } = field.schema;
  if (!value || !code || !properties?.currency.enum.includes(code)) return undefined;
  const times = properties.timeframe?.enum;
  const isOfSalary = times
    ? /^(?:$|ann|year)/.test(time)
    : OF_SALARY.test(field.label ?? field.schema.description);
  if (isOfSalary && value < LEAST_SALARY) return undefined;
  if (!times) return { amount: value, currency: code };
  const timeframe = times.find((one) => time && one.startsWith(time)) ?? askedPeriod(time);
  if (!timeframe) return readValue(field, `${code} ${value}`, countries);
  return times.includes(timeframe) ? { amount: value, currency: code, timeframe } : undefined;
}

/** Value in the form of its field, from one that a model wrote. Undefined where it says nothing. */
function takeValue(field: AskedField, answer: unknown, countries: string[]): FieldValue | undefined {
  const { type } = field;
  if (answer === null || answer === undefined) return undefined;
  const text = String(answer);
  if (type === 'select') return readValue(field, text, countries);
  if (type === 'multi-select' && Array.isArray(answer)) {
    const option = { ...field, type: 'select' as const };
    const chosen = answer.flatMap((one) => readValue(option, String(one), countries) ?? []);
    return chosen.length > 0 ? chosen.map(String) : undefined;
  }
  if (typeof answer === 'string' && !textOf(answer)) return undefined;
  if (type === 'number') {
    const [number, ...others] = findNumbers(text);
    // A zero stands for what wasn't said.
    return others.length === 0 ? number?.value || undefined : undefined;
  }
  if (type === 'boolean' && /^(?:false|true)$/i.test(text)) return /true/i.test(text);
  if ((type === 'money' || type === 'salary') && Object(answer) === answer)
    return readMoney(field, answer as Record<string, unknown>, countries);
  return typeof answer === 'string' || typeof answer === 'number'
    ? readValue(field, text, countries)
    : undefined;
}

/** Fewest letters of words that show something which doesn't stand in them, such as a "yes". */
const LEAST_LETTERS = 8;

const IS_DAY = /^\d{4}-\d\d-\d\d$/;
const IS_PHONE_NUMBER = /^\+?[\d ()./-]{6,}$/;
/** Last digits of a phone number, which people say with and without a dial code. */
const OWN_DIGITS = 6;

/** Digits of a text in their order, also of numbers in words. */
function digitsIn(text: string): string {
  const numbers = findNumbers(text).map(({ start, end, value }) => {
    const words = text.slice(start, end);
    return /\d/.test(words) ? words : value;
  });
  return numbers.join('').replace(/\D/g, '');
}

/** Whether a value stands in these words, as far as one can. */
function standsIn(words: string, value: FieldValue, { type }: AskedField): boolean {
  const text = String(Object(value).amount ?? value);
  if (!/^(?:money|number|salary|text)$/.test(type) || IS_DAY.test(text))
    return bare(words).length >= LEAST_LETTERS;
  if (type === 'text' && bare(words).length < LEAST_LETTERS) return bare(words).includes(bare(text));
  if (!IS_PHONE_NUMBER.test(text) || type !== 'text') return keepsTyped(words, text);
  return digitsIn(words).includes(text.replace(/\D/g, '').slice(-OWN_DIGITS));
}

/** Entries of a list, such as skills, that these words name. */
function namedIn(words: string, list: string[], { schema }: AskedField): string[] {
  const labelOf = (one: string) => schema.options?.find(({ value }) => value === one)?.label ?? one;
  return list.filter((one) => bare(words).includes(bare(labelOf(one))));
}

/** Fewest words in a row that are copied by no chance. */
const LEAST_COPIED = 3;

/** Whether words come from a text (bare), though some may be left out. "Not mentioned" doesn't. */
function isCopied(words: string, all: string): boolean {
  const parts = words.split(/\s+/).map(bare).filter(Boolean);
  const last = Math.max(0, parts.length - LEAST_COPIED);
  return parts.slice(0, last + 1).some((_, at) => all.includes(parts.slice(at, at + LEAST_COPIED).join('')));
}

/**
 * Values for fields out of what a model wrote, without those whose words nobody has said or written. Where nobody will look at
 * them, only those that stand in such words.
 */
export function takeValues(
  fields: AskedField[],
  written: Record<string, unknown>,
  countries: string[] = [],
  { told, isUnseen }: { told: string; isUnseen: boolean },
): Proposals {
  const names = namesOf(fields);
  const all = bare(told);
  return Object.fromEntries(
    fields.flatMap((field, place) => {
      const answer = written[names[place]!];
      // Servers that give no form may give the value alone.
      const isShown = Object(answer) === answer && 'value' in Object(answer);
      const { value: given, words_that_show_it: shown } = isShown ? Object(answer) : { value: answer };
      const words = textOf(shown);
      if (isShown && !(words && isCopied(words, all))) return [];
      const value = takeValue(field, given, countries);
      if (value === undefined) return [];
      if (!isUnseen) return [[field.id, value]];
      if (!words || !all.includes(bare(words))) return [];
      if (!Array.isArray(value)) return standsIn(words, value, field) ? [[field.id, value]] : [];
      const named = namedIn(words, value, field);
      return named.length > 0 ? [[field.id, named]] : [];
    }),
  );
}
