import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { isEnglish, isKnownName } from '../../texts/english-words.ts';
import { blocksOf, escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { forbids } from '../reading/forbids.ts';
import { bareName, namedSubjects, SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { isSource } from './attributions.ts';
import { isQuote, tellsOf } from './best-lines.ts';
import { type Edit, holdsFact, isFormal, readForm } from './edit-form.ts';
import { chooseLines, partGoodbye } from './text-lines.ts';

/** Words that ask for nothing, and would else be written into the text. */
const POLITE =
  /^(?:(?:also|(?:can|could|would) you|hey|hi|now|please)\b,? *)+|(?:[,.!]? (?:for me|please|thanks|thank you))+$/gi;

const QUOTED = /^(?:["“]([^"“”]+)["”]|['‘]([^'‘’]+)['’])$/;
const unquote = (text: string) => text.replace(QUOTED, '$1$2');

/** Whole words, whatever their case. */
const wordsPattern = (words: string, ending = '') =>
  new RegExp(
    `(?<![\\p{L}\\p{N}])${words.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}${ending}(?![\\p{L}\\p{N}])`,
    'giu',
  );

/** E-mail or web address. With another name in it, it would lead nowhere. */
const ADDRESS = /([^\s,;()<>]{0,200}(?:@|:\/\/)[^\s,;()<>]{0,200})/;

/** Changes words in the text between the tags. Addresses stay, unless they are meant, and so does the "may" beside "May". */
function replaceText(html: string, wanted: string, replacement: string): string {
  const pattern = wordsPattern(wanted);
  const isName = wanted !== wanted.toLowerCase() && isKnownName(wanted);
  const change = (word: string) =>
    isName && word === word.toLowerCase() && isEnglish(word) ? word : replacement;
  const nodes = parseHtml(html);
  for (const text of DomUtils.filter(isText, nodes)) {
    const parts = ADDRESS.test(wanted) ? [text.data] : text.data.split(ADDRESS);
    text.data = parts.map((part, place) => (place % 2 === 0 ? part.replace(pattern, change) : part)).join('');
  }
  return toHtml(nodes);
}

const REPLACES =
  /^(?<verb>change|correct|rename|replace) (?<before>["“‘'].+?["”’']|.+?) (?:by|for|into|to|with) (?<after>.+)$/i;

/** One word, or a name or number of several. Of any other words, only quotation marks tell where they end. */
const IS_ONE = /^(?:\S+|(?:[\p{Lu}\p{N}\p{Sc}]\S*(?: |$))+)$/u;

/**
 * Whether words don't stand for themselves: "Change salary to 70k" means what the salary is, but "Replace salary with pay" the word.
 */
const isThing = (before: string, after: string, verb: string): boolean =>
  /^(?:all|everything|it|th(?:at|em|ese|is|ose))$/i.test(before) ||
  (/^\p{Ll}/u.test(before) && isEnglish(before) && (!/^replace$/i.test(verb) || /\d/.test(after)));

function readReplacement(order: string): Edit | undefined {
  const { verb = '', before = '', after = '' } = REPLACES.exec(order)?.groups ?? {};
  const isPlain = [before, after].every((words) => QUOTED.test(words) || IS_ONE.test(words));
  if (!verb || !isPlain || isThing(before, after, verb)) return undefined;
  return (html) => replaceText(html, unquote(before), unquote(after));
}

const SENTENCE = '(?: (?:an?|another|one more) (?:bullet(?: point)?|line|note|paragraph|point|sentence))?';
/** "Add that he has a car", "include a line: has a car", "add a line that he has a car", but not "a line that thanks her" */
const ADDS = new RegExp(
  [
    '^(?:add|include|insert|mention|note|put in|say|state|write)(?:',
    `(?:(?: the fact)? that|${SENTENCE}(?: saying)?(?: that)?(?= (?:he|I|she|there|they|we|you)\\b)) (?<told>.+)`,
    `|${SENTENCE}(?:: ?| (?=["“'‘]))(?<given>.+))$`,
  ].join(''),
  'i',
);
/** What may say where a sentence is to stand, or what else is to be done. */
const SAYS_MORE = new RegExp(
  [
    '[.:;!?] |\\b(?:and|but) that\\b',
    '(?:,|\\b(?:and|but|or|then)) (?:(?:also|and|please|then) )*(?:add|change|cut|delete|drop|erase|keep|leave|make|mention|move|omit|put|remove|rename|replace|rewrite|shorten|skip|take|translate|turn)\\b',
    '\\b(?:above|below|under) the \\w+(?: \\w+)?$',
    '\\b(?:after|at|before|in|on|to) the (?:\\w+ )?(?:beginning|bottom|bullets?|email|end|greeting|letter|line|list|mail|notes?|paragraph|section|sentence|start|summary|text|title|top)$',
  ].join('|'),
  'i',
);

/** A given sentence behind all others: above a goodbye, and in a list unless that quotes somebody. */
function readAddition(order: string): Edit | undefined {
  const { told = '', given = '' } = ADDS.exec(order)?.groups ?? {};
  const words = capitalizeFirstLetter(unquote(given || told));
  // What stands behind the quotation marks says where, or what else.
  if (!words || SAYS_MORE.test(told) || /^["“]/.test(words)) return undefined;
  const sentence = `<p>${escapeHtml(words)}${/[.!?]$/.test(words) ? '' : '.'}</p>`;
  return (html) => {
    const [above, goodbye] = partGoodbye(html);
    const last = blocksOf(parseHtml(above)).at(-1);
    const isList = last?.name === 'ul' && !isQuote({ text: plainText([last]) });
    const added = isList ? above.replace(/<\/ul>$/, () => `<li>${sentence}</li></ul>`) : above + sentence;
    return added + goodbye;
  };
}

const DELETES =
  /^(?:cut|delete|(?:do not|don['’]?t) mention|drop|erase|get rid of|leave out|omit|remove|skip|take out|without) (?<after>.+)$|^(?:cut|leave|take) (?<within>.+) out$/i;
/** "Everything about his daughter", "that she's pregnant", "any" */
const BEFORE_WORD =
  /^(?:.+(?<! not|n['’]t) (?:about|mentioning|on|regarding|under) |(?:.+ )?that \S+(?:['’]s|['’]re| is| are| was) )?(?:(?:all|any|her|his|its|my|our|the|their|your) )*/i;
/** What stands for more than the sentences with that word: "without his name" */
const IS_MORE = /\b(?:and|or)\b|[,.;:!?] |^(?:address|dates?|names?|numbers?)$/i;

const SALARY = subjectAt('Salary');

/** Subject for all of which a word stands, as "pay" does. A "commute" is a part of one, and so is a "day rate". */
const wholeOf = (word: string): number | undefined =>
  [...namedSubjects(word)].find(
    (subject) =>
      (subject === SALARY && !word.includes(' ')) || bareName(SUBJECTS[subject]!.label) === bareName(word),
  );

/** Text (HTML) without some words, nor what had nothing but these. */
function withoutWords(html: string, words: string): string {
  let rest = replaceText(html, words, '').replace(/ {2,}/g, ' ');
  for (let before = ''; before !== rest; ) {
    before = rest;
    rest = rest.replace(/<(\w+)> *<\/\1>/g, '');
  }
  // Of a list, the comma goes with its word.
  return rest
    .replace(/, (?=,|<\/p>)|(?<=<p>), /g, '')
    .replace(/(<(?:h\d|p)>) | (?=<\/(?:h\d|p)>|[.,;:!?])/g, '$1');
}

/**
 * Deletes given words, or the sentences that have a word, and sections of that name. Undefined where it still stands elsewhere then,
 * what it names is told in other words, or something else would be lost: "The salary is 32k, and he lives in Leeds"
 */
function readDeletion(order: string): Edit | undefined {
  const { after, within } = DELETES.exec(order)?.groups ?? {};
  const meant = after ?? within ?? '';
  // Words that lead to others, as "In the words of Dan:" does, go by themselves, too.
  if (QUOTED.test(meant) || meant.endsWith(':')) return (html) => withoutWords(html, unquote(meant));
  const word = unquote(meant.replace(BEFORE_WORD, '').replace(/ (?:details|info(?:rmation)?|section)$/i, ''));
  if (!word || forbids(meant) || IS_MORE.test(word) || isFormal(word)) return undefined;
  const [name, subject] = [bareName(word), wholeOf(word)];
  // "Pay" stands under "Salary", too. What tells who has said something is no name of it.
  const isUnder = (lead: string) =>
    name !== '' &&
    !isSource(lead) &&
    (bareName(lead) === name || (subject !== undefined && wholeOf(lead) === subject));
  const pattern = wordsPattern(word, "(?:['’]?s)?");
  const has = (text: string) => text.search(pattern) >= 0;
  const tellsMore = (text: string) =>
    text
      .split(/[,;] | (?:and|but|with) |(?<=[.!]["”]?) /)
      // A single word is one of a list, such as "Python, Spark and Airflow".
      .some((part) => !has(part) && (holdsFact(part) || /^\p{L}+[.!]?$/u.test(part)));
  return (html) => {
    let isTold = false;
    const rest = chooseLines(html, (lines) => {
      const others = lines.filter(({ lead }) => !isUnder(lead));
      isTold = others.some(({ text }) =>
        has(text) ? tellsMore(text) : subject !== undefined && tellsOf(word, text),
      );
      return others.filter(({ text }) => !has(text));
    });
    return isTold || (rest !== html && has(plainText(rest))) ? undefined : rest;
  };
}

/** Most characters of an instruction that is read. Whoever writes more wants more than these rules can do. */
const LONGEST_ORDER = 1000;

const countOpen = (html: string) => html.split('[').length - html.split(']').length;

/**
 * Replaces words, adds a given sentence, deletes the sentences with a word, makes lists and paragraphs, or shortens. Undefined
 * where an instruction asks for anything else, or for several of these.
 */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const order = prompt
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/[.!?]+$/, '')
    .replace(POLITE, '');
  if (order.length > LONGEST_ORDER) return undefined;
  const edit = readForm(order) ?? readReplacement(order) ?? readAddition(order) ?? readDeletion(order);
  const changed = texts.map((text) => {
    const after = edit?.(text);
    // Half a bracket would no longer ask for anything.
    return after !== undefined && countOpen(after) === countOpen(text) ? after : undefined;
  });
  return changed.every((text) => text !== undefined) ? changed : undefined;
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
