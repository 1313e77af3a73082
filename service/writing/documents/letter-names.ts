/*
 * Finds who is introduced in a letter, and puts bracketed prompts in place of names and pronouns,
 * so that a sentence fits another person. The names come from one string such as "Dr. Ada Byron",
 * whose title decides between asking for a name and for a first name.
 */
import { JOB_TITLE } from '../reading/job-titles.ts';
import { tellsNothing } from './general-words.ts';

const NAME = "\\p{Lu}[\\p{L}'’-]+";
const TITLE = '(?:Mr|Mrs|Ms|Miss|Mx|Dr|Prof|Professor|Sir|Dame|Lord|Lady|Rev|Herr|Frau)\\b\\.?';
const INTRODUCES = new RegExp(
  `\\b(?:[Ii]ntroduc(?:e|ing)|[Pp]resent(?:ing)?|[Rr]ecommend|[Ss]uggest|[Pp]ropose|[Cc]andidate|(?:CV|[Pp]rofile) of|[Rr]eference for)\\b(?:,| \\p{Ll}+){0,5} (?:${TITLE} )?(${NAME} ${NAME})|(${NAME} ${NAME}) has applied\\b`,
  'gu',
);

/** Who is brought to the reader of a letter, by name. */
export const findIntroduced = (text: string): string[] =>
  [...text.matchAll(INTRODUCES)].flatMap(([, name = '', applicant = name]) =>
    JOB_TITLE.test(applicant) ? [] : applicant,
  );

/**
 * Leaves out titles and words in small letters: "Dr. Ann van Osei" gives "Ann" and "Osei". "Drew"
 * stays, as a title has to end at a word boundary.
 */
const namesIn = (person: string): string[] =>
  person.match(new RegExp(`(?!${TITLE})(?<!\\S)${NAME}`, 'gu')) ?? [];
const isFormal = (person: string) => new RegExp(`^${TITLE}`).test(person);

/** What asks for somebody as a greeting names them. */
export const askForName = (person: string, whose: string): string =>
  `[${isFormal(person) || namesIn(person).length > 1 ? 'Name' : 'First name'}${whose}]`;

/** Sentence in which prompts stand for somebody's names. */
export function withoutPerson(text: string, person: string, whose: string): string {
  const names = namesIn(person);
  if (names.length === 0) return text;
  const whole = names.join(' ');
  // The whole name comes first, or "Ada Byron" would match as "Ada" alone. A name right behind "["
  // is left as it is.
  const any = new RegExp(
    `(?<![\\p{L}[])(?:${TITLE} (?:(?:and|&) )?)*(${[whole, ...names].join('|')})(?!\\p{L})`,
    'gu',
  );
  return text.replace(any, (found, name: string, index: number) => {
    // "Will you be free?"
    const isWord = found === name && index === 0 && text.charAt(name.length) !== ',';
    if (isWord && tellsNothing(name.toLowerCase())) return found;
    // For "Ada Byron", the whole asks for "Name", "Ada" for "First name" and "Byron" for "Last
    // name". With a title, any of them asks for "Name".
    if (name === whole || isFormal(person)) return askForName(person, whose);
    return `[${name === names[0] ? 'First name' : 'Last name'}${whose}]`;
  });
}

/** Sentence that may ask of anybody: "Would you employ them again?" */
export const withoutPronouns = (text: string): string =>
  text
    .replace(/\b(can|could|did|had|should|will|would) s?he\b/gi, '$1 they')
    .replace(/\b(do|ha)(?:es|s) s?he\b/gi, (_, verb: string) => `${verb.replace(/a$/, 'ave')} they`)
    .replace(/\bis s?he\b/g, 'are they')
    .replace(/\b(w)as s?he\b/gi, '$1ere they')
    .replace(/\b(?:her|him)(?=[.,;!?]|$| (?:again|and|as|at|for|from|in|on|or|to|with)\b)/g, 'them')
    .replace(/\b(?:her|his)\b/g, 'their');
