import { isEnglish } from '../../texts/english-words.ts';
import { splitSentences } from '../../texts/html.ts';
import { findNumbers } from '../amounts/numbers.ts';

/** Letters by which a word is known in its other forms, as "commute" in "commuting". */
const LONGEST_STEM = 5;

/** Longer words of a text, without their endings. */
const stemsOf = (text: string) =>
  new Set((text.toLowerCase().match(/\p{L}{4,}/gu) ?? []).map((word) => word.slice(0, LONGEST_STEM)));

/** How much of one text's words stands in another, from 0 to 1. */
const shareIn = (words: Set<string>, others: Set<string>): number =>
  words.size > 0 ? [...words].filter((word) => others.has(word)).length / words.size : 1;

/** Names and abbreviations in a sentence, whose first word may have its capital for another reason. */
const namesIn = (sentence: string) =>
  [...sentence.matchAll(/(?<![\p{L}\p{N}])\p{Lu}[\p{L}\p{N}&]*/gu)].flatMap(({ 0: name, index }) => {
    const isFirst = !/[\p{L}\p{N}]/u.test(sentence.slice(0, index));
    return name === 'I' || (isFirst && isEnglish(name.toLowerCase())) ? [] : [name.toLowerCase()];
  });

/** Numbers in a text without their thousands, as "65", "65k" and "65,000" may all mean the same. */
const numbersIn = (text: string) =>
  findNumbers(text).map(({ value }) => {
    let number = Number.isInteger(value) ? value : Math.round(value * 1000);
    while (number >= 1000 && number % 1000 === 0) number /= 1000;
    return number;
  });

const ORDINAL = /(?<!\d)(\d+)(?:st|nd|rd|th)\b/gi;
const ORDINALS = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ');

const DAY_OR_MONTH =
  /^(?:(?:mon|tues|wednes|thurs|fri|satur|sun)day|january|february|march|april|june|july|august|(?:sept|octo|novem|decem)(?:em)?ber)$/;

/** First and last letter, which short forms share with their words. */
const ends = (word: string) => word.charAt(0) + word.at(-1);

/** Whether a word has the letters of a short form in their order, as "months" those of "mths". */
function hasLetters(word: string, short: string): boolean {
  let at = 0;
  for (const letter of word) if (letter === short[at]) at++;
  return at === short.length;
}

/** Short forms in what was typed that a text has in full. "Lars" may be a name, other than "Mgmt". */
function writtenOut(typed: string, words: Set<string>): string[] {
  const shorts = (typed.match(/(?<!\p{L})\p{L}{4,5}(?!\p{L})/gu) ?? [])
    .filter((word) => /^\p{Ll}/u.test(word) || !/[aeiouy]/i.test(word))
    .map((word) => word.toLowerCase());
  const byEnds = Map.groupBy(words, ends);
  return [...new Set(shorts)].filter(
    (short) =>
      !words.has(short) &&
      !isEnglish(short) &&
      byEnds.get(ends(short))?.some((word) => hasLetters(word, short)),
  );
}

/**
 * Whether a written text keeps what somebody has typed: each number and name, and most of the other words of each sentence.
 */
export function keepsTyped(written: string, typed: string): boolean {
  const numbers = new Set(numbersIn(written));
  const words = new Set(written.toLowerCase().match(/[\p{L}\p{N}&]+/gu));
  const stems = stemsOf(written);
  const days = [...words].filter((word) => DAY_OR_MONTH.test(word));
  const shortDays = days.flatMap((word) => [3, 4, 5].map((length) => word.slice(0, length)));
  for (const short of [...writtenOut(typed, words), ...shortDays]) {
    stems.add(short);
    words.add(short);
  }
  const hasOrdinal = ([, number]: RegExpExecArray) =>
    numbers.has(Number(number)) || words.has(ORDINALS[Number(number) - 1] ?? '');
  return typed
    .split('\n')
    .flatMap(splitSentences)
    .every(
      (sentence) =>
        [...sentence.matchAll(ORDINAL)].every(hasOrdinal) &&
        numbersIn(sentence.replace(ORDINAL, ' ')).every((number) => numbers.has(number)) &&
        namesIn(sentence).every((name) => words.has(name)) &&
        shareIn(stemsOf(sentence), stems) >= 0.5,
    );
}
