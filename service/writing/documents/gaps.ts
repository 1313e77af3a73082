import { cleanText } from '../../models/clean-text.ts';
import { isNothing } from '../../models/take-answer.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';

/** Paragraph that holds nothing but a bracket, so that what is written there may have paragraphs and lists of its own. */
const PARAGRAPH = '<p>\\s*\\[((?:<(?!/?p\\b)[^<>]*>|[^[\\]<])*)\\]\\s*</p>';

const promptOf = (html: string) => plainText(html).replace(/\s+/g, ' ').trim();

/** What the brackets of a template ask for, each once. */
export const promptsIn = (template: string): string[] => [
  ...new Set(
    [...template.matchAll(TAG_OR_BRACKET)]
      .map(([, prompt]) => promptOf(prompt ?? ''))
      .filter((prompt) => /\p{L}/u.test(prompt)),
  ),
];

/** Last entry in the list of gaps. Models that tell of their texts do it there, and not in what somebody is sent. */
const REMARKS = 'Your remarks on these texts';

export const listGaps = (prompts: string[]): string =>
  [...prompts, REMARKS].map((prompt, index) => `${index + 1}. ${prompt}`).join('\n');

/** What a model has written for a gap. Where that may be more than its text, the gap stays for a person. */
interface GapText {
  /** For a gap within a line. */
  line?: string;
  /** For a gap that is a paragraph of its own. */
  whole?: string;
}

/** Words on the task, on its material or on what that lacks. */
const ON_TASK =
  /\b(?:transcripts?|placeholders?|typed words)\b|\b(?:above|given|provided|the|these|this) (?:answers?|gaps?|material|notes|template|texts?)\b|\bhopes? (?:it|that|these|this) helps?\b|^\W*note:|\b(?:never|not|n['’]t|nothing) (?:\w+ )?(?:disclosed|discussed|mentioned|specified|stated)\b|\bcan(?: ?not|['’]t) (?:answer|assist|determine|help|provide)\b|\((?:as|based|from|not|per)\b|\([^()]*\bI\b|\bas an AI\b|\b(?:no|that|the|this) information\b|^\W*(?:missing|to be \w+ed|unclear|unknown|unsure|your name)\b|\bthe recruiter\b|\bI (?:did|do)(?: not|n['’]t) have\b|\[| \| /im;

/** Gaps that ask for more than one paragraph. In others, a second one is most often a remark on the first. */
const ASKS_FOR_MORE = /\b(?:e-?mail|letter|message|paragraphs|text)\b/i;

const IS_ITEM = /^(?:\s+\S|[-*•] |\d+[.)] )/;

/** Whether a text is one line, with no more than a list below it. */
const isOne = (text: string) =>
  text.split('\n').every((line, at) => at === 0 || !line.trim() || IS_ITEM.test(line));

/** Text for a gap. `isEnded` tells whether something else follows, so that nobody's remarks stand at its end. */
function readText(prompt: string, written: string, isEnded: boolean): GapText {
  const text = written.trim().replace(/^["“]([^"“”]*)["”]$/, '$1');
  const whole = text.split('**').length % 2 === 0 ? text.replaceAll('**', '') : text;
  const [line = ''] = whole.split(/\n\s*\n/);
  const isSure = (words: string) => !isNothing(words) && !ON_TASK.test(words);
  const isNamed = withoutFirstSigns(line).toLowerCase().startsWith(prompt.toLowerCase());
  return {
    line: isSure(line) && isOne(line) && !isNamed ? line : undefined,
    whole: isSure(whole) && (isOne(whole) || (isEnded && ASKS_FOR_MORE.test(prompt))) ? whole : undefined,
  };
}

/** Number of a gap at the beginning of a line, where lists within a text are set in. */
const NUMBER = /^(?:[[(](\d+)[\])][.:]?|(\d+)(?:[.):]| \|))(?:\s+|$)/;

/** Line without the marks of Markdown around its words and its number. */
const bareLine = (line: string) =>
  line
    .replace(/\*\*|__|`/g, '')
    .replace(/^#+ |^\| *| *\|\s*$/g, '')
    .replace(/^(?:answer|gap) (\d+)\b(?:[.:)]| [-–—])?/i, '$1.');

const withoutFirstSigns = (text: string) => text.replace(/^[^\p{L}\p{N}]+/u, '');

/** Text behind the name of its gap, as many models repeat it, in whatever marks: "First name: Ada", "[First name] Ada". */
function behindName(words: string, name: string): string | undefined {
  const own = withoutFirstSigns(words);
  if (!own.toLowerCase().startsWith(name.toLowerCase())) return undefined;
  const [, end = '', sign = '', text = ''] =
    /^(["'”’*_)\]]*)\s*((?:[:=|→–—]["'”’*_)]*|-(?= ))?)\s*(.*)$/.exec(own.slice(name.length)) ?? [];
  return sign || end.includes(']') || !text ? text : undefined;
}

/** Text behind the first words of its gap's name: "Next steps: …" for "Next steps in short". */
function behindShortName(words: string, name: string): string {
  const [label = '', short = ''] = /^([^:]+):\s*/.exec(words) ?? [];
  return short && name.toLowerCase().startsWith(`${short.toLowerCase()} `)
    ? words.slice(label.length)
    : words;
}

/** Texts for prompts out of a list. What stands below a number or name without another one belongs to it. */
function readList(text: string, prompts: string[]): Map<string, GapText> {
  const names = [...prompts, REMARKS];
  const found: { name: string; text: string }[] = [];
  let isNumbered: boolean | undefined;
  // Some models write all in one line.
  const lines = (text.includes('\n') ? text : text.replace(/ (?=\d+[.)] )/g, '\n')).split('\n');
  for (const line of lines.filter((line) => !/^\|[\s|:-]+$/.test(line))) {
    const bare = bareLine(line);
    const [mark = '', inBrackets, number] = NUMBER.exec(bare) ?? [];
    const words = bare.slice(mark.length);
    const numbered = names[Number(inBrackets ?? number) - 1];
    const named = names.find((one) => behindName(words, one) !== undefined);
    // The first one shows which of them begin a text. The others stand within one, as in a list of steps.
    if (numbered || named) isNumbered ??= numbered !== undefined;
    const name = (isNumbered ? numbered : named) ?? (named === REMARKS ? named : undefined);
    if (name) found.push({ name, text: behindName(words, name) ?? behindShortName(words, name) });
    else if (found.length > 0) found.at(-1)!.text += `\n${line}`;
    // A letter that has a list is none itself.
    else if (/[\p{L}\p{N}]/u.test(line) && !/\||:\W*$/.test(line)) return new Map();
  }
  // Of two texts for one gap, one belongs to a list within the text before it.
  const byName = Map.groupBy(found, ({ name }) => name);
  const isOnce = (one?: { name: string }) => !one || byName.get(one.name)!.length === 1;
  return new Map(
    found.flatMap((one, at) => {
      const next = found[at + 1];
      return one.name !== REMARKS && isOnce(one) && isOnce(next)
        ? [[one.name, readText(one.name, one.text, next !== undefined)]]
        : [];
    }),
  );
}

/** Texts for gaps out of a whole document, as some models write it: what stands there between the words around them. */
function readDocument(text: string, template: string): Map<string, GapText> {
  const written = (/^\s*</.test(text) ? plainText(text) : text.replace(/\*\*|^#+ /gm, '')).replace(
    /^[-*] /gm,
    '• ',
  );
  const [first = '', ...parts] = plainText(template).split(/\[([^[\]]*)\]/);
  const found = new Map<string, GapText>();
  const find = (words: string, from: number) => {
    const signs = words.replace(/[^\p{L}\p{N}\s]/gu, '\\$&');
    const pattern = new RegExp(
      signs.replace(/\s+/g, (space) => (space === ' ' ? '\\s+' : '\\s*\\n\\s*')),
      'gi',
    );
    pattern.lastIndex = from;
    return pattern.exec(written);
  };
  const start = find(first, 0);
  if (!/\p{L}/u.test(first) || start?.index !== 0) return found;
  let from = start[0].length;
  for (let place = 0; place < parts.length; place += 2) {
    const [prompt = '', after = ''] = parts.slice(place, place + 2);
    const isLast = place + 2 >= parts.length && !/\p{L}/u.test(after);
    const end = isLast ? undefined : find(after, from);
    if (end === null) return new Map();
    found.set(prompt, readText(prompt, written.slice(from, end?.index), !isLast));
    from = end ? end.index + end[0].length : written.length;
  }
  return found;
}

/** Texts for the gaps of a template out of what a model has written for them. */
export function readGaps(text: string, template: string): Map<string, GapText> {
  const prompts = promptsIn(template);
  const [only = '', ...others] = prompts;
  const isOnlyList = others.length === 0 && /^2[.)] (?!\W*(?:$|your remarks|remarks|none|n\/a))/im.test(text);
  if (isOnlyList) return new Map([[only, { whole: readText(only, text, false).whole }]]);
  const inDocument = readDocument(text, template);
  if (inDocument.size > 0) return inDocument;
  const inList = readList(text, prompts);
  return inList.size > 0 || others.length > 0 ? inList : new Map([[only, readText(only, text, false)]]);
}

/** Longest text beside a gap that a model may repeat, in characters with markup. */
const LONGEST_BESIDE = 200;

const BLOCK_OR_BRACKET = /<\/?(?:h\d|li|p|t[dr])\b[^<>]*>|[[\]]/;

/** Sentence that stands by itself, and in no other. */
const IS_SENTENCE = /^(?:(?:He|I|It|No|She|The|There|They|This|We|You)\b|.*[.!?]$)/s;

/** Words for a gap within a line, without those that stand beside it already: "Dear Ada," in "Dear [First name],". */
function fitIn(words: string, template: string, start: number, end: number): string {
  const bare = (html = '') => plainText(html).replace(/\s+/g, ' ').trim();
  const before = bare(
    template
      .slice(Math.max(0, start - LONGEST_BESIDE), start)
      .split(BLOCK_OR_BRACKET)
      .at(-1),
  );
  const after = bare(template.slice(end, end + LONGEST_BESIDE).split(BLOCK_OR_BRACKET)[0]);
  const isBeside = (one: string, other: string) =>
    !/[\p{L}\p{N}]{2}/u.test(`${one.slice(-1)}${other.charAt(0)}`);
  let own = words;
  const [first, last] = [before.split(' '), after.split(' ')];
  const repeated = first
    .map((_, at) => first.slice(at).join(' '))
    .find(
      (text) =>
        text && own.toLowerCase().startsWith(text.toLowerCase()) && isBeside(text, own.slice(text.length)),
    );
  own = own.slice(repeated?.length ?? 0).trim();
  const next = last
    .map((_, at) =>
      last
        .slice(0, last.length - at)
        .join(' ')
        .replace(/[.,:;!?]$/, ''),
    )
    .find((text) => /\p{L}/u.test(text) && own.toLowerCase().endsWith(` ${text.toLowerCase()}`));
  own = own.slice(0, own.length - (next?.length ?? 0)).trim();
  const isInSentence = /[^.:!?]$/.test(before);
  // "The salary is open." has no place in "You will earn [Salary] a year".
  if (isInSentence && own.split(' ').length > 2 && IS_SENTENCE.test(own)) return '';
  const isFollowed = /[.,:;!?]/.test(template.charAt(end)) || (isInSentence && after !== '');
  return isFollowed ? own.replace(/[.,:;]$/, '') : own;
}

const PARAGRAPH_OR_GAP = new RegExp(`${PARAGRAPH}|${TAG_OR_BRACKET.source}`, 'g');

/** Template with texts (Markdown or HTML) in the place of its brackets. All else stays as it is, and so do other brackets. */
export const fillGaps = (template: string, texts: ReadonlyMap<string, GapText>): string =>
  template.replace(PARAGRAPH_OR_GAP, (gap, alone?: string, within?: string, at = 0) => {
    const found = texts.get(promptOf(alone ?? within ?? ''));
    const text = alone ? found?.whole : found?.line;
    if (!text) return gap;
    const html = cleanText(text);
    if (alone) return html;
    const words = plainText(html).replace(/\s*\n(?:• )?/g, ' ');
    return escapeHtml(fitIn(words, template, at, at + gap.length)) || gap;
  });
