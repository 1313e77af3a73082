import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { blocksOf, escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { isTopic } from '../reading/left-out-topics.ts';
import { readRequest, spellOut } from '../reading/read-request.ts';
import { isQuote } from './best-lines.ts';
import { type Edit, isFormal, readStyle, type Style } from './edit-style.ts';
import { leaveOutTopic, linesOnTopic, readTopics } from './edit-topics.ts';
import { chooseLines, linesUnder, partGoodbye, type TextLine } from './text-lines.ts';

/** E-mail or web address. With another name in it, it would lead nowhere. */
const ADDRESS = /([^\s,;()<>]{0,200}(?:@|:\/\/)[^\s,;()<>]{0,200})/;

/** Changes whole words in the text between the tags, whatever their case. Addresses stay, unless they are meant. */
function replaceText(html: string, wanted: string, replacement: string): string {
  const words = wanted.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  const pattern = new RegExp(`(?<![\\p{L}\\p{N}])${words}(?![\\p{L}\\p{N}])`, 'giu');
  const replace = (text: string) => text.replace(pattern, () => replacement);
  const nodes = parseHtml(html);
  for (const text of DomUtils.filter(isText, nodes))
    text.data = ADDRESS.test(wanted)
      ? replace(text.data)
      : text.data
          .split(ADDRESS)
          .map((part, place) => (place % 2 === 0 ? replace(part) : part))
          .join('');
  return toHtml(nodes);
}

const QUOTED = /^["'“‘](.+)["'”’]$/;
const unquote = (text: string) => text.trim().replace(QUOTED, '$1');

const REPLACES = [
  /^(?:change|correct|fix|rename|replace|swap|turn) (?<before>.+?) (?:by|for|into|to|with) (?<after>.+)$/i,
  /^(?:(?:he|it|she|that|the name|[a-z ]{1,40}(?=(?:['’]s| is| should be) \S?\d))(?:['’]s| is| should be)(?: called| spelled)?|put|say|use|write) (?<after>.+?),? (?:instead of|not|rather than) (?<before>.+)$/i,
];

/** Other words in the place of some. "Turn the list into paragraphs" wants another form. */
function readReplacement(part: string): Edit | undefined {
  const { before = '', after = '' } = REPLACES.map((order) => order.exec(part)?.groups).find(Boolean) ?? {};
  const isWord = QUOTED.test(after) || !/\p{L}/u.test(before + after);
  const isForm = !isWord && (isFormal(before) || readStyle(after) !== undefined);
  return before && !isForm ? (html) => replaceText(html, unquote(before), unquote(after)) : undefined;
}

/** "Add that he has a car", "Add a line: has a car" */
const ADDS =
  /^(?:add|mention)(?: (?:an?|another) (?:bullet|line|note|point|sentence))?(?: that |: ?| (?=["“]))(.+)$/i;

/** A given sentence behind all others: above a goodbye, and in the list unless that quotes somebody. */
function readAddition(order: string): Edit | undefined {
  const given = unquote(ADDS.exec(order)?.[1] ?? '');
  if (!given) return undefined;
  const sentence = escapeHtml(`${capitalizeFirstLetter(given)}${/[.!?]$/.test(given) ? '' : '.'}`);
  return (html) => {
    const [above, goodbye] = partGoodbye(html);
    const last = blocksOf(parseHtml(above)).at(-1);
    const isList = last?.name === 'ul' && !isQuote({ text: plainText([last]) });
    const [end, added] = isList
      ? [/<\/ul>$/, `<li><p>${sentence}</p></li></ul>`]
      : [/$/, `<p>${sentence}</p>`];
    return above.replace(end, () => added) + goodbye;
  };
}

const ORDINALS = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ');
const PLACES = new RegExp(
  `^(?:(?<place>${ORDINALS.join('|')})|last)(?: (?<count>\\d+|${NUMBER_WORD}))? (?:(?<paragraph>paragraphs?)|(?<entry>bullets?|(?:bullet ?)?(?:entr(?:y|ies)|items?|points?))|lines?|sentences?)$`,
  'i',
);

/** Lines that are named by their places, as "last two bullets". */
function readPlaces(name: string): ((lines: TextLine[]) => TextLine[]) | undefined {
  const groups = PLACES.exec(name)?.groups;
  if (!groups) return undefined;
  const { place, count = '1', paragraph, entry } = groups;
  const size = findNumbers(count)[0]?.value ?? 1;
  const first = place ? ORDINALS.indexOf(place.toLowerCase()) : -size;
  const choose = <Part>(parts: Part[]) => parts.slice(first, first + size || undefined);
  return (lines) =>
    paragraph
      ? choose([...Map.groupBy(lines, ({ block }) => block).values()]).flat()
      : choose(entry ? lines.filter(({ block }) => block.name !== 'p') : lines);
}

/** "Remove the salary" means the section of that name or else what is said of it, and "remove Dan" the name. */
function readTopicOrName(name: string): Edit | undefined {
  if (isFormal(name)) return undefined;
  // "The bit about his health", "what she said on pay"
  const left = readTopics([name.replace(/^.*\b(?:about|on|regarding) /i, '')]);
  const isName = /^\p{Lu}/u.test(name) && !isTopic(name);
  return (html) => {
    const rest = chooseLines(html, (lines) => {
      const own = new Set(linesUnder(name, lines));
      return lines.filter((line) => !own.has(line));
    });
    const changed = isName && areSame([rest], [html]) ? replaceText(html, name, '…') : rest;
    return areSame([changed], [html]) ? left && leaveOutTopic(html, left) : changed;
  };
}

/** Leaves out places, names and topics. Undefined where one of them isn't understood. */
function readOmission(names: string[]): Edit | undefined {
  const places = names.flatMap((name) => readPlaces(name) ?? []);
  const others = names.filter((name) => !PLACES.test(name)).map(readTopicOrName);
  if (others.includes(undefined)) return undefined;
  return (html) => {
    const rest = chooseLines(html, (lines) => {
      const gone = new Set(places.flatMap((choose) => choose(lines)));
      return lines.filter((line) => !gone.has(line));
    });
    return others.reduce<string | undefined>((text, leaveOut) => text && leaveOut!(text), rest);
  };
}

/** What alone is to stay. Where nothing is found of it, all does. */
function keepOnly(text: string): Edit {
  const names = readRequest(`Leave out ${text}`).excluded;
  return (html) => {
    let isPlain = true;
    const rest = chooseLines(html, (lines) => {
      const kept = names.flatMap((name) => {
        const own = linesUnder(name, lines);
        const left = own.length > 0 ? undefined : readTopics([name]);
        isPlain &&= own.length > 0 || (left !== undefined && !left.isAnonymous);
        return left ? linesOnTopic(left, lines) : own;
      });
      return kept.length > 0 ? kept : lines;
    });
    return isPlain ? rest : undefined;
  };
}

/** Everyday words for leaving something out, which prompts for notes don't have. */
const DROPS: [RegExp, string][] = [
  [/\b(?:cut|get|take|throw) (?!out\b)(.+?) out\b/gi, 'remove $1'],
  [
    /\b(?:cut|ditch|drop|get rid of|lose|scrap|(?:cut|take|throw) out)(?= (?:all|any|her|his|our|the|their)\b)/gi,
    'remove',
  ],
];
const ONLY =
  /^(?<before>.*?)\b(?:just|only|nothing but) (?:keep |leave )?(?<name>.+?)(?:,? (?<form>(?:as|in) .+))?$|^(?<alone>.+) only$/i;

interface Edits {
  /** What changes words, and has to find some. */
  changes: Edit[];
  style?: Style;
}

/** What is to be left out or to stay, and in which form. Nothing of these where only "Thanks!" is said. */
function readForm(part: string): Edits | undefined {
  const order = DROPS.reduce((text, [drops, words]) => text.replace(drops, words), part);
  const { excluded, wanted } = readRequest(order);
  const omission = excluded.length > 0 ? readOmission(excluded) : undefined;
  if (excluded.length > 0 && !omission) return undefined;
  const changes = omission ? [omission] : [];
  // "Leave the salary out, but keep the notice period"
  const rest = isFormal(wanted) || !omission ? wanted : wanted.replace(/\bkeep .+$/i, '');
  if (isFormal(rest)) return { changes, style: readStyle(rest) };
  const { before = '', name, form = '', alone } = ONLY.exec(rest)?.groups ?? {};
  const only = name ?? alone;
  const keeping = only && isFormal(`${before} ${form}`) ? keepOnly(only) : undefined;
  return keeping && { changes: [...changes, keeping], style: readStyle(form) };
}

/** Words that ask for nothing. Without this, "Replace Dan with Daniel, please" would write them into the text. */
const POLITE =
  /^(?:(?:also|and|(?:can|could|would) you|hey|hi|now|please),? )+|,? (?:for me|please|thanks|thank you)$/gi;

/** What stands between the parts of an instruction, and where one replaces words, also within these. */
const [BETWEEN, WITHIN] = [/[.;!?]+ |,? then /i, /,? (?:and|but) /i];

const isAny = (edits?: Edits): boolean => edits !== undefined && (edits.changes.length > 0 || !!edits.style);

/** All edits of an instruction. Undefined where any part of it isn't understood. */
function readEdits(order: string): Edits | undefined {
  const addition = readAddition(order.replace(POLITE, ''));
  // "Add that he has a car and remove the salary" may want one thing or two.
  const isMore = (part: string) => isAny(readForm(part));
  if (addition) return order.split(WITHIN).slice(1).some(isMore) ? undefined : { changes: [addition] };
  const parts = order.split(BETWEEN).flatMap((part) => {
    const own = part.split(WITHIN);
    return own.some((one) => readReplacement(one.replace(POLITE, ''))) ? own : [part];
  });
  const edits = parts.map((part) => {
    const replacement = readReplacement(part.replace(POLITE, ''));
    return replacement ? { changes: [replacement] } : readForm(part);
  });
  const all = {
    changes: edits.flatMap((one) => one?.changes ?? []),
    style: edits.findLast((one) => one?.style)?.style,
  };
  return edits.every(Boolean) && isAny(all) ? all : undefined;
}

/** Most characters of an instruction that is read. Whoever writes more wants more than these rules can do. */
const LONGEST_ORDER = 1000;

/**
 * Replaces words, adds a given sentence, leaves out topics or all others, makes lists and paragraphs, and shortens. Undefined where
 * any part of an instruction asks for something else.
 */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const order = spellOut(prompt)
    .replace(/\s+/g, ' ')
    .replace(/^ |[.!?]* ?$/g, '');
  const edits = order.length <= LONGEST_ORDER ? readEdits(order) : undefined;
  if (!edits) return undefined;
  let changed = texts;
  for (const edit of edits.changes) {
    const next = changed.map(edit).filter((text) => text !== undefined);
    if (next.length < changed.length) return undefined;
    // Whoever wants two things, and gets one, would take both for done.
    if (areSame(next, changed)) return texts;
    changed = next;
  }
  const { style } = edits;
  return style ? changed.map(partGoodbye).map(([above, goodbye]) => style(above) + goodbye) : changed;
}

/** Text with its tags' attributes left out, since models drop and add some. */
function bare(html: string): string {
  const nodes = parseHtml(html);
  for (const element of DomUtils.filter(isTag, nodes)) element.attribs = {};
  return toHtml(blocksOf(nodes)).replace(/\s+/g, ' ');
}

/** Whether a rewriting has left all texts as they were. */
export const areSame = (texts: string[], before: string[]) =>
  texts.every((text, index) => bare(text) === bare(before[index]!));
