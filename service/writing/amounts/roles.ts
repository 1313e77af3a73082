import type { Mention } from './mentions.ts';
import { findNumbers, NUMBER_WORD } from './numbers.ts';

/** What an amount or a time tells of the person who is spoken with, or of the client's position. */
export const ROLES = ['now', 'wanted', 'notice', 'start', 'pays', 'fee'] as const;
export type Role = (typeof ROLES)[number];

/** Values that people would write down after a talk. Of several in one role, any will do. */
export type Values = Partial<Record<Role, string[]>>;

/**
 * Reads a row such as `> now 12.60 GBP hourly; wanted 14/15 hourly; notice two weeks`, with the names in `ROLES`. "/" parts
 * values of which any will do, "-" the ends of a range.
 */
export function parseValues(row: string): Values {
  const parts = row.slice(1).split(';');
  return Object.fromEntries(
    parts.flatMap((part) => {
      const [name = '', ...words] = part.trim().split(' ');
      if (!name) return [];
      if (!ROLES.some((role) => role === name)) throw new Error(`Not understood: ${row}`);
      return [[name, words.join(' ').split('/')]];
    }),
  );
}

/** Whether two numbers are the same, where one may be in hundreds or thousands. */
const isSameNumber = (one: number, other: number) =>
  [1, 10, 100, 1000, 100_000].some((scale) =>
    [one * scale - other, other * scale - one].some((gap) => Math.abs(gap) < 0.006 * Math.max(one, other)),
  );

/** Numbers by which days are counted, and which are spelled otherwise than by others. */
const ORDINALS = new Map(
  'first one, second two, third three, fifth five, eighth eight, ninth nine, twelfth twelve, twentieth twenty, thirtieth thirty'
    .split(', ')
    .map((pair) => pair.split(' ') as [string, string]),
);
const ORDINAL = new RegExp(`\\b(?:${[...ORDINALS.keys()].join('|')})\\b`, 'g');
const ENDING = new RegExp(`(?<=\\b(?:\\d+|${NUMBER_WORD}))(?:st|nd|rd|th)\\b`, 'g');

/** What a time tells, in one form: "in a month" is "1 month", and "on the third" is "3th". */
function telling(words: string): string {
  const text = words
    .toLowerCase()
    .replace(ORDINAL, (word) => `${ORDINALS.get(word)}th`)
    .replace(ENDING, '~')
    .replace(/(?<!\bof )\ban?\b/g, 'one');
  return findNumbers(text)
    .reduceRight((rest, { start, end, value }) => rest.slice(0, start) + value + rest.slice(end), text)
    .replaceAll('~', 'th')
    .replace(/[^\p{L}\p{N} ]|\b(?:an?|about|at|by|calendar|from|in|of|on|the)\b/gu, ' ')
    .replace(/\b(day|week|month|year)s\b/g, '$1')
    .replace(/ +/g, ' ')
    .trim();
}

/** Words that make another time of one: "a month and a half" isn't a month. */
const COUNTS = /\b(?:half|\d+)\b/;

/** Whether two texts name the same time, one of them perhaps with more words that count nothing. */
export function isSameTime(one: string, other: string): boolean {
  const [short = '', long = ''] = [telling(one), telling(other)].toSorted((a, b) => a.length - b.length);
  const [before, ...after] = ` ${long} `.split(` ${short} `);
  return short !== '' && after.length > 0 && !COUNTS.test([before, ...after].join(' '));
}

/** Whether an amount was also read for the right time: "sixty" is no year's pay where an hour's is written down. */
export function isReadAs({ pay }: Mention, role: Role, value: string): boolean {
  if (!pay || role === 'fee') return true;
  const [amounts = '', ...words] = value.split(' ');
  const period = words.find((word) => /ly$|^other$/.test(word)) ?? 'yearly';
  return pay.period === period && amounts.split('-').some((end) => [pay.from, pay.to].includes(Number(end)));
}

/** Whether a mention tells a value that is written down for a role, whatever the form of either. */
export function isMentionOf({ pay, time }: Mention, role: Role, value: string): boolean {
  if (role === 'notice') return Boolean(time?.duration) && telling(time!.duration!) === telling(value);
  if (role === 'start') return isSameTime(time?.text ?? '', value);
  const ends = value.split(' ')[0]!.split('-').map(Number);
  const compared = role === 'pays' ? 2 : 1;
  const said = [pay?.from, pay?.to].slice(0, compared);
  return said.some((one) => one && ends.slice(0, compared).some((end) => isSameNumber(one, end)));
}
