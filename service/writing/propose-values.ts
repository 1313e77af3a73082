import type { FieldSuggestion, FieldValue } from '../../src/fields/fields.ts';
import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { type Amount, findAmounts } from './amounts.ts';
import { askModel } from './ask-model.ts';
import { ModelFailure, type Models } from './model-server.ts';
import { findNamedValues } from './named-values.ts';
import { type MeetingTexts, notesOf, notesText, speechOf, transcriptText } from './passages.ts';

/** Words of somebody who names a wish, not the present state. */
export const EXPECTED =
  /\b(?:expect|want|would|wish|need|ask|desire|target|hop(?:e|ing)|looking for|at least)/i;

/** Words of somebody who tells what is the case today. */
export const PRESENT = /\b(?:earn|makes?\b|gets?\b|paid|current|today|now\b|is at|am at)/i;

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

/** Lines of notes and transcript. An answer stands in one line with its question, which tells what it means. */
function linesOf(meeting: MeetingTexts): string[] {
  const speech = speechOf(meeting).map(({ text, speaker }, index, all) => {
    const before = all[index - 1];
    return before?.text.endsWith('?') && before.speaker !== speaker ? `${before.text} ${text}` : text;
  });
  return [...notesOf(meeting).map(({ text }) => text), ...speech];
}

function proposeText(description: string, lines: string[]): string | undefined {
  const patterns = PHRASES.find(([words]) => words.test(description))?.[1] ?? [];
  const found = lines.flatMap((line) => patterns.map((pattern) => pattern.exec(line)?.[1])).find(Boolean);
  return found && capitalizeFirstLetter(found.trim());
}

function proposeAmount({ type, schema, value }: FieldSuggestion, amounts: Amount[]): FieldValue | undefined {
  const choose = AMOUNTS.find(([words]) => words.test(schema.description))?.[1];
  const timeframes = schema.properties?.timeframe?.enum ?? ['daily'];
  const found = amounts.find((amount) => choose?.(amount) && timeframes.includes(timeframeOf(amount)));
  if (!found || !choose) return undefined;
  const held = value && typeof value === 'object' && 'currency' in value ? value.currency : undefined;
  const currencies = schema.properties?.currency.enum ?? [];
  const currency = found.currency ?? held ?? currencies[0];
  if (!currency || !currencies.includes(currency)) return undefined;
  const money = { amount: choose(found)!, currency };
  return type === 'salary' ? { ...money, timeframe: timeframeOf(found) } : money;
}

/** Finds named values, and amounts, notice periods and start dates for the fields that ask for them. */
function findValues(fields: FieldSuggestion[], meeting: MeetingTexts): Proposals {
  const lines = linesOf(meeting);
  const amounts = [...notesOf(meeting), ...speechOf(meeting)].flatMap(({ text }) => findAmounts(text));
  const propose = (field: FieldSuggestion) => {
    if (field.type === 'text') return proposeText(field.schema.description, lines);
    return field.type === 'money' || field.type === 'salary' ? proposeAmount(field, amounts) : undefined;
  };
  const found = fields.flatMap((field) => {
    const value = propose(field);
    return value === undefined ? [] : [[field.id, value]];
  });
  return { ...Object.fromEntries(found), ...findNamedValues(fields, meeting) };
}

/** Expected salary, notice period or start date, as a document asks for them. What notes quote says who said it. */
export function findInNotes(name: string, meeting: MeetingTexts): string | undefined {
  const lines = notesOf(meeting).flatMap(({ text }) => (text.includes('“') ? [] : [text]));
  if (!/\b(?:salary|pay)\b/i.test(name)) return proposeText(name, lines);
  const wanted = lines.flatMap(findAmounts).find(({ before }) => EXPECTED.test(before));
  if (!wanted) return undefined;
  const { from, currency } = wanted;
  return currency
    ? from.toLocaleString('en', { style: 'currency', currency, maximumFractionDigits: 0 })
    : from.toLocaleString('en');
}

const TASK = `You fill in the fields of a recruiter's record from the notes and the transcript of a meeting. <fields> lists
them as JSON. Answer with one JSON object that holds, by the fields' ids, a value for each field of which the meeting
says something, and no others. The value of a "text" is a short text, of a "number" a number, of a "boolean" true or
false, of a "select" the value of one of its options, of a "multi-select" a list of such values, of "money"
{"amount": 600, "currency": "USD"}, of a "salary" {"amount": 90000, "currency": "USD", "timeframe": "yearly"}.`;

async function askForValues(
  models: Models,
  fields: FieldSuggestion[],
  meeting: MeetingTexts,
): Promise<Proposals> {
  const text = await askModel(models, TASK, {
    fields: JSON.stringify(fields),
    notes: notesText(meeting),
    transcript: transcriptText(meeting),
  });
  try {
    return JSON.parse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
  } catch {
    throw new ModelFailure(422, 'model_refused');
  }
}

/** Values by the ids of their fields. */
export type Proposals = Record<string, FieldValue>;

/**
 * Proposes values for fields from notes and transcript. `isFinal` is false where a model may find more another time. The
 * caller checks whether the values fit their fields.
 */
export async function proposeValues(
  models: Models,
  fields: FieldSuggestion[],
  meeting: MeetingTexts,
): Promise<{ values: Proposals; isFinal: boolean }> {
  const isAnythingKnown = notesOf(meeting).length + speechOf(meeting).length > 0;
  if (models.settings.languageModel && isAnythingKnown) {
    try {
      return { values: await askForValues(models, fields, meeting), isFinal: true };
    } catch (error) {
      if (!(error instanceof ModelFailure)) throw error;
    }
  }
  return { values: findValues(fields, meeting), isFinal: false };
}
