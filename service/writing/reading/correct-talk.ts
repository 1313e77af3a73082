import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';
import { notesOf, type TeamTexts } from './passages.ts';
import { partSpoken } from './remarks.ts';
import { wordsOf } from './telling-words.ts';

interface Sentence {
  line: number;
  said: string;
  words: string;
  /** Words without numbers and times, once they are needed. */
  frame?: Set<string> | null;
}

/** Words of a sentence without its numbers and times, by which it is known whatever these are. Null where it has none. */
function frameOf(text: string): Set<string> | null {
  // Nobody knows what it has.
  if (text === UNCLEAR) return new Set();
  const spans = [...findAmounts(text, true), ...findNumbers(text), ...findTimes(text)];
  if (spans.length === 0) return null;
  const isLeft = (place: number) => spans.every(({ start, end }) => place < start || place >= end);
  const words = wordsOf(text.replace(/[^ ]/g, (letter, place: number) => (isLeft(place) ? letter : ' ')));
  return new Set(words.match(/\S+/g));
}

const splitSpoken = (text: string) => splitSentences(text).flatMap(partSpoken);

/** Share of the words that two sentences have in common, numbers aside, from which on one may be the other corrected. */
const LEAST_ALIKE = 0.5;

function likeness(words: Set<string>, others: Set<string>): number {
  const same = [...words].filter((word) => others.has(word)).length;
  const most = Math.max(words.size, others.size);
  return most > 0 ? same / most : 1;
}

/** Sentence that a corrected quote was made of: the most similar one with a number, or else what answers the same question. */
function findMisheard(near: Sentence[], quote: string, isAnswer: boolean): number {
  const frame = frameOf(quote);
  if (frame === null) return -1;
  const end = near.findIndex(({ said }) => said.endsWith('?'));
  const frames = near.slice(0, isAnswer && end >= 0 ? end : undefined).map((one) => {
    if (one.frame === undefined) one.frame = frameOf(one.said);
    return one.frame;
  });
  const alike = frames.map((one) => (one && (frame.size > 0 || isAnswer) ? likeness(frame, one) : 0));
  const most = alike.reduce((best, one) => Math.max(best, one), 0);
  if (most >= LEAST_ALIKE) return alike.indexOf(most);
  return isAnswer ? frames.findIndex((one) => one !== null) : -1;
}

/** Furthest sentence behind a quoted one in which the quote may go on. */
const FURTHEST = 12;

/**
 * Talk with the numbers and times that people have corrected in its quotes in the notes. They know better than what was
 * misheard, so that theirs count wherever the talk is read.
 */
export function correctTalk<Meeting extends TeamTexts>(meeting: Meeting): Meeting {
  if (!meeting.speechData) return meeting;
  const speechData = [...meeting.speechData];
  const sentences = speechData.flatMap(({ text, isNotice }, line): Sentence[] =>
    isNotice ? [] : splitSpoken(text).map((said) => ({ line, said, words: wordsOf(said) })),
  );
  for (const { text } of notesOf(meeting)) {
    const quotes = [...text.matchAll(/“([^”]*)”/g)].flatMap(([, quote = '']) => splitSpoken(quote));
    /** Place behind the sentence that was quoted last. */
    let next = 0;
    for (const quote of quotes) {
      const words = wordsOf(quote);
      const near = next > 0 ? sentences.slice(next, next + FURTHEST) : sentences;
      const heard = near.findIndex((one) => ` ${one.words}`.endsWith(` ${words}`));
      const place = heard < 0 ? findMisheard(near, quote, next > 0) : heard;
      if (place < 0) continue;
      const { line, said } = near[place]!;
      const whole = speechData[line]!;
      if (heard < 0) speechData[line] = { ...whole, text: whole.text.replace(said, () => quote) };
      next += place + 1;
    }
  }
  return { ...meeting, speechData };
}
