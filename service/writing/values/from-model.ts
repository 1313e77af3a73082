import type { FieldValue } from '../../../src/fields/fields.ts';
import { isNothing } from '../../models/take-answer.ts';
import { askedPeriod } from '../amounts/amounts.ts';
import { findCurrency, readCurrency } from '../amounts/name-currency.ts';
import { findNumbers } from '../amounts/numbers.ts';
import type { Proposals } from './fill-fields.ts';
import { type AskedField, readValue } from './from-labels.ts';

const quote = (values: unknown[] = []) => values.map((value) => JSON.stringify(value)).join(', ');

/** Form of a field's value, in words for a model. */
function formOf({ type, schema }: AskedField): string {
  const { options, enum: names, properties } = schema;
  const choices = quote(options?.map(({ value }) => value) ?? names);
  const money = '"amount": a number, "currency": its code, such as "GBP" or "USD"';
  switch (type) {
    case 'number':
      return 'a number';
    case 'boolean':
      return 'true or false';
    case 'select':
      return `one of ${choices}`;
    case 'multi-select':
      return `a list of some of ${choices}`;
    case 'money':
      return `{${money}}`;
    case 'salary':
      return `{${money}, "timeframe": one of ${quote(properties?.timeframe?.enum)}}`;
    default:
      return 'a short text';
  }
}

/** Fields with what they ask for, and the form of their values. */
export const listFields = (fields: AskedField[]): string =>
  fields.map((field) => `- "${field.id}" (${field.schema.description}): ${formOf(field)}`).join('\n');

/** What some models write into JSON that doesn't belong there: comments, and commas within numbers and behind the last value. */
const COMMENT = /(?<=[\]}",\d]\s*)\/\/[^\n"]*$/gm;
const NEEDLESS_COMMA = /(?<=: ?\d{1,3}(?:,\d{3})*),(?=\d{3}\b)|,(?=\s*[}\]])/g;

/** Answers by the names of their fields, out of a text with a JSON object or else with lines such as "Job Title: Baker". */
export function readAnswers(text: string): Record<string, unknown> | undefined {
  const json = text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1);
  for (const one of [json, json.replace(COMMENT, '').replace(NEEDLESS_COMMA, '')]) {
    try {
      const found = Object(JSON.parse(one));
      const [first, ...others] = Object.values(found);
      // Some put all of it into another object.
      const isWrapped = others.length === 0 && Object(first) === first && !('amount' in Object(first));
      return isWrapped && !Array.isArray(first) ? (first as Record<string, unknown>) : found;
    } catch {}
  }
  const lines = [...text.replaceAll('**', '').matchAll(/^[-*•\s"']*([^:\n{}]{2,60}?)["']?: *(.+?),?$/gm)];
  return lines.length > 0 ? Object.fromEntries(lines.map(([, name, answer]) => [name, answer])) : undefined;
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

/** What some models write into a field of which nothing was said. */
const NOT_SAID = /^no\b.*\b(?:discussed|given|mentioned|provided|said|specified|stated)\b/i;

/** Value in the form of its field, from one that a model wrote. Undefined where it says nothing. */
function takeValue(field: AskedField, answer: unknown, countries: string[]): FieldValue | undefined {
  const { type } = field;
  const text = String(answer ?? '');
  const readOption = (one: unknown) => readValue({ ...field, type: 'select' }, String(one), countries) ?? [];
  if (type === 'select') return readValue(field, text, countries);
  if (type === 'multi-select' && Array.isArray(answer)) {
    const chosen = answer.flatMap(readOption).map(String);
    return chosen.length > 0 ? chosen : undefined;
  }
  if (isNothing(text) || NOT_SAID.test(text)) return undefined;
  if (type === 'number') {
    const [number, ...others] = findNumbers(text);
    // A zero stands for what wasn't said.
    return others.length === 0 ? number?.value || undefined : undefined;
  }
  if (type === 'boolean' && /^(?:false|true)$/i.test(text)) return /true/i.test(text);
  if (type === 'money' || type === 'salary') {
    const parts = Object(answer) === answer ? (answer as Record<string, unknown>) : undefined;
    return parts ? readMoney(field, parts, countries) : readValue(field, text, countries);
  }
  return typeof answer === 'string' || typeof answer === 'number'
    ? readValue(field, text, countries)
    : undefined;
}

const bare = (name: string) => name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/** Values for fields out of what a model wrote, which may call a field by its label. */
export function takeValues(
  fields: AskedField[],
  written: Record<string, unknown>,
  countries: string[] = [],
): Proposals {
  const answers = new Map(Object.entries(written).map(([name, answer]) => [bare(name), answer]));
  return Object.fromEntries(
    fields.flatMap((field) => {
      const { id, label, schema } = field;
      const answer = answers.get(bare(id)) ?? answers.get(bare(label ?? schema.description));
      const value = takeValue(field, answer, countries);
      return value === undefined ? [] : [[id, value]];
    }),
  );
}
