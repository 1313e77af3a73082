import type { FieldSuggestion, FieldValue } from '../../../src/fields/fields.ts';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import type { Period } from '../amounts/amounts.ts';
import { findCurrency } from '../amounts/name-currency.ts';
import type { Pay } from '../amounts/read-pay.ts';
import { correctTalk } from '../reading/correct-talk.ts';
import { notesOf, type TeamTexts } from '../reading/passages.ts';
import { LONGEST_SENTENCE, type Spoken } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { findNamedValues, isMoney, moneyFor } from './from-labels.ts';
import { readTyped } from './from-notes.ts';
import { readSaidValues, type SaidValues, saidValuesOf } from './from-talk.ts';

/** Values by the ids of their fields. */
export type Proposals = Record<string, FieldValue>;

/** What people have typed of pay and dates, or what is plain in it. Quotes are left to the talk from which they are. */
function findTypedValues(meeting: TeamTexts, isClient: boolean, isPlain = false): SaidValues {
  const typed = notesOf(meeting).filter(({ text }) => !text.includes('“') && text.length <= LONGEST_SENTENCE);
  const sentences = typed.map(({ text }, line): Spoken => ({ line, speaker: '', isTeam: false, text }));
  return readSaidValues(sentences, isClient, meeting.countries, (mention) => {
    const { text, category } = typed[mention.place]!;
    const meant = readTyped(mention, text, category, isClient);
    return isPlain && meant?.chance !== 1 ? { chance: 1 } : meant;
  });
}

/** Values that are known, in a currency where none was told. */
const inMoney = (values: SaidValues, currency?: string): SaidValues =>
  Object.fromEntries(
    Object.entries(values).flatMap(([role, value]) => {
      if (!value) return [];
      return [[role, typeof value === 'string' ? value : { ...value, currency: value.currency ?? currency }]];
    }),
  );

/**
 * What a meeting tells of pay and dates. What people have typed comes before what was said. Where nothing tells the currency, it
 * is that of the record, if it has one; and people type their own.
 */
export function findSaidValues(meeting: TeamTexts, isClient: boolean, ofRecord?: string): SaidValues {
  const typed = ofRecord ?? findCurrency(undefined, [meeting.countryOfTyped ?? '']);
  return {
    ...inMoney(saidValuesOf(meeting, isClient), ofRecord),
    ...inMoney(findTypedValues(meeting, isClient), typed),
  };
}

/** Day rate of somebody who names only one. */
function dayRateOf({ now, wanted }: SaidValues): Pay | undefined {
  const [rate, other] = [now, wanted].filter((pay) => pay?.period === 'daily');
  return other && other.from !== rate?.from ? undefined : rate;
}

/** What fields ask for, by the words of their descriptions. The first that suits counts. */
const ASKED: [RegExp, (values: SaidValues) => Pay | string | undefined | 0][] = [
  [/\bnotice\b/i, ({ notice }) => notice],
  [/\b(?:start|available)\b/i, ({ start }) => start],
  [/\b(?:desired|expected)\b/i, ({ wanted }) => wanted],
  [/\bcurrent\b/i, ({ now }) => now],
  [/\brate\b/i, dayRateOf],
  [/\bfee\b/i, ({ fee }) => fee],
  [/\bfrom\b/i, ({ pays }) => pays?.to && pays],
  [/\bto\b/i, ({ pays }) => pays && { ...pays, from: pays.to ?? pays.from }],
];

function toValue(field: FieldSuggestion, said: SaidValues): FieldValue | undefined {
  const found = ASKED.find(([words]) => words.test(field.schema.description))?.[1](said);
  if (!found) return undefined;
  if (typeof found !== 'string') return moneyFor(field, found);
  return field.type === 'text' ? capitalizeFirstLetter(found) : undefined;
}

/** Fields of a client's record, in whose talks the same words tell of the position. */
const OF_CLIENTS = /\b(?:fee|needs|pays)\b/i;

/** Values that notes name, and those that are read for the candidate's fields, and for the client's. */
function fill(
  fields: FieldSuggestion[],
  meeting: TeamTexts,
  readSide: (isClient: boolean) => SaidValues,
): Proposals {
  const sides = Map.groupBy(fields, ({ schema }) => OF_CLIENTS.test(schema.description));
  const found = [...sides].flatMap(([isClient, own]) => {
    const said = readSide(isClient);
    return own.flatMap((field) => {
      const value = toValue(field, said);
      return value === undefined ? [] : [[field.id, value]];
    });
  });
  return { ...Object.fromEntries(found), ...findNamedValues(fields, meeting) };
}

/** Finds named values, and amounts, notice periods and start dates for the fields that ask for them. */
export function findValues(fields: FieldSuggestion[], texts: TeamTexts): Proposals {
  const meeting = correctTalk(texts);
  const held = fields.map(({ value }) => value).find(isMoney);
  return fill(fields, meeting, (isClient) => findSaidValues(meeting, isClient, held?.currency));
}

/** Finds what notes plainly name as somebody's pay, notice or start: "Wants 95k" under "Salary". */
export const findPlainValues = (fields: FieldSuggestion[], meeting: TeamTexts): Proposals =>
  fill(fields, meeting, (isClient) => findTypedValues(meeting, isClient, true));

const NOTICE = subjectAt('Notice period');
const AVAILABILITY = subjectAt('Availability');
const SALARY = subjectAt('Salary');

/** Times behind an amount. Nobody says it of a yearly one. */
const TIMES: Partial<Record<Period, string>> = {
  monthly: ' a month',
  weekly: ' a week',
  daily: ' a day',
  hourly: ' an hour',
};

function namePay({ from, to, currency, period }: Pay): string {
  const name = (amount: number) => {
    const digits = { minimumFractionDigits: amount % 1 > 0 ? 2 : 0, maximumFractionDigits: 2 };
    return amount.toLocaleString('en', currency ? { style: 'currency', currency, ...digits } : digits);
  };
  return `${name(from)}${to ? ` to ${name(to)}` : ''}${TIMES[period] ?? ''}`;
}

/** Value on a subject in words, as documents ask for it. What somebody earns today is theirs to tell. */
export function nameValue(
  subjects: Set<number>,
  { wanted, pays, notice, start }: SaidValues,
): string | undefined {
  const pay = wanted ?? pays;
  if (subjects.has(SALARY)) return pay && namePay(pay);
  if (subjects.has(NOTICE)) return notice;
  return subjects.has(AVAILABILITY) ? start : undefined;
}
