import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { Refusal } from '../server/refusal.ts';
import { askForHtml } from './ask-model.ts';
import { parseHtml, sentencesOf, toHtml } from './html.ts';
import type { Models } from './model-server.ts';
import { toBullets, toParagraphs } from './restyle.ts';

/** Changes whole words in the text between the tags, whatever their case. */
function replaceText(html: string, wanted: string, replacement: string): string {
  const words = wanted.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  const start = /^[\p{L}\p{N}]/u.test(wanted) ? '(?<![\\p{L}\\p{N}])' : '';
  const end = /[\p{L}\p{N}]$/u.test(wanted) ? '(?![\\p{L}\\p{N}])' : '';
  const pattern = new RegExp(start + words + end, 'giu');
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

/** May stand beside the words for a style. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `please can could you make turn change convert rewrite write format put give show use it this that the a an text
  note notes document everything all in into to as and more much bit little full point points form me`.split(
    /\s+/,
  ),
);

/** The change to another style, when an instruction asks for that alone. */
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

/** Replaces and removes words, makes lists and paragraphs, and shortens. Undefined for any other instruction. */
function byRules(html: string, prompt: string): string | undefined {
  const style = findStyle(prompt);
  if (style) return style(html);
  const order = prompt.trim().replace(/\s+/g, ' ').replace(POLITE, '');
  for (const [pattern, change] of INSTRUCTIONS) {
    const found = pattern.exec(order);
    if (found) return change(html, ...found.slice(1));
  }
  return undefined;
}

async function byModel(models: Models, html: string, prompt: string): Promise<string> {
  const task = `You edit a recruiter's text. Change it as its author asks, and leave the rest word for word as it is.
Answer with the whole text as HTML. This is what the author asks for: ${prompt}`;
  return askForHtml(models, task, { text: html });
}

/** Words and marks alone, without what is said of the marks. */
function bare(html: string): string {
  const nodes = parseHtml(html);
  for (const element of DomUtils.filter(isTag, nodes)) element.attribs = {};
  return toHtml(nodes).replace(/\s+/g, ' ');
}

const isSame = (text: string, before: string) => bare(text) === bare(before);

/**
 * Follows a member's instruction for texts (HTML). Fails when it can't be followed, or leaves all of them as they
 * were.
 */
export async function rewrite(models: Models, texts: string[], prompt: string): Promise<string[]> {
  const changed = await Promise.all(
    texts.map((text) =>
      models.settings.languageModel ? byModel(models, text, prompt) : byRules(text, prompt),
    ),
  );
  if (changed.every((text) => text === undefined)) throw new Refusal(422, 'prompt_not_followed');
  if (changed.every((text, index) => text === undefined || isSame(text, texts[index]!))) {
    throw new Refusal(422, 'prompt_changed_nothing');
  }
  return texts.map((text, index) => changed[index] ?? text);
}
