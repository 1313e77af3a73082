import type { FieldSuggestion, FieldValue } from '../../src/fields/fields.ts';
import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { type Amount, findAmounts } from './amounts.ts';
import { findNamedValues } from './named-values.ts';
import { type MeetingTexts, notesOf, type TeamTexts } from './passages.ts';
import { type Remark, remarksOf } from './remarks.ts';
import { subjectAt } from './sorting/subjects.ts';

/** Values by the ids of their fields. */
export type Proposals = Record<string, FieldValue>;

/** Words of somebody who names a wish, not the present state. */
export const EXPECTED =
  /\b(?:expect|want|would|wish|need|ask|desire|target|hop(?:e|ing)|looking for|at least|(?:below|less than|reach|under)\b)|['’]d (?:be|like|say|take)\b/i;

/** Words of somebody who tells what is the case today. */
export const PRESENT =
  /\b(?:(?<!\bto )(?:earn|makes?\b|gets?\b)|paid|current|today|now\b|is at|am at|at the moment|are you on|(?:they|do) (?:give|pay)\b)|['’]m (?:at|on)\b/i;

/** Choice of the amount for a field, by the words of its description. */
const AMOUNTS: [RegExp, (amount: Amount) => number | undefined][] = [
  [/\b(?:desired|expected)\b/i, ({ from, before }) => (EXPECTED.test(before) ? from : undefined)],
  [
    /\bcurrent\b/i,
    ({ from, before, after }) =>
      !EXPECTED.test(before) && PRESENT.test(before + after.slice(0, 10)) ? from : undefined,
  ],
  [/\bfrom\b/i, ({ from, to }) => (to ? from : undefined)],
  [/\bto\b/i, ({ to }) => to],
  [/\brate\b/i, ({ from }) => from],
];

const TIMEFRAMES: [RegExp, string][] = [
  [/^\s*(?:an?|per|each) hour|^ hourly/i, 'hourly'],
  [/^\s*(?:an?|per|each) day|^ daily/i, 'daily'],
  [/^\s*(?:an?|per|each) month|^ monthly/i, 'monthly'],
];
const timeframeOf = ({ after }: Amount) => TIMEFRAMES.find(([words]) => words.test(after))?.[1] ?? 'yearly';

const [NOTICE, AVAILABILITY, SALARY] = [
  subjectAt('Notice period'),
  subjectAt('Availability'),
  subjectAt('Salary'),
];

const DURATION = '((?:\\d+|an?|one|two|three|four|five|six|eight|ten|twelve) (?:day|week|month)s?)';
const DAY_OR_MONTH =
  '(?:day|week|month|year|(?:mon|tues|wednes|thurs|fri)day|january|february|march|april|may|june|july|august|september|october|november|december)s?';
const TIME = `((?:in|on|from|by|after|next)\\b[^.,;?!]{0,20}?\\b${DAY_OR_MONTH}\\b(?: \\d{1,2}\\b)?|immediately|right away|now\\b)`;

/** Patterns of the words for a field, by its description. */
const PHRASES: [RegExp, RegExp[]][] = [
  [
    /\bnotice\b/i,
    [
      new RegExp(`\\bnotice\\b[^.;]{0,30}?\\b${DURATION}\\b`, 'i'),
      new RegExp(`${DURATION}['’]? notice`, 'i'),
    ],
  ],
  [
    /\b(?:start|available)\b/i,
    [new RegExp(`\\b(?:start|begin|available)\\b\\W+(?:\\w+ ){0,2}?${TIME}`, 'i')],
  ],
];

/** Subjects that a field is about, with the pattern of its value in what was said on them. */
const ON_SUBJECT: [RegExp, number, RegExp][] = [
  [/\bnotice\b/i, NOTICE, new RegExp(`${DURATION}(?!['’]? (?:holiday|leave|off))\\b`, 'i')],
  [/\b(?:start|available)\b/i, AVAILABILITY, new RegExp(`\\b${TIME}`, 'i')],
];

/** Sentences of the notes that are no quotes. Quotes are read in the transcript, with their questions. */
const typedLines = (meeting: MeetingTexts): string[] =>
  notesOf(meeting).flatMap(({ text }) => (text.includes('“') ? [] : [text]));

function findText(description: string, lines: string[], remarks: Remark[]): string | undefined {
  const patterns = PHRASES.find(([words]) => words.test(description))?.[1] ?? [];
  const [, subject = -1, value] = ON_SUBJECT.find(([words]) => words.test(description)) ?? [];
  const answers = remarks.filter(({ shares }) => shares[subject]! > 0.5);
  const found =
    // An answer tells more than its question: "Is it still three months?" "No, four weeks."
    answers.map(({ text }) => value?.exec(text)?.[1]).find(Boolean) ??
    lines.flatMap((line) => patterns.map((pattern) => pattern.exec(line)?.[1])).find(Boolean);
  return found && capitalizeFirstLetter(found.trim());
}

/** Words with which somebody asks politely, and names no wish. */
const POLITE = /\b(?:can|could|may) i ask\b|\bif (?:i may|you do(?:n['’]t| not) mind).*$/i;

/** Amounts that a guest names for a salary. Where they don't say which one, the question does. */
function salariesIn({ question, text, shares }: Remark): Amount[] {
  if (shares[SALARY]! < 0.3) return [];
  return findAmounts(text, true).map((amount, index) => {
    const isTold = [EXPECTED, PRESENT].some((words) => words.test(amount.before + amount.after.slice(0, 10)));
    const before = `${question.replace(POLITE, '')} ${amount.before}`;
    return index > 0 || isTold ? amount : { ...amount, before };
  });
}

function proposeAmount({ type, schema, value }: FieldSuggestion, amounts: Amount[]): FieldValue | undefined {
  const choose = AMOUNTS.find(([words]) => words.test(schema.description))?.[1];
  const timeframes = schema.properties?.timeframe?.enum ?? ['daily'];
  const found = amounts.find((amount) => {
    const timeframe = timeframeOf(amount);
    const isYearly = timeframe === 'yearly' && type === 'salary';
    return choose?.(amount) && timeframes.includes(timeframe) && (!isYearly || amount.from >= 1000);
  });
  if (!found || !choose) return undefined;
  const held = value && typeof value === 'object' && 'currency' in value ? value.currency : undefined;
  const currencies = schema.properties?.currency.enum ?? [];
  const currency = found.currency ?? held ?? currencies[0];
  if (!currency || !currencies.includes(currency)) return undefined;
  const money = { amount: choose(found)!, currency };
  return type === 'salary' ? { ...money, timeframe: timeframeOf(found) } : money;
}

/** Finds named values, and amounts, notice periods and start dates for the fields that ask for them. */
export function findValues(fields: FieldSuggestion[], meeting: TeamTexts): Proposals {
  const remarks = remarksOf(meeting).filter(({ isTeam }) => !isTeam);
  const typed = typedLines(meeting);
  const lines = [...typed, ...remarks.map(({ question, text }) => `${question} ${text}`)];
  const amounts = [...typed.flatMap((line) => findAmounts(line)), ...remarks.flatMap(salariesIn)];
  const propose = (field: FieldSuggestion) => {
    if (field.type === 'text') return findText(field.schema.description, lines, remarks);
    return field.type === 'money' || field.type === 'salary' ? proposeAmount(field, amounts) : undefined;
  };
  const found = fields.flatMap((field) => {
    const value = propose(field);
    return value === undefined ? [] : [[field.id, value]];
  });
  return { ...Object.fromEntries(found), ...findNamedValues(fields, meeting) };
}

/** Expected salary, notice period or start date, as a document asks for them, from what was typed or a guest said. */
export function findValue(name: string, meeting: MeetingTexts, remarks: Remark[]): string | undefined {
  const lines = typedLines(meeting);
  if (!/\b(?:salary|pay)\b/i.test(name)) {
    const said = remarks.map(({ question, text }) => `${question} ${text}`);
    return findText(name, [...lines, ...said], remarks);
  }
  const wanted = lines.flatMap((line) => findAmounts(line)).find(({ before }) => EXPECTED.test(before));
  if (!wanted) return undefined;
  const { from, currency } = wanted;
  return currency
    ? from.toLocaleString('en', { style: 'currency', currency, maximumFractionDigits: 0 })
    : from.toLocaleString('en');
}
