import { escapeHtml, plainText } from '../../texts/html.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { END, WHEN } from './find-kind.ts';
import { JOB_TITLE } from './job-titles.ts';
import { LANGUAGE } from './read-request.ts';
import { tellingWords } from './telling-words.ts';
import { COLLEAGUES, PEOPLE, subjectsOf } from './topics.ts';

/**
 * Words that ask for nothing which a text could lack: those between others, for the text itself, for whoever reads it or is spoken
 * with, and for manners that each text has.
 */
const ASK_NOTHING = new Set(
  `a about above again agree agreed all already also am an and another any anybody anyone are as ask asking
  at be because been before begin being below between both but by call calling can chat check compose
  confirm confirmation confirming contact conversation could cover covering create customer dear did
  discuss do document does doing done draft during e-mail each either email english etc even every
  everything experience experienced file find follow for friendly from full further generate gently get
  give giving go good got great guide had has have he hear hello help her here hey hi him hiring his how i
  if important in incl include including inclusive initial inmail interview into intro introduction
  introductory is it its job just keep kind kindly know let letter like linkedin list look mail main make
  making max maximum may me meeting mention message might my need needs new next nice nicely normal of ok
  okay on one only or our out over overview personal phone please plus polite position possible prepare
  professional proper put question questions quick quickly really regarding regular report round s say
  saying says script see send shall she short should small sms so some standard summary sure t talk
  talking tell telling tells template text thank thanks that the their them then there these they thing
  things this those to too topic topics up us use useful usual vacancy via video want wants warm was we
  well were what whatsapp when where whether which who whole whom whose why will wish with word would
  write writing written you your`.split(/\s+/),
);

const asksNothing = (word: string) =>
  ASK_NOTHING.has(word.toLowerCase().replace(/['’](?:d|ll|m|re|s|ve)$/, ''));

const TIMES =
  '(?:(?:mon|tues|wednes|thurs|fri|satur|sun)days?|afternoon|evening|month(?:ly)?|morning|quarter(?:ly)?|today|\\d{1,2} ?[ap]m|tomorrow|tonight|week(?:ly)?|year(?:ly)?)';

/** Phrases that only tell for whom, where or when a text is. */
const ASIDES = new RegExp(
  [
    WHEN,
    `\\b(?:at|near|for (?:my|our)) [^,;:.!?()\\n]+?${END}`,
    `(?:\\b(?:an?|for|from|my|of|our|the|their|with) (?:[\\p{L}\\d-]+ ){0,2}|\\b\\d+ |\\b)(?:${PEOPLE}|${JOB_TITLE.source}|(?<=\\b(?:an?|my|our|the) (?:\\w+ )?)${COLLEAGUES})\\b(?: (?:at|from|in) (?!${LANGUAGE}\\b)[^,;:.!?()\\n]+?${END})?`,
    `\\b(?:(?:by|every|last|next|on|this) )?${TIMES}\\b(?:['’]s)?`,
    '\\b(?:final|first|last|second|third|\\d(?:nd|rd|st|th)) (?=(?:call|chat|conversation|interview|meeting|round|screen|stage|talk)\\b)',
    '\\brole\\b(?! play)|[\\w-]+ (?:days?|months?|weeks?) (?=after\\b)',
  ].join('|'),
  'giu',
);
/** The same for names of companies and places, which have a capital. */
const NAMED = new RegExp(
  `\\b(?:at|for|from|in|near|to) (?!(?i:${LANGUAGE})\\b)(?:\\p{Lu}[\\p{L}&’'-]*(?: (?=\\p{Lu}))?)+`,
  'gu',
);

/** What nobody has ever heard of. */
const NONSENSE = 'zorbel';
const IS_NONSENSE = new RegExp(NONSENSE, 'i');

interface Word {
  text: string;
  start: number;
  end: number;
}

const wordsOf = (text: string): Word[] =>
  [...text.matchAll(/[\p{L}\p{N}%€$£]+(?:[-'’.][\p{L}\p{N}]+)*/gu)].map(({ 0: word, index }) => ({
    text: word,
    start: index,
    end: index + word.length,
  }));

/** Prompt in which some words give way to nonsense. */
function exchange(prompt: string, words: Word[]): string {
  let end = 0;
  const parts = words.map((word) => {
    const before = prompt.slice(end, word.start);
    end = word.end;
    return before + NONSENSE;
  });
  return parts.join('') + prompt.slice(end);
}

/** Words that say nothing without the next one. */
const LEADS_ON = new RegExp(`^(?:\\d+|${NUMBER_WORD}|don['’]?t|never|no|not|without)$`, 'i');
/** Words that part two wishes. */
const PARTS_WISHES = /^(?:and|with)$/i;
const PARTS = /[,;:.!?()\n]/;

/** Most characters of a phrase that are quoted. */
const LONGEST_PHRASE = 80;

/** Phrases of a prompt from which some words are, each as long as what stands between them asks for nothing. */
function phrasesOf(prompt: string, words: Word[], missing: Set<Word>): string[] {
  const phrases: Word[][] = [];
  let open: Word[] | undefined;
  for (const [index, word] of words.entries()) {
    const before = words[index - 1];
    const last = before && !PARTS.test(prompt.slice(before.end, word.start)) ? before : undefined;
    const leads = last !== undefined && LEADS_ON.test(last.text);
    if (!last || PARTS_WISHES.test(word.text)) open = undefined;
    if (missing.has(word) || (leads && missing.has(last))) {
      if (!open) {
        open = leads ? [last] : [];
        phrases.push(open);
      }
      open.push(word);
    } else if (!asksNothing(word.text)) open = undefined;
  }
  return phrases.map((phrase) => {
    const whole = prompt.slice(phrase[0]!.start, phrase.at(-1)!.end);
    return whole.length > LONGEST_PHRASE ? `${whole.slice(0, LONGEST_PHRASE).trimEnd()}…` : whole;
  });
}

/** Whether a line of a text has most of what a phrase names, as it would have it anyway. What is denied should not be there. */
function holds(lines: Set<string>[], phrase: string): boolean {
  const words = [...tellingWords(phrase)];
  const isDenied = /^(?:don['’]?t|never|no|not|without)\b/i.test(phrase);
  // One word alone tells little, unless it names a subject: "easy" stands anywhere.
  if (isDenied || (words.length === 1 && subjectsOf(phrase).size === 0)) return false;
  return lines.some((line) => words.filter((word) => line.has(word)).length > words.length / 2);
}

/** Most characters that are read at once to see what one word changes. */
const LONGEST_PIECE = 500;

/** Pieces of a long prompt, each behind its first phrase, so that the time for all grows no faster than the prompt. */
function piecesOf(prompt: string): { lead: string; piece: string }[] {
  const pieces: string[] = [];
  for (const part of prompt.match(/[^,;:.!?()\n]{1,200}[,;:.!?()\n\s]*|[,;:.!?()\n\s]+/g) ?? []) {
    const last = pieces.at(-1);
    if (last !== undefined && last.length + part.length <= LONGEST_PIECE) pieces[pieces.length - 1] += part;
    else pieces.push(part);
  }
  const [first = ''] = prompt.slice(0, LONGEST_PIECE / 5).split(PARTS);
  return pieces.map((piece, index) => ({ lead: index === 0 ? '' : `${first}. `, piece }));
}

/** Makes something of a prompt. Whatever it has understood shows in that. */
type Read = (prompt: string) => { html: string } | undefined;

/** What a piece of a prompt says and nobody has understood. */
function findInPiece({ lead, piece }: ReturnType<typeof piecesOf>[number], read: Read): string[] {
  const asides = [ASIDES, NAMED].flatMap((pattern) =>
    [...piece.matchAll(pattern)].map(({ 0: { length }, index }) => ({ start: index, end: index + length })),
  );
  const words = wordsOf(piece);
  const tested = words.filter(
    (word) =>
      !asksNothing(word.text) && !asides.some(({ start, end }) => word.start >= start && word.end <= end),
  );
  const make = (without: Word[]) => {
    const made = read(lead + exchange(piece, without));
    return { all: JSON.stringify(made), lines: plainText(made?.html ?? '').split('\n') };
  };
  const whole = make([]);
  /** Whether nonsense only adds something: a word could stand there that doesn't. */
  const isAdded = ({ lines }: typeof whole) => {
    const added = new Set(lines);
    return (
      whole.lines.every((line) => added.delete(line)) && [...added].some((line) => IS_NONSENSE.test(line))
    );
  };
  const isNeedless = (made: typeof whole) => made.all === whole.all || isAdded(made);
  const idle = tested.filter((word) => isNeedless(make([word])));
  // Of words that say the same, as in "anonymous, no names", either will do.
  const rest = make(idle);
  const isBeside = (word: Word, other: Word) => Math.abs(words.indexOf(word) - words.indexOf(other)) <= 1;
  const missing = isNeedless(rest)
    ? idle
    : idle.filter((word) => make(idle.filter((other) => !isBeside(word, other))).all === rest.all);
  const known = whole.lines.map(tellingWords);
  return phrasesOf(piece, words, new Set(missing)).filter((phrase) => !holds(known, phrase));
}

/** What a prompt says and nobody has understood: words without which the same is made of it. */
export const findMissing = (prompt: string, read: Read): string[] => [
  ...new Set(piecesOf(prompt).flatMap((piece) => findInPiece(piece, read))),
];

/**
 * Whether the purpose of a text isn't understood: its prompt's first phrase has some of what is missing, and names no kind, or only
 * an interview with which something unknown is to be done: "reschedule an interview". `before` tells what stands before a purpose.
 */
export function isPurposeMissing(
  prompt: string,
  missing: string[],
  names: string[],
  before = /(?:)/,
): boolean {
  const [first = ''] = prompt.split(PARTS);
  const isOfInterview = /^ (?:an?|her|his|our|the|their) interview\b/i;
  return missing.some((phrase) => {
    const [last = '', next] = first.split(phrase);
    if (next === undefined) return false;
    return names.length === 0 ? before.test(last) : isOfInterview.test(next);
  });
}

const MARK = 'Noterra didn’t know what to do with';

/** First line of a text that lacks something. As it's a gap, whatever begins with it waits for a person. */
export const nameMissing = (missing: string[]): string =>
  missing.length > 0
    ? `<p>[${MARK} “${escapeHtml(missing.join('”, “').replace(/[[\]]/g, ''))}”. Please add it, or delete this line]</p>`
    : '';

/** That line, which no answer from a talk may replace. */
export const MISSING_LINE = new RegExp(`<p>\\[${MARK}[^[\\]]*\\]</p>`);
