import { splitSentences } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';
import { notesOf, type TeamTexts } from './passages.ts';
import { partSpoken } from './remarks.ts';
import { wordsOf } from './telling-words.ts';

/** Words of a sentence without its numbers and times, by which it is known whatever these are. Undefined where it has none. */
function frameOf(text: string): Set<string> | undefined {
  // Nobody knows what it has.
  if (text === UNCLEAR) return new Set();
  const spans = [...findAmounts(text), ...findNumbers(text), ...findTimes(text)];
  if (spans.length === 0) return undefined;
  const isLeft = (place: number) => spans.every(({ start, end }) => place < start || place >= end);
  const words = wordsOf(text.replace(/[^ ]/g, (letter, place: number) => (isLeft(place) ? letter : ' ')));
  return new Set(words.match(/\S+/g));
}

const splitSpoken = (text: string) => splitSentences(text).flatMap(partSpoken);

/** Share of the words that two sentences have in common, numbers aside, from which on one may be the other corrected. */
const LEAST_ALIKE = 0.5;

/** Place of the sentence with a number that is most like a corrected quote. One that answers the same question needn't be like it. */
function findMisheard(frames: (Set<string> | undefined)[], quote: string, isAnswer: boolean): number {
  const frame = frameOf(quote);
  if (!frame || (frame.size === 0 && !isAnswer)) return -1;
  const shared = (other: Set<string>) => [...frame].filter((word) => other.has(word)).length;
  const alike = frames.map((other) => (other ? shared(other) / Math.max(frame.size, other.size, 1) : -1));
  const most = alike.reduce((best, one) => Math.max(best, one), -1);
  return most >= (isAnswer ? 0 : LEAST_ALIKE) ? alike.indexOf(most) : -1;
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
  const sentences = speechData.flatMap(({ text, isNotice }, line) =>
    isNotice ? [] : splitSpoken(text).map((said) => ({ line, said, words: ` ${wordsOf(said)}` })),
  );
  let frames: ReturnType<typeof frameOf>[] | undefined;
  for (const { text } of notesOf(meeting)) {
    const quotes = [...text.matchAll(/“([^”]*)”/g)].flatMap(([, quote = '']) => splitSpoken(quote));
    /** Place behind the sentence that was quoted last. */
    let next = 0;
    for (const quote of quotes) {
      const near = sentences.slice(next, next > 0 ? next + FURTHEST : undefined);
      const words = ` ${wordsOf(quote)}`;
      let place = near.findIndex((one) => one.words.endsWith(words));
      if (place < 0) {
        frames ??= sentences.map(({ said }) => frameOf(said));
        const question = next > 0 ? near.findIndex(({ said }) => said.endsWith('?')) : -1;
        const end = next + (question < 0 ? near.length : question);
        place = findMisheard(frames.slice(next, end), quote, next > 0);
        if (place < 0) continue;
        const { line, said } = near[place]!;
        const whole = speechData[line]!;
        speechData[line] = { ...whole, text: whole.text.replace(said, () => quote) };
      }
      next += place + 1;
    }
  }
  return { ...meeting, speechData };
}
