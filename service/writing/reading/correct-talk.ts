import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { findNumbers, type Span } from '../amounts/numbers.ts';
import { isSameTime } from '../amounts/roles.ts';
import { findTimes } from '../amounts/times.ts';
import { notesOf, speechOf, type TeamTexts } from './passages.ts';
import { partSpoken, type Spoken, spokenSentences } from './remarks.ts';
import { wordsOf } from './telling-words.ts';

/** Number or time in a sentence. */
interface Told extends Span {
  text: string;
  isTime: boolean;
}

/** What stands for thousands behind a short number: "48k" */
const THOUSANDS = /^ ?(?:k|m|grand|lakhs?|crores?)\b/i;

/** All numbers and times in a text. "Thirty six eight" is one number. */
function numbersIn(text: string): Told[] {
  const times = findTimes(text);
  const numbers: Span[] = [];
  for (const { start, end: last } of findNumbers(text)) {
    if (times.some((time) => start < time.end && last > time.start)) continue;
    const end = last + (THOUSANDS.exec(text.slice(last))?.[0].length ?? 0);
    const before = numbers.at(-1);
    if (before && /^[ -]$/.test(text.slice(before.end, start))) before.end = end;
    else numbers.push({ start, end });
  }
  const tell = (isTime: boolean) => (span: Span) => ({
    ...span,
    text: text.slice(span.start, span.end),
    isTime,
  });
  return [...times.map(tell(true)), ...numbers.map(tell(false))];
}

/**
 * Sentence with the numbers and times that a quote has instead of its own. It stays as it is if it has them already. Undefined
 * where nobody knows which are meant.
 */
function putRight(said: string, quote: string): string | undefined {
  if (said === UNCLEAR) return quote;
  const [heard, meant] = [numbersIn(said), numbersIn(quote)];
  const without = (some: Told[], others: Told[]) =>
    some.filter((one) => !others.some((other) => isSameTime(one.text, other.text)));
  const changes = [true, false].flatMap((isTime) => {
    const isOfKind = (one: Told) => one.isTime === isTime;
    const [all, quoted] = [heard.filter(isOfKind), meant.filter(isOfKind)];
    // Who shortens a sentence leaves some out.
    const isShort = all.length !== quoted.length;
    const [from, to] = isShort ? [without(all, quoted), without(quoted, all)] : [all, quoted];
    if (from.length !== to.length) return [];
    return from.flatMap((one, at) =>
      isSameTime(one.text, to[at]!.text) ? [] : { ...one, text: to[at]!.text },
    );
  });
  if (changes.length > 0)
    return changes
      .sort((a, b) => b.start - a.start)
      .reduce((all, { start, end, text }) => all.slice(0, start) + text + all.slice(end), said);
  if (without(meant, heard).length === 0) return said;
  // "Eight weeks" was heard as "Hey, weeks".
  const known = toWords(quote);
  const [word, ...others] = said.split(' ').filter((one) => !known.includes(toWords(one)));
  const [number] = findNumbers(quote);
  if (heard.length > 0 || !number || !word || others.length > 0) return undefined;
  return said.replace(word, () => quote.slice(number.start, number.end));
}

/** Sentence of a talk with its words, which have a blank on either side. */
interface Said extends Spoken {
  words: string;
}

const toWords = (text: string) => ` ${wordsOf(text)} `;

/** Most sentences of an answer. */
const LONGEST_ANSWER = 12;

/** What somebody else says after a sentence, up to the next question. */
function answerTo(talk: Said[], place: number): Said[] {
  const { speaker } = talk[place]!;
  const near = talk.slice(place + 1, place + 1 + LONGEST_ANSWER);
  const start = near.findIndex((one) => one.speaker === '' || one.speaker !== speaker);
  const first = near[start];
  // Where nobody is named, the next line may be anybody's.
  const isOther = (one: Said) => one.speaker !== first?.speaker || (!speaker && one.line !== first.line);
  const end = near.findIndex((one, at) => at >= start && (one.text.endsWith('?') || isOther(one)));
  return first ? near.slice(start, end < 0 ? undefined : end) : [];
}

/** Words of a quote beside its numbers. */
function otherWords(quote: string): string[] {
  const spans = numbersIn(quote);
  const isLeft = (place: number) => spans.every(({ start, end }) => place < start || place >= end);
  const left = quote.replace(/[^ ]/g, (letter, place: number) => (isLeft(place) ? letter : ' '));
  return wordsOf(left).split(' ');
}

/** Fewest of these by which a quote is known wherever it was said. */
const FEWEST_WORDS = 3;

/** Sentence of a quote, with all of the quote, and with the last sentence of the one before it. */
interface Quoted {
  quote: string;
  whole: string;
  before?: string;
}

/** Sentence whose numbers were misheard, as a quote has others. Undefined where somebody says what is quoted. */
function findMisheard(talk: Said[], { quote, whole, before }: Quoted): Said | undefined {
  const [said, asked] = [toWords(quote), before && toWords(before)];
  const answers = talk.flatMap((one, place) =>
    asked && one.words.endsWith(asked) ? answerTo(talk, place) : [],
  );
  const others = otherWords(quote);
  const isKnown = others.length >= FEWEST_WORDS;
  // "Forty", which was heard as "thirty", may be what the recruiter repeats.
  const mayBeSaid = isKnown || answers.length === 0 ? talk : answers;
  if (mayBeSaid.some(({ words }) => words.includes(said))) return undefined;
  const mended = answers.map(({ text }) => putRight(text, quote));
  if (answers.some(({ text }, at) => mended[at] === text)) return undefined;
  const wrong = answers.filter(({ words }, at) => mended[at] && !toWords(whole).includes(words));
  if (wrong.length === 1) return wrong[0];
  const isAlike = ({ words }: Said) => others.every((word) => words.includes(` ${word} `));
  return isKnown ? (answers.length > 0 ? wrong : talk).find(isAlike) : undefined;
}

/**
 * Talk with the numbers and times that people have corrected in its quotes in the notes. They know better than what was
 * misheard, so that theirs count wherever the talk is read. Whatever else they change in a quote was said nevertheless.
 */
export function correctTalk<Meeting extends TeamTexts>(meeting: Meeting): Meeting {
  const talk = spokenSentences(meeting).flatMap(({ text: all, ...others }) =>
    partSpoken(all).map((text): Said => ({ ...others, text, words: toWords(text) })),
  );
  const lines = speechOf(meeting);
  const corrected = new Map<TranscriptSegment, string>();
  for (const { text: note } of notesOf(meeting)) {
    let before: string | undefined;
    for (const [, whole = ''] of note.matchAll(/“([^”]*)”/g)) {
      const quotes = splitSentences(whole).flatMap(partSpoken);
      for (const quote of quotes.filter((one) => numbersIn(one).length > 0)) {
        const misheard = findMisheard(talk, { quote, whole, before });
        if (!misheard) continue;
        const line = lines[misheard.line]!;
        const right = putRight(misheard.text, quote) ?? misheard.text;
        const text = (corrected.get(line) ?? line.text).replace(misheard.text, () => right);
        corrected.set(line, text);
      }
      before = quotes.at(-1);
    }
  }
  const speechData = meeting.speechData?.map((one) => ({ ...one, text: corrected.get(one) ?? one.text }));
  return { ...meeting, speechData };
}
