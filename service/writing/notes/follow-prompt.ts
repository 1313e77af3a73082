import { type ChildNode, isTag, isText, Text } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { hideNames } from '../reading/hide-names.ts';
import { changeSentences, isVague, type LeftOut, readLeftOut, tellsOfLeft } from '../reading/leave-out.ts';
import { isTopic } from '../reading/left-out-topics.ts';
import { readRequest, spellOut } from '../reading/read-request.ts';
import { worthOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory, sortTalk, toldSubject } from '../sorting/read-talk.ts';
import { namedSubjects, subjectAt } from '../sorting/subjects.ts';
import { toBullets, toParagraphs } from './restyle.ts';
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

type Edit = (html: string) => string;

const SMALL_TALK = subjectAt('Small talk');

/** How much each line matters. What people typed themselves comes before quotes, which stand in the transcript. */
function weigh(lines: Pick<TextLine, 'text'>[]): number[] {
  return lines.map(({ text }) => {
    const [sorted] = sortTalk([{ line: 0, text }]);
    const onSubject = Math.max(...sorted!.shares.toSpliced(SMALL_TALK, 1));
    return worthOf(sorted!) + onSubject + (text.includes('“') ? 0 : 3);
  });
}

/** The lines that matter most, as many as have room, in their own order. */
function bestOf(lines: TextLine[], most: { lines?: number; words?: number }): TextLine[] {
  const worth = weigh(lines);
  let room = most.words ?? Number.POSITIVE_INFINITY;
  const places = [...lines.keys()]
    .sort((a, b) => worth[b]! - worth[a]!)
    .slice(0, most.lines)
    .filter((place, at) => {
      room -= lines[place]!.text.split(/\s+/).length;
      return room >= 0 || at === 0;
    });
  return places.sort((a, b) => a - b).map((place) => lines[place]!);
}

const isQuote = ({ text }: Pick<TextLine, 'text'>) => text.includes('“');

/** Leaves half of each paragraph and list, so that a letter keeps its greeting. Beside quotes, typed words stay whole. */
const shorten: Edit = (html) =>
  chooseLines(html, (lines) => {
    const isAnyQuote = lines.some(isQuote);
    return [...Map.groupBy(lines, ({ block }) => block).values()].flatMap((own) =>
      isAnyQuote && !own.some(isQuote) ? own : bestOf(own, { lines: Math.ceil(own.length / 2) }),
    );
  });

const LAYOUTS: [RegExp, Edit][] = [
  [/^(?:bullet(?:s|ed|points?)?|list)$/, toBullets],
  [/^(?:flowing|paragraphs?|prose|sentences?)$/, toParagraphs],
];
const SHORTER =
  /^(?:brief\w*|concise\w*|condense|crisp\w*|half|halve|short\w*|summari[sz]e|tight\w*|trim\w*)$/;

/** Words that may stand beside those for a style. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `i d like want need would could can you we make turn change convert rewrite write format put give show use have get bring
  cut reduce limit boil break it this that them the a an all everything note notes document whole in into to as of and or by
  for with more most much bit little lot way too long very really just only but no not than longer less fewer at best top key
  main important max maximum most tops up down keep fit point points form one format plain normal proper instead half length
  line lines word words bullet sentence statement statements please now short list again back
  essentials basics gist minimum bare essential these those out text single is be about around roughly enough there here`.split(
    /\s+/,
  ),
);
const SIZE = new RegExp(`^(?:\\d+|${NUMBER_WORD})$`);

const AT_MOST =
  /^(?!.*\bparagraphs?\b).*\b(?:best|down to|enough|limit|max(?:imum)?|more than|most|top|tops|up to)\b/i;

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/** Whether words ask for nothing that a text is about. */
const isFormal = (text: string): boolean => wordsOf(text).every((word) => WORDS_AROUND.has(word));

/** Another form or length, where nothing else is asked for. */
function readStyle(text: string): Edit | undefined {
  const words = wordsOf(text);
  const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];
  const others = words.filter((word) => !layoutOf(word) && !SHORTER.test(word) && !SIZE.test(word));
  if (!isFormal(others.join(' '))) return undefined;
  // "Turn the list into paragraphs"
  const layout = words.map(layoutOf).findLast(Boolean);
  // "Max 5", but not "one paragraph"
  const count = AT_MOST.test(text) ? findNumbers(text)[0]?.value : undefined;
  const { words: mostWords, lines = count } = readRequest(text).most;
  const most = mostWords === undefined ? { lines } : { words: mostWords };
  const isShorter = words.some((word) => SHORTER.test(word)) || /\b(?:cut|less|too long)\b/i.test(text);
  const isLimited = most.words !== undefined || most.lines !== undefined;
  if (!isLimited && !isShorter) return layout;
  return (html) => {
    // Sentences become bullets before they are counted.
    const text = layout === toBullets ? toBullets(html) : html;
    const short = isLimited ? chooseLines(text, (all) => bestOf(all, most)) : shorten(text);
    return layout ? layout(short) : short;
  };
}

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
  return before && after && !isAll ? (html) => replaceText(html, unquote(before), unquote(after)) : undefined;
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

/** Words around the name of a topic: "the bit about his health", "what she said on pay". */
const AROUND_NAME = new RegExp(
  `^(?:(?:anybody|anyone|him|them|the client) )?(?:(?:the|any|all|every|everything|anything|whatever|what|his|her|their|whole|entire) )*(?:(?:bits?|info|information|mentions?|paragraph|parts?|remarks?|section|stuff|talk|thing|${UNIT})(?: that| which)? )?(?:(?:he|she|they|we|i|was|is|['’]s|has|have|had|said|says|to do|do) )*(?:about|concern(?:s|ing)|of|on|regarding|mention(?:s|ing)|relat(?:es|ed|ing) to|with) `,
  'i',
);

/** Least probability with which words stand for a subject that they don't name. */
const CLEARLY = 0.9;

/** What a name stands for in a text. Undefined where that isn't certain. */
function readTopic(name: string): LeftOut | undefined {
  const { excluded: names, wanted } = readRequest(`Leave out ${name}`);
  const left = readLeftOut(names);
  for (const one of names) {
    const isUnknown = left.unknown.includes(one);
    if (isUnknown && isVague(one)) return undefined;
    const [word, ...others] = tellingWords(one);
    // "Boss", and "holidays", which are also meant where only that word tells of them.
    if (word && others.length === 0 && !left.isAnonymous) left.things.add(word);
    else if (isUnknown) {
      // "What she can do"
      const clear = readCategory(one).subjects.flatMap((chance, subject) =>
        chance > CLEARLY ? [subject] : [],
      );
      if (clear.length !== 1) return undefined;
      left.subjects.add(clear[0]!);
    }
  }
  const isAny = left.isAnonymous || left.subjects.size + left.said.length + left.things.size > 0;
  return isAny && !/\p{L}/u.test(wanted) ? left : undefined;
}

/** Whether a heading such as "Salary" says that all below it is on a topic. "Salary and notice" doesn't. */
const isHeadingOf = ({ subjects, said, things }: LeftOut, heading: string): boolean =>
  [...namedSubjects(heading)].some((subject) => subjects.has(subject)) ||
  (!/,|&|\/|\band\b/i.test(heading) &&
    (said.some((words) => words.test(heading)) ||
      [...tellingWords(heading)].some((word) => things.has(word))));

/** Tells which lines are on a topic that is to stay or to move. What belongs to it counts, too. */
function readWanted(name: string): ((line: Pick<TextLine, 'text' | 'lead'>) => boolean) | undefined {
  const topic = name.replace(AROUND_NAME, '');
  const left = readTopic(topic);
  if (!left || left.isAnonymous) return undefined;
  const subjects = new Set([...left.subjects, ...(isTopic(topic) ? askedSubjects(topic) : [])]);
  return ({ text, lead }) => isHeadingOf(left, lead) || tellsOfLeft({ ...left, subjects }, text);
}

/** Share of a subject with which words go with it. */
const LEAST_SHARE = 0.35;
const isOn = (left: LeftOut, text: string): boolean => tellsOfLeft(left, text, LEAST_SHARE);

/** What is left of a sentence without its parts on a topic. Quoted words are left out as a whole, since nobody said half of them. */
function withoutParts(words: ChildNode[], left: LeftOut): ChildNode[] {
  const text = plainText(words);
  if (!isOn(left, text)) return words;
  const [only, ...others] = words;
  if (!only || !isText(only) || others.length > 0 || /[“”"]/.test(text)) return [];
  const parts = text.split(/[,;]\s+(?:(?:and|but) )?|\s+and\s+|\s+but\s+(?=\S+ \S)/i);
  // "Earns 62k, 70 would be nice"
  const isMore = (part: string) => findAmounts(part).length > 0 && toldSubject(part) === undefined;
  const kept = parts.filter((part) => !isOn(left, part) && !isMore(part));
  if (kept.length === 0) return [];
  const rest = kept.join(', ').replace(/[.!?]$/, '');
  return [new Text(rest.charAt(0).toUpperCase() + rest.slice(1) + (/[.!?]$/.exec(text)?.[0] ?? ''))];
}

function leaveOutTopic(html: string, left: LeftOut): string {
  if (left.isAnonymous) {
    const note = { ...EMPTY_CATEGORY, $id: '', name: '', manualNote: null, combinedNote: html };
    const [hidden] = hideNames({ meetingNotes: [note], speechData: null, teamNames: [] }).meetingNotes;
    return hidden!.combinedNote ?? '';
  }
  let isUnderTopic = false;
  const strip = (text: string) =>
    changeSentences(text, (words, { name }) => {
      if (/^h\d$/.test(name)) isUnderTopic = isHeadingOf(left, plainText(words));
      return isUnderTopic ? [] : withoutParts(words, left);
    });
  const rest = chooseLines(html, (lines) => lines.filter(({ nodes }) => plainText(strip(toHtml(nodes)))));
  return strip(rest);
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
  /^(?:(?:(?:i|we) (?:only|just) (?:need|want)|(?:(?:just|only) )?(?:keep|leave|show|give me|limit (?:it|this) to|reduce (?:it|this) to|stick to) (?:just|only|nothing but)|(?:just|only) (?:keep|leave|show)|just|nothing but|only|limit (?:it|this) to|reduce (?:it|this) to|stick to) (?<name>.+?)|keep (?<kept>.+?),? (?:and )?(?:delete|drop|lose|remove|skip) (?:all )?(?:the |everything )?(?:else|others?|rest)|(?<alone>.+) only)$/i;

/** What alone is to stay. Where nothing is found of it, all does. */
function keepOnly(name: string): Edit | undefined {
  const places = readPlaces(name);
  if (places) return (html) => chooseLines(html, places);
  const isWanted = readWanted(name);
  if (!isWanted) return undefined;
  return (html) =>
    chooseLines(html, (lines) => {
      const kept = lines.filter(isWanted);
      return kept.length > 0 ? kept : lines;
    });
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
  const left = readTopic(name.replace(AROUND_NAME, ''));
  if (left) return (html) => leaveOutTopic(html, left);
  return isThere() ? removal : undefined;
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
  /[, ]+(?:for me|please|thanks|thank you|thx)$/i,
];
/** What stands between the parts of an instruction. */
const BETWEEN = /([.;!?]+ |, (?:(?:and|but|then) )?| (?:and|but|then) | (?=(?:minus|with no|without) ))/i;

const readEdit = (part: string, texts: string[]): Edit | undefined =>
  readStyle(part) ??
  readReplacement(part) ??
  readOmission(part, texts) ??
  readMove(part) ??
  keepOnly(Object.values(ONLY.exec(part)?.groups ?? {}).find(Boolean) ?? '');

/** Whether words may go on with those that are to stand in the text: "Smith" and "Sons", but not "make it shorter". */
const goesOn = (between: string, part: string) => !/^[.;!?]/.test(between) && !/^\p{Ll}[^"”’]*$/u.test(part);

/** All edits of an instruction, in the order in which they are made. Undefined where any part of it isn't understood. */
function readEdits(order: string, texts: string[]): Edit[] | undefined {
  const read = (part: string) => readEdit(part.trim().replace(POLITE, '').replace(THANKS, ''), texts);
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
    // "Change Thursday to Friday and ten to eleven"
    const another = before && readReplacement(before.part) && readReplacement(`change ${part}`);
    const edit = read(whole || part) ?? another;
    const last = edit ? undefined : before;
    // "Leave out salary and notice"
    const isMore = last && (!readReplacement(last.part) || goesOn(between, part));
    const joined = isMore ? last.part + between + part : '';
    const more = joined ? read(joined) : undefined;
    if (more) understood.pop();
    if (edit ?? more) understood.push({ part: joined || whole || part, edit: (edit ?? more)! });
    open = (edit ?? more) ? '' : whole || part;
  }
  if (open || understood.length === 0) return undefined;
  // "Three bullets, without the salary"
  const isLast = ({ part }: { part: string }) => Number(readStyle(part) !== undefined);
  return understood.sort((one, other) => isLast(one) - isLast(other)).map(({ edit }) => edit);
}

/**
 * Replaces words, leaves out and keeps topics, moves them, makes lists and paragraphs, and shortens. Undefined where any part of an
 * instruction asks for something else.
 */
export function followPrompt(texts: string[], prompt: string): string[] | undefined {
  const order = spellOut(prompt)
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/[.!?]+$/, '');
  const edits = readEdits(order, texts);
  return edits && texts.map((html) => edits.reduce((text, edit) => edit(text), html));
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
