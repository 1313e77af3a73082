import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { parseHtml, sentencesOf, toHtml } from './html.ts';
import { toBullets, toParagraphs } from './restyle.ts';

/** What stands before or after words within an e-mail or web address. */
const [IN_ADDRESS, BEFORE_AT] = ['(?:@|://)[^\\s,;()<>]{0,200}', '[\\p{L}\\p{N}._%+-]{0,64}@'];

/**
 * Changes whole words in the text between the tags, whatever their case. Addresses stay, which would lead nowhere with
 * another name, unless they are meant.
 */
function replaceText(html: string, wanted: string, replacement: string): string {
  const words = wanted.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  const start = /^[\p{L}\p{N}]/u.test(wanted) ? '(?<![\\p{L}\\p{N}])' : '';
  const end = /[\p{L}\p{N}]$/u.test(wanted) ? '(?![\\p{L}\\p{N}])' : '';
  const isAddress = /[@./]/.test(wanted);
  const [before, after] = isAddress ? ['', ''] : [`(?<!${IN_ADDRESS})`, `(?!${BEFORE_AT})`];
  const pattern = new RegExp(before + start + words + end + after, 'giu');
  const nodes = parseHtml(html);
  for (const text of DomUtils.filter(isText, nodes))
    text.data = text.data.replace(pattern, () => replacement);
  return toHtml(nodes);
}

/** Leaves the first sentence of each paragraph. */
function shorten(html: string): string {
  const nodes = parseHtml(html);
  for (const paragraph of DomUtils.getElementsByTagName('p', nodes)) {
    paragraph.children = sentencesOf(paragraph.children)[0] ?? [];
  }
  return toHtml(nodes);
}

const unquote = (text: string) =>
  text
    .trim()
    .replace(/^["'“‘]|["'”’]$|[.!]$/g, '')
    .replace(/["'”’]$/, '');

const POLITE = /^(?:(?:please|can you|could you) )+/i;

const INSTRUCTIONS: [RegExp, (html: string, ...found: string[]) => string][] = [
  [
    /^(?:replace|change|correct|rename|swap|fix) (.+?) (?:with|to|into|by|for) (.+)$/i,
    (html, wanted = '', replacement = '') => replaceText(html, unquote(wanted), unquote(replacement)),
  ],
  [/^(?:remove|delete|drop) (.+)$/i, (html, wanted = '') => replaceText(html, unquote(wanted), '')],
];

const LAYOUTS: [RegExp, (html: string) => string][] = [
  [/^(?:bullet(?:s|ed)?|list)$/, toBullets],
  [/^(?:paragraphs?|prose|sentences)$/, toParagraphs],
];
const SHORTER = /^(?:short\w*|concise|brief\w*|summari[sz]e)$/;

/** Words that may stand beside those for a style. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `please can could you make turn change convert rewrite write format put give show use it this that the a an text
  note notes document everything all in into to as and more much bit little full point points form me`.split(
    /\s+/,
  ),
);

/** Change to another style, when an instruction asks for nothing else. */
function findStyle(prompt: string): ((html: string) => string) | undefined {
  const words = prompt.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];
  const others = words.filter((word) => !layoutOf(word) && !SHORTER.test(word));
  if (others.length === words.length || others.some((word) => !WORDS_AROUND.has(word))) return undefined;
  const isShorter = words.some((word) => SHORTER.test(word));
  // "Turn the list into paragraphs"
  const layout = words.map(layoutOf).findLast(Boolean);
  return (html) => {
    const text = isShorter ? shorten(html) : html;
    return layout ? layout(text) : text;
  };
}

/** Change that an instruction asks for, if these rules know it. */
function findChange(prompt: string): ((html: string) => string) | undefined {
  const order = prompt.trim().replace(/\s+/g, ' ').replace(POLITE, '');
  for (const [pattern, change] of INSTRUCTIONS) {
    const found = pattern.exec(order);
    if (found) return (html) => change(html, ...found.slice(1));
  }
  return undefined;
}

/** Replaces and removes words, makes lists and paragraphs, and shortens. Undefined for any other instruction. */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const change = findStyle(prompt) ?? findChange(prompt);
  return change && texts.map(change);
}

/** Text with its tags' attributes left out, since models drop and add some. */
function bare(html: string): string {
  const nodes = parseHtml(html);
  for (const element of DomUtils.filter(isTag, nodes)) element.attribs = {};
  return toHtml(nodes).replace(/\s+/g, ' ');
}

/** Whether a rewriting has left all texts as they were. */
export const areSame = (texts: string[], before: string[]) =>
  texts.every((text, index) => bare(text) === bare(before[index]!));
