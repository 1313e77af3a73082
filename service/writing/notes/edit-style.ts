import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { holdsFact } from '../reading/holds-fact.ts';
import { readRequest } from '../reading/read-request.ts';
import { chooseMost, isQuote, weigh } from './best-lines.ts';
import { toBullets, toParagraphs } from './restyle.ts';
import { chooseLines } from './text-lines.ts';

/** Change of a text (HTML) that somebody asked for. Undefined where it isn't plain what would change. */
export type Edit = (html: string) => string | undefined;
export type Style = (html: string) => string;

/**
 * Leaves half of each paragraph and list, so that a letter keeps its greeting, and more where more of it has facts. Beside quotes,
 * typed words stay whole.
 */
const shorten: Style = (html) =>
  chooseLines(html, (lines) => {
    const isAnyQuote = lines.some(isQuote);
    return [...Map.groupBy(weigh(lines), ({ block }) => block).values()].flatMap((own) => {
      if (isAnyQuote && !own.some(isQuote)) return own;
      const facts = own.filter(({ text }) => holdsFact(text));
      const others = own.filter(({ text }) => !holdsFact(text));
      const room = Math.max(0, Math.ceil(own.length / 2) - facts.length);
      return [...facts, ...chooseMost(others, { lines: room })];
    });
  });

const toNumbers: Style = (html) => toBullets(html).replace(/(?<=<\/?)ul\b/g, 'ol');

const LAYOUTS: [RegExp, Style][] = [
  [/^(?:bullet(?:s|ed|points?)?|list)$/, toBullets],
  [/^(?:paragraphs?|prose|sentences?)$/, toParagraphs],
];
const SHORTER = /^(?:brief\w*|concise|half|halve|less|long|short\w*|summari[sz]e|trim)$/;

/** Words that may stand beside those for a form. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `a all also and are as at be best better bit bullet but by can change could cut d down everything fit for form format give have hey hi
  i in instead into is it just keep key leave lines list lot main make max maximum me more most much need no not note notes now ok
  only or please point points put rewrite s show text than thank thanks that the them then there these this to too top turn up use want way
  whole with word words would write you important normal numbered proper`.split(/\s+/),
);
const SIZE = new RegExp(`^(?:\\d+|${NUMBER_WORD})$`);

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];

/** Whether words ask for nothing that a text is about. */
export const isFormal = (text: string): boolean =>
  wordsOf(text).every(
    (word) => WORDS_AROUND.has(word) || layoutOf(word) || SHORTER.test(word) || SIZE.test(word),
  );

/** Another form or length. Undefined where none is asked for, or something else as well. */
export function readStyle(text: string): Style | undefined {
  if (!isFormal(text)) return undefined;
  const words = wordsOf(text);
  // "Turn the list into paragraphs"
  const last = words.map(layoutOf).findLast(Boolean);
  const layout = last === toBullets && words.includes('numbered') ? toNumbers : last;
  // "The three best points", but not "one list"
  const count = findNumbers(text).find(({ value }) => value > 1)?.value;
  const { words: mostWords, lines = mostWords === undefined ? count : undefined } = readRequest(text).most;
  const isLimited = mostWords !== undefined || lines !== undefined;
  if (!isLimited && !words.some((word) => SHORTER.test(word))) return layout;
  return (html) => {
    // Sentences become bullets before they are counted.
    const text = layout && layout !== toParagraphs ? layout(html) : html;
    const short = isLimited
      ? chooseLines(text, (all) => chooseMost(weigh(all), { words: mostWords, lines }))
      : shorten(text);
    return layout ? layout(short) : short;
  };
}
