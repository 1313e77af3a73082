import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { REJECTION } from '../reading/find-kind.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { asksNothing } from '../reading/missing-words.ts';
import { PEOPLE, type Prompt, WHEN } from '../reading/prompt.ts';
import type { Reader } from '../reading/read-request.ts';

const WHO = `(?: (?:(?:for|from|to) )?(?:(?:an?|all|each|my|our|the) )?${PEOPLE})?`;
const WORDS =
  '(?<words>[^.;:!?\\n(]+?)(?=[.;:!?\\n(]|,(?! and\\b)| and (?:add|ask|mention|offer|say|tell|thank)\\b|$)';

/** "A reminder to a client" reminds of nothing. */
const DEED = `(?!(?:(?:an?|my|our|the) )?${PEOPLE}\\b)${WORDS}`;

const toReader = (words: string) => words.trim().replace(/\b(?:her|his|their)\b/gi, 'your');
const ofReader = (thing: string) =>
  /^(?:an?|five|four|more|one|some|ten|the|three|two|your|\d+)\b/i.test(toReader(thing))
    ? toReader(thing)
    : `your ${toReader(thing)}`;

/** "She should ask for Tom" asks for nothing. */
const NOT_THEM = `(?<!\\b(?:can|he|must|she|should|they|will) )(?!(?<=${PEOPLE} )asks)`;

/** Wishes for a sentence of a letter: "remind them to send the contract". */
const WISHES: [wish: string, say: (words: string) => string][] = [
  [`\\breminder${WHO}: ${WORDS}`, (words) => `This is a short reminder: ${words.trim()}.`],
  [
    `\\bremind\\w*(?: (?:e-?mail|message|letter))?${WHO} to ${DEED}`,
    (deed) => `This is a short reminder to ${toReader(deed)}.`,
  ],
  [
    `\\bremind\\w*(?: (?:e-?mail|message|letter))?${WHO}(?: about| for| of) (?![^,.;:]* to )${DEED}`,
    (thing) => `This is a short reminder of ${ofReader(thing)}.`,
  ],
  [
    // "Come at nine, ask for reception"
    `${NOT_THEM}(?<!, )\\b(?:ask|chas(?=e|ing)|request)(?:e|ing|s)?${WHO} for ${WORDS}`,
    (thing) => `Could you please give me ${ofReader(thing)}?`,
  ],
  [`${NOT_THEM}\\bask(?:ing|s)?${WHO} to ${DEED}`, (deed) => `Could you please ${toReader(deed)}?`],
];

/** Beginning of a sentence, but not of "a letter that I can send". */
const BEGINS =
  '(?=(?:an?|candidate|client|he|her|his|how|I|my|nobody|our|if|she|the|their|there|they|we|what|when|where|whether|who|why|your?)\\b)';
/** What a reader is told: "let the client know that the candidate withdrew", "email: your contract is attached". */
const TOLD = new RegExp(
  `(?:\\b(?:(?:e-?)?mail|confirmation|message|letter|note|write) (?:for|to) (?:(?:an?|my|our|the) )?${PEOPLE}(?<that> that)(?! (?:just |never |still )?(?:can|did|does|had|has|have|is|was|were|will|wants?|needs?|\\w+ed)(?:n['’]t)?\\b)|\\blet(?:ting)?${WHO} know(?: that)? |\\b(?:add|explain|inform|mention|say|tell)(?:ing|s)?${WHO}(?: that)? ${BEGINS}|(?<colon>:)(?= (?:please|.*\\b(?:I|we|your?))\\b)|[:,] ${BEGINS})${WORDS}`,
  'i',
);
const IS_SENTENCE =
  /^(?:he|I|nobody|she|there|they|we|you)\b|\b(?:am|are|can|can['’]t|could|did|does|had|has|have|is|must|was|were|will|won['’]t|would)\b|\w['’](?:d|ll|m|re|ve)\b|\w{3}s (?:an?|the|to)\b/i;
/** Words that mean a letter's reader, and only suit somebody else. */
const THEY = /\b(?:he|her|him|she|they|them)\b/i;

/** Takes out a wish of the prompt's writer: one before which nobody else does something, as in "refuse their request for a raise". */
function takeWish(prompt: Prompt, wish: RegExp): Record<string, string | undefined> {
  const { index = 0, groups } = wish.exec(prompt.rest) ?? {};
  const before = prompt.rest.replace(WHEN, (words) => ' '.repeat(words.length)).slice(0, index);
  const [phrase = ''] = /(?:(?![,;:.!?\n]| and ).)*$/.exec(before) ?? [];
  const isOwn = phrase.split(/\s+/).every((word) => asksNothing(word) || JOB_TITLE.test(word));
  if (!groups || !(isOwn || /[,:]/.test(prompt.rest[index]!))) return {};
  prompt.take(wish);
  return groups;
}

/** Takes out sentences that a prompt has ready for a letter. */
export function takeOwnLines(prompt: Prompt, reader: Reader | undefined): string[] {
  const lines = WISHES.flatMap(([wish, say]) => {
    const { words } = takeWish(prompt, new RegExp(wish, 'i'));
    return words ? [say(words)] : [];
  });
  const { words = '', that, colon } = TOLD.exec(prompt.rest)?.groups ?? {};
  const isSentence = that !== undefined || colon !== undefined || IS_SENTENCE.test(words);
  if (!isSentence || REJECTION.test(words) || !takeWish(prompt, TOLD).words) return lines;
  const isQuestion = /^(?:how|if|what|when|where|whether|who|why)\b/i.test(words);
  if (isQuestion || (reader !== 'client' && THEY.test(words)))
    return [...lines, `[Say ${isQuestion ? '' : 'that '}${words.trim()}]`];
  const text = (reader === 'client' ? words.trim() : toReader(words)).replaceAll(' and that ', ' and ');
  return [...lines, `${capitalizeFirstLetter(text)}.`];
}
