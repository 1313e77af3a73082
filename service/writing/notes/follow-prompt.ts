import { isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { blocksOf, escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { isTopic } from '../reading/left-out-topics.ts';
import { readRequest, spellOut } from '../reading/read-request.ts';
import { type Edit, isFormal, isQuote, readStyle, weigh } from './edit-style.ts';
import { leaveOutTopic, readTopic, readWanted } from './edit-topics.ts';
import { chooseLines, orderLines, type TextLine } from './text-lines.ts';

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

const unquote = (text: string) =>
  text
    .trim()
    .replace(/^["'“‘]|["'”’]$|[.!]$/g, '')
    .replace(/["'”’]$/, '');

const QUOTED = /^["'“‘]/;

const REPLACES = [
  /^(?:replace|change|correct|rename|swap|fix|turn) (?<before>.+?) (?:with|to|into|by|for) (?<after>.+)$/i,
  /^(?:write|say|put|use|call (?:him|her|it|them)|make (?:it|that)) (?<after>.+?) (?:instead of|rather than|not) (?<before>.+)$/i,
  /^(?:it|he|she|that|the name)(?:['’]s| is| should be) (?:called |spelled )?(?<after>.+?),? not (?<before>.+)$/i,
  /^(?<before>.+?) (?:should|must|has to) (?:be|read|say) (?<after>.+)$/i,
];

/** Other words in the place of some. */
function readReplacement(text: string): Edit | undefined {
  const { before, after } = REPLACES.map((order) => order.exec(text)?.groups).find(Boolean) ?? {};
  const isAll =
    /^(?:all|everything|it|them|this|that|(?:the|these|this) (?:bullets|list|notes?|text))$/i.test(
      before ?? '',
    );
  // "Turn the requirements into a list"
  const isStyle = after !== undefined && !QUOTED.test(after) && readStyle(after) !== undefined;
  return before && after && !isAll && !isStyle
    ? (html) => replaceText(html, unquote(before), unquote(after))
    : undefined;
}

const UNIT = '(?:bullets?|entr(?:y|ies)|items?|lines?|ones?|points?|sentences?)';
const ORDINALS = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ');
const PLACES = new RegExp(
  `^(?:the )?(?:(?<place>${ORDINALS.join('|')})|last|final|bottom)(?: (?<count>\\d+|${NUMBER_WORD}))?(?: (?:(?<paragraph>paragraphs?)|${UNIT}))?$`,
  'i',
);
/** "Bullets 2 and 3" */
const NUMBERED = new RegExp(`^(?:the )?${UNIT} (?<numbers>\\d{1,3}(?:(?:,| and|, and| &) \\d{1,3})*)$`, 'i');
const QUOTES = /^(?:(?:the|all|any|direct) )*(?:quot(?:es?|ations?|ed words)|what was said)$/i;
const TYPED = /^(?:(?:the|my|our|own) )*(?:notes|words|what (?:i|we) (?:noted|typed|wrote))$/i;

/** Lines that are named by their places, as "the last two bullets", or by whose words they are. */
function readPlaces(name: string): ((lines: TextLine[]) => TextLine[]) | undefined {
  if (QUOTES.test(name)) return (lines) => lines.filter(isQuote);
  if (TYPED.test(name)) return (lines) => lines.filter((line) => !isQuote(line));
  const numbers = NUMBERED.exec(name)?.groups?.numbers?.match(/\d+/g)?.map(Number);
  if (numbers) return (lines) => lines.filter((_, place) => numbers.includes(place + 1));
  const { place, count = '1', paragraph } = PLACES.exec(name)?.groups ?? {};
  if (!PLACES.test(name)) return undefined;
  const size = findNumbers(count)[0]?.value ?? 1;
  const first = place ? ORDINALS.indexOf(place.toLowerCase()) : -size;
  const choose = <Part>(parts: Part[]) => parts.slice(first, first + size || undefined);
  return (lines) =>
    paragraph ? choose([...Map.groupBy(lines, ({ block }) => block).values()]).flat() : choose(lines);
}

const OUT = '(?:away|off|out)';
const LEAVES_OUT = [
  `^(?:cut|edit|get|keep|leave|pull|strip|take|throw) (?<name>.+?) ${OUT}(?: of .+)?$`,
  `^(?<name>.+?) (?:can|has to|have to|must|needs? to|should) (?:be (?:cut|deleted|dropped|removed)|come out|go)$`,
  `^(?:(?:black|cut|edit|keep|leave|strip|take|throw) ${OUT}|cut|delete|ditch|drop|erase|exclude|forget(?: about)?|get rid of|hide|kill|lose|omit|redact|remove|scrap|skip|strip|(?:i |we )?(?:do not|don['’]t|never) (?:add|include|list|mention|name|need|say|show|want)(?: any ?thing)?|everything (?:but|except)|minus|no|no need for|nothing|with no|without) (?<name>.+)$`,
].map((words) => new RegExp(words, 'i'));
const ALL_BUT =
  /^(?:all|everything|anything)(?: else)? (?:apart from|but|except(?: for)?|other than) (?<name>.+)$/i;
const ONLY =
  /^(?:(?:(?:i|we) (?:only|just) (?:need|want)|(?:(?:just|only) )?(?:keep|leave|show|give me|limit (?:it|this) to|reduce (?:it|this) to|stick to) (?:just|only|nothing but)|(?:just|only) (?:keep|leave|show)|just|nothing but|only|limit (?:it|this) to|reduce (?:it|this) to|stick to) (?<name>.+?)|(?<alone>.+) only)$/i;
/** "Turn the requirements into a list and drop everything else" */
const NOTHING_ELSE =
  /^(?:change|convert|keep|make|put|turn) (?<name>.+?),? (?:and )?(?:delete|drop|lose|remove|skip) (?:all )?(?:the |everything |anything )?(?:else|others?|rest)$/i;

/** What alone is to stay, also in another form: "the requirements as a numbered list". Where nothing is found of it, all does. */
function keepOnly(name: string): Edit | undefined {
  if (!name) return undefined;
  const { topic, form = '' } =
    /^(?<topic>.+?) (?:(?:as|in|into|to) |(?=an? ))(?<form>.+)$/i.exec(name)?.groups ?? {};
  const style = form ? readStyle(form) : undefined;
  const what = style && topic ? topic : name;
  const isWanted = readWanted(what);
  const choose = readPlaces(what) ?? (isWanted && ((lines: TextLine[]) => lines.filter(isWanted)));
  if (!choose) return undefined;
  return (html) => {
    let isThere = false;
    const rest = chooseLines(html, (lines) => {
      const kept = choose(lines);
      isThere = kept.length > 0;
      return isThere ? kept : lines;
    });
    return isThere && style ? style(rest) : rest;
  };
}

function readOmission(text: string, texts: string[]): Edit | undefined {
  const { name } = LEAVES_OUT.map((order) => order.exec(text)?.groups).find(Boolean) ?? {};
  if (!name) {
    // "Her name shouldn't appear"
    const { excluded, wanted } = readRequest(text);
    const topic = excluded.length > 0 && isFormal(wanted) ? readTopic(excluded.join(' and ')) : undefined;
    return topic && ((html) => leaveOutTopic(html, topic));
  }
  const rest = ALL_BUT.exec(name)?.groups?.name;
  if (rest) return keepOnly(rest);
  const places = readPlaces(name);
  if (places)
    return (html) =>
      chooseLines(html, (lines) => {
        const gone = new Set(places(lines));
        return lines.filter((line) => !gone.has(line));
      });
  // "Remove the salary" means what is said of it, and "remove Dan" the name.
  const [, isWord, words = name] = /^(the words? )(.+)$/i.exec(name) ?? [];
  const isName = !isWord && /^\p{Lu}/u.test(name) && !isTopic(name);
  const removal: Edit = (html) => replaceText(html, unquote(words), isName ? '…' : '');
  const isThere = () => !areSame(texts.map(removal), texts);
  if (isWord || QUOTED.test(name) || (isName && isThere())) return removal;
  const left = readTopic(name);
  if (left) return (html) => leaveOutTopic(html, left);
  return isThere() ? removal : undefined;
}

/** "Add that he has a car", "Add a line: has a car". What "that" alone means isn't known. */
const ADDS =
  /^(?:add|include|mention|note|put in|write)(?: (?:an?|another|one)(?: (?:last|new))? (?:bullet|line|note|point|sentence))?(?: saying(?= ))?(?: that (?!(?:as|at|in|into|on|to|too)\b)|: ?|(?<=saying) | (?=["“][^"“”]+["”]$))(?<given>\S+ .+)$/i;

const GOODBYE =
  /^(?:(?:all|best|kind|many|warm|with)(?:est)?\b.{0,20}\b(?:regards|thanks|wishes)|best|cheers|sincerely|thanks|yours)\b.{0,30}$/i;

/** A given sentence, as it is, behind what stands there: above a goodbye, and in the list unless that quotes somebody. */
function readAddition(part: string): Edit | undefined {
  const given = unquote(ADDS.exec(part)?.groups?.given ?? '');
  if (!given) return undefined;
  const sentence = escapeHtml(`${capitalizeFirstLetter(given)}${/[.!?]$/.test(given) ? '' : '.'}`);
  return (html) => {
    const blocks = blocksOf(parseHtml(html));
    const goodbye = blocks.findLastIndex((block) => GOODBYE.test(plainText([block])));
    const before = goodbye < 0 ? blocks : blocks.slice(0, goodbye);
    const last = before.at(-1);
    const text = toHtml(before);
    const isList = last && /^[ou]l$/.test(last.name) && !isQuote({ text: plainText([last]) });
    const added = isList
      ? text.replace(/<\/[ou]l>$/, (end) => `<li><p>${sentence}</p></li>${end}`)
      : `${text}<p>${sentence}</p>`;
    return added + toHtml(blocks.slice(before.length));
  };
}

const [TO_TOP, TO_END] = ['first|top|start|beginning|front', 'last|bottom|end'];
const MOVES = [
  `^(?:(?:bring|get|have|list|mention|move|place|put|show) )?(?<name>.+?) (?:(?:comes|goes|(?:must|should) (?:be|come|go)) )?(?:(?:at|to|up to) )?(?:the )?(?:very )?(?:(?<top>${TO_TOP})|${TO_END})$`,
  '^(?:(?<top>begin|lead|open|start)|close|end|finish) (?:off )?with (?<name>.+)$',
].map((words) => new RegExp(words, 'i'));

const WHAT_MATTERS =
  /^(?:(?:the|what|is|matters|most|important|main|key|best|thing|things|points|stuff) ?)+$/i;

function readMove(text: string): Edit | undefined {
  const { name = '', top } = MOVES.map((order) => order.exec(text)?.groups).find(Boolean) ?? {};
  if (top && WHAT_MATTERS.test(name))
    return (html) => orderLines(html, (lines) => weigh(lines).map((worth) => -worth));
  const isWanted = name ? readWanted(name) : undefined;
  return (
    isWanted &&
    ((html) => orderLines(html, (lines) => lines.map((line) => (isWanted(line) === Boolean(top) ? 0 : 1))))
  );
}

/** Words that ask for nothing. */
const [POLITE, THANKS] = [
  /^(?:(?:also|and|(?:can|could) (?:u|you)|hey|hi|just(?= (?:cut|delete|drop|make|move|put|remove|replace|take|turn))|now|ok(?:ay)?|please|then|would you)[, ]+)+(?=\S+ )/i,
  /[, ]+(?:for me|nothing else|please|thanks|thank you|thx)$/i,
];
/** What stands between the parts of an instruction. */
const BETWEEN = /([.;!?]+ |, (?:(?:and|but|then) )?| (?:and|but|then) | (?=(?:minus|with no|without) ))/i;

const readEdit = (part: string, texts: string[]): Edit | undefined =>
  readAddition(part) ??
  readStyle(part) ??
  readOmission(part, texts) ??
  keepOnly(NOTHING_ELSE.exec(part)?.groups?.name ?? '') ??
  readReplacement(part) ??
  readMove(part) ??
  keepOnly(Object.values(ONLY.exec(part)?.groups ?? {}).find(Boolean) ?? '');

/** Whether words may go on with those that are to stand in the text: "Smith" and "Sons", but not "make it shorter". */
const goesOn = (between: string, part: string) => !/^[.;!?]/.test(between) && !/^\p{Ll}[^"”’]*$/u.test(part);

/** All edits of an instruction, with their words. Undefined where any part of it isn't understood. */
function readEdits(order: string, texts: string[]): { part: string; edit: Edit }[] | undefined {
  const strip = (part: string) => part.trim().replace(POLITE, '').replace(THANKS, '');
  const read = (part: string) => readEdit(strip(part), texts);
  const understood: { part: string; edit: Edit }[] = [];
  let open = '';
  let between = '';
  for (const [place, part] of order.split(BETWEEN).entries()) {
    if (place % 2 === 1) {
      between = part;
      continue;
    }
    const whole = open && open + between + part;
    const before = open ? undefined : understood.at(-1);
    const isGiven = before !== undefined && !/^[.;!?]/.test(between) && ADDS.test(strip(before.part));
    // "Add that he has a car and remove the salary" may want one thing or two, but not "he can't start without a visa".
    if (isGiven && between.trim() && read(part)) return undefined;
    const edit = isGiven ? undefined : read(whole || part);
    const last = edit ? undefined : before;
    // "Leave out salary and notice"
    const isMore = last && (!readReplacement(last.part) || goesOn(between, part));
    const joined = isMore ? last.part + between + part : '';
    const more = joined ? read(joined) : undefined;
    if (more) understood.pop();
    if (edit ?? more) understood.push({ part: joined || whole || part, edit: (edit ?? more)! });
    open = (edit ?? more) ? '' : whole || part;
  }
  return open ? undefined : understood;
}

/**
 * Replaces words, adds a given sentence, leaves out and keeps topics, moves them, makes lists and paragraphs, and shortens.
 * Undefined where any part of an instruction asks for something else.
 */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const order = spellOut(prompt)
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/[.!?]+$/, '');
  const edits = order ? readEdits(order, texts) : undefined;
  // "Three bullets, without the salary"
  const [styles = [], others = []] = [true, false].map((isStyle) =>
    edits?.filter(({ part }) => (readStyle(part) !== undefined) === isStyle),
  );
  let changed = texts;
  for (const { edit } of others) {
    const next = changed.map(edit);
    // Whoever wants two things, and gets one, would take both for done.
    if (areSame(next, changed)) return texts;
    changed = next;
  }
  return edits && changed.map((html) => styles.reduce((text, { edit }) => edit(text), html));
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
