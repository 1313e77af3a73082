import type { FieldSuggestion, FieldValue, Money } from '../../../src/fields/fields.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { findCurrency } from '../amounts/name-currency.ts';
import { type Pay, readPay } from '../amounts/read-pay.ts';
import { type MeetingTexts, notesOf, type TeamTexts } from '../reading/passages.ts';
import { wordsOf } from '../reading/telling-words.ts';

/** Field to be filled. `label` is its name, where the description says more. */
export interface AskedField extends FieldSuggestion {
  label?: string;
}

export const isMoney = (value: unknown): value is Money =>
  Object(value) === value && 'currency' in Object(value);

/** Pay as a field for money holds it. Undefined where the field has no such currency, or no such time. */
export function moneyFor({ type, schema }: FieldSuggestion, { from, currency, period }: Pay) {
  const { properties } = schema;
  if (!currency || !properties?.currency.enum.includes(currency)) return undefined;
  const money = { amount: from, currency };
  if (type === 'money') return money;
  return properties.timeframe?.enum.includes(period) ? { ...money, timeframe: period } : undefined;
}

/** Value for a field, from the words behind its name. Undefined where they could mean more than one thing. */
export function readValue(field: AskedField, text: string, countries: string[]): FieldValue | undefined {
  const { type, schema, value: held } = field;
  const options = schema.options ?? schema.enum?.map((name) => ({ label: name, value: name })) ?? [];
  const findOption = (name: string) =>
    options.find(({ label, value }) => [label, String(value)].map(wordsOf).includes(wordsOf(name)))?.value;
  switch (type) {
    case 'text':
      return text;
    case 'number': {
      const numbers = text.match(/\d+(?:\.\d+)?/g) ?? [];
      return numbers.length === 1 ? Number(numbers[0]) : undefined;
    }
    case 'boolean':
      return /^(?:no|yes)\b/i.test(text) ? /^yes/i.test(text) : undefined;
    case 'select':
      return findOption(text);
    case 'multi-select': {
      const found = text.split(/\s*(?:[,;/]|\band\b)\s*/i).map(findOption);
      return found.every((value) => typeof value === 'string') ? found : undefined;
    }
    case 'money':
    case 'salary': {
      const [amount, ...others] = findAmounts(text);
      if (!amount?.isSure || others.length > 0) return undefined;
      const pay = readPay(amount, { home: findCurrency(undefined, countries) });
      if (!pay || pay.to) return undefined;
      const ofRecord = isMoney(held) ? held.currency : undefined;
      const currency = pay.currency ? findCurrency(pay.currency, countries) : ofRecord;
      return moneyFor(field, { ...pay, currency });
    }
    default:
      return undefined;
  }
}

/** Words that notes put behind a name, as in "Desired position: Data Engineer", or that alone under such a title. */
function findNamedWords(meeting: MeetingTexts): { name: string; words: string; isTitle: boolean }[] {
  const lines = notesOf(meeting);
  const byTitle = Map.groupBy(lines, ({ category }) => category);
  return lines.flatMap(({ category, text }) => {
    const [name = '', ...parts] = text.split(/\s*[:–—]\s+/);
    const isTitle = parts.length === 0;
    const words = isTitle && byTitle.get(category)!.length === 1 ? text : parts[0];
    // Quotes are what somebody said about it, and not the thing itself.
    if (!words || parts.length > 1 || /[“”]/.test(words)) return [];
    return { name: wordsOf(isTitle ? category : name), words: words.replace(/\.$/, ''), isTitle };
  });
}

/** Words that notes put behind exactly this name within a line. */
export function findNamedLines(meeting: MeetingTexts, asked: string): string | undefined {
  const named = findNamedWords(meeting).filter(({ name, isTitle }) => !isTitle && name === wordsOf(asked));
  const [words, ...others] = new Set(named.map((one) => one.words));
  return others.length === 0 ? words : undefined;
}

/** Values that the notes name together with their fields. Of these, plain rules are sure. */
export function findNamedValues(fields: AskedField[], meeting: TeamTexts): Record<string, FieldValue> {
  const named = findNamedWords(meeting);
  return Object.fromEntries(
    fields.flatMap((field) => {
      const label = wordsOf(field.label ?? field.schema.description);
      const [words, ...others] = new Set(named.flatMap(({ name, words }) => (name === label ? words : [])));
      const value =
        words && others.length === 0 ? readValue(field, words, meeting.countries ?? []) : undefined;
      return value === undefined ? [] : [[field.id, value]];
    }),
  );
}
