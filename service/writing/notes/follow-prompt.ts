import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { parseHtml, plainText, sentencesOf, toHtml } from '../../texts/html.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { leaveOut, readLeftOut } from '../reading/leave-out.ts';
import { isTopic } from '../reading/left-out-topics.ts';
import { type Request, readRequest } from '../reading/read-request.ts';
import { worthOf } from '../reading/remarks.ts';
import { sortTalk } from '../sorting/read-talk.ts';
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

/** Leaves the sentences that matter most, as many as were asked for, in their own order. */
function keepBest(html: string, count: number): string {
  const nodes = parseHtml(toBullets(html));
  const entries = DomUtils.getElementsByTagName('li', nodes);
  const sorted = sortTalk(entries.map((entry, line) => ({ line, text: plainText([entry]) })));
  const worthAt = (place: number) => worthOf(sorted[place]!);
  const best = new Set([...entries.keys()].toSorted((a, b) => worthAt(b) - worthAt(a)).slice(0, count));
  for (const [place, entry] of entries.entries()) if (!best.has(place)) DomUtils.removeElement(entry);
  return toHtml(nodes);
}

const unquote = (text: string) =>
  text
    .trim()
    .replace(/^["'“‘]|["'”’]$|[.!]$/g, '')
    .replace(/["'”’]$/, '');

const POLITE = /^(?:(?:please|can you|could you) )+/i;
const REPLACE = /^(?:replace|change|correct|rename|swap|fix) (.+?) (?:with|to|into|by|for) (.+)$/i;
const REMOVE = /^(?:remove|delete|drop) (?:(the words?) )?(.+)$/i;
const QUOTED = /^["'“‘]/;

const LAYOUTS: [RegExp, (html: string) => string][] = [
  [/^(?:bullet(?:s|ed)?|list)$/, toBullets],
  [/^(?:paragraphs?|prose|sentences)$/, toParagraphs],
];
const SHORTER = /^(?:short\w*|concise|brief\w*|summari[sz]e)$/;

/** Words that may stand beside those for a style. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `please can could you make turn change convert rewrite write format put give show use it this that the a an text
  note notes document everything all in into to as and more much bit little full point points form me with keep only just
  but most important key main at or than longer shorter no`.split(/\s+/),
);
const SIZE = new RegExp(`^(?:\\d+|${NUMBER_WORD}|lines?|sentences?|statements?)$`);

/** Change to another style, when a request asks for nothing else. */
function findStyle({ wanted, most }: Request): ((html: string) => string) | undefined {
  const words = wanted.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
  const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];
  const isSize = (word: string) => most.lines !== undefined && SIZE.test(word);
  const others = words.filter((word) => !layoutOf(word) && !SHORTER.test(word) && !isSize(word));
  if (others.some((word) => !WORDS_AROUND.has(word))) return undefined;
  const isShorter = most.lines === undefined && words.some((word) => SHORTER.test(word));
  // "Turn the list into paragraphs"
  const layout = words.map(layoutOf).findLast(Boolean);
  return (html) => {
    const short = isShorter ? shorten(html) : html;
    const text = most.lines === undefined ? short : keepBest(short, most.lines);
    return layout ? layout(text) : text;
  };
}

/** Replaces or removes words that an instruction names. Undefined for another one. */
function changeWords(texts: string[], prompt: string): string[] | undefined {
  const order = prompt.trim().replace(/\s+/g, ' ').replace(POLITE, '');
  const [, before, after] = REPLACE.exec(order) ?? [];
  if (before && after) return texts.map((html) => replaceText(html, unquote(before), unquote(after)));
  const [, isWord, name = ''] = REMOVE.exec(order) ?? [];
  const removed = name && texts.map((html) => replaceText(html, unquote(name), ''));
  // "Remove the salary" means what is said of it, and "remove Dan" the name.
  const isMeant =
    isWord || QUOTED.test(name) || (!isTopic(unquote(name)) && removed && !areSame(removed, texts));
  return removed && isMeant ? removed : undefined;
}

/** Texts without what a request leaves out. */
function leaveOutOf(texts: string[], names: string[]): string[] {
  const meetingNotes = texts.map((combinedNote) => ({
    ...EMPTY_CATEGORY,
    $id: '',
    name: '',
    manualNote: null,
    combinedNote,
  }));
  const left = leaveOut({ meetingNotes, speechData: null, teamNames: [] }, names);
  return left.meetingNotes!.map(({ combinedNote }) => combinedNote ?? '');
}

/** Replaces and removes words and topics, makes lists and paragraphs, and shortens. Undefined for any other instruction. */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const request = readRequest(prompt);
  const style = findStyle(request);
  const changed = (!style || request.excluded.length > 0) && changeWords(texts, prompt);
  if (changed) return changed;
  const isUnknown =
    request.language || request.isBeyondRules || readLeftOut(request.excluded).unknown.length > 0;
  const isAnything = /[\p{L}\p{N}]/u.test(request.wanted) || request.excluded.length > 0;
  if (isUnknown || !style || !isAnything) return undefined;
  const rest = request.excluded.length > 0 ? leaveOutOf(texts, request.excluded) : texts;
  return rest.map(style);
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
