import { isTag } from 'domhandler';
import { cleanText } from '../../models/clean-text.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';

/** Paragraph that holds nothing but a bracket, so that what is written there may have paragraphs and lists of its own. */
const PARAGRAPH = '<p>\\s*\\[((?:<(?!/?p\\b)[^<>]*>|[^[\\]<])*)\\]\\s*</p>';

const toLine = (html = '') => plainText(html).replace(/\s+/g, ' ').trim();

/** What the brackets of a template ask for, each once. */
export const promptsIn = (template: string): string[] => [
  ...new Set(
    [...template.matchAll(TAG_OR_BRACKET)]
      .map(([, prompt]) => toLine(prompt))
      .filter((prompt) => /\p{L}/u.test(prompt)),
  ),
];

/** Longest text beside a gap that a model may repeat, in characters with markup. */
const LONGEST_BESIDE = 200;

const BLOCK_OR_BRACKET = /<\/?(?:h\d|li|p|t[dr])\b[^<>]*>|[[\]]/;

/** Sentence that stands by itself, and in no other. */
const IS_SENTENCE = /^(?:(?:He|I|It|No|She|The|There|They|This|We|You)\b|.*[.!?]$)/s;

/** Words without those at their start that end the text before them: "Dear Ada" behind "Dear". */
function withoutStart(words: string, before: string): string {
  const isWhole = (text: string) => !/[\p{L}\p{N}]{2}/u.test(text.slice(-1) + words.charAt(text.length));
  const repeated = before
    .split(' ')
    .map((_, at, all) => all.slice(at).join(' '))
    .find((text) => text && words.toLowerCase().startsWith(text.toLowerCase()) && isWhole(text));
  return words.slice(repeated?.length ?? 0).trim();
}

/** Words without those at their end with which the text after them begins: "four weeks" before "weeks". */
function withoutEnd(words: string, after: string): string {
  const ended = words.replace(/[.,:;!?]$/, '');
  const repeated = after
    .split(' ')
    .map((_, at, all) => all.slice(0, all.length - at).join(' '))
    .map((text) => text.replace(/[.,:;!?]$/, ''))
    .find((text) => /\p{L}/u.test(text) && ended.toLowerCase().endsWith(` ${text.toLowerCase()}`));
  return repeated ? ended.slice(0, -repeated.length).trim() : words;
}

/** Words for a gap within a line, without those that stand beside it already. Empty where they are no part of its sentence. */
function fitIn(words: string, template: string, start: number, end: number): string {
  const lineBefore = template.slice(Math.max(0, start - LONGEST_BESIDE), start).split(BLOCK_OR_BRACKET);
  const [lineAfter] = template.slice(end, end + LONGEST_BESIDE).split(BLOCK_OR_BRACKET);
  const [before, after] = [toLine(lineBefore.at(-1)), toLine(lineAfter)];
  const own = withoutEnd(withoutStart(words, before), after);
  const isInSentence = /[^.:!?]$/.test(before);
  // "The salary is open." has no place in "You will earn [Salary] a year".
  if (isInSentence && own.split(' ').length > 2 && IS_SENTENCE.test(own)) return '';
  const isFollowed = /[.,:;!?]/.test(template.charAt(end)) || (isInSentence && after !== '');
  return isFollowed ? own.replace(/[.,:;]$/, '') : own;
}

const PARAGRAPH_OR_GAP = new RegExp(`${PARAGRAPH}|${TAG_OR_BRACKET.source}`, 'g');

/** Words of a text that stands within a line, with its entries one after the other. */
const inLine = (html: string): string =>
  plainText(html)
    .replace(/^• /, '')
    .replace(/(?<=[.,:;!?])\n(?:• )?/g, ' ')
    .replace(/\n(?:• )?/g, ', ');

/** What stands in an item instead of its only gap. The entries of a list become items beside it, not a list within. */
function asItem(html: string): string {
  const [list, ...others] = parseHtml(html);
  const isList = list && isTag(list) && /^[ou]l$/.test(list.name) && others.length === 0;
  return isList ? toHtml(list.children).slice('<li>'.length, -'</li>'.length) : html;
}

/** Template with texts (Markdown) in the place of its brackets. All else stays as it is, and so do other brackets. */
export const fillGaps = (template: string, texts: ReadonlyMap<string, string>): string =>
  template.replace(PARAGRAPH_OR_GAP, (gap, alone?: string, within?: string, at = 0) => {
    const text = texts.get(toLine(alone ?? within));
    if (!text) return gap;
    const html = cleanText(text);
    const end = at + gap.length;
    if (alone) {
      const isItem = template.endsWith('<li>', at) && template.startsWith('</li>', end);
      return isItem ? asItem(html) : html;
    }
    return escapeHtml(fitIn(inLine(html), template, at, end)) || gap;
  });
