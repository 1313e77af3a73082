import { blocksOf, parseHtml, toHtml } from '../../texts/html.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { holdsFact } from '../reading/holds-fact.ts';
import { readRequest } from '../reading/read-request.ts';
import { worthOf } from '../reading/remarks.ts';
import { sortTalk } from '../sorting/read-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { toBullets, toParagraphs } from './restyle.ts';
import { chooseLines, type TextLine } from './text-lines.ts';

/** Change of a text (HTML) that somebody asked for. */
export type Edit = (html: string) => string;

export const isQuote = ({ text }: Pick<TextLine, 'text'>) => text.includes('“');

const SMALL_TALK = subjectAt('Small talk');

/** How much each line matters. What people typed themselves comes before quotes, which stand in the transcript. */
export function weigh(lines: Pick<TextLine, 'text'>[]): number[] {
  return lines.map(({ text }) => {
    const [sorted] = sortTalk([{ line: 0, text }]);
    const onSubject = Math.max(...sorted!.shares.toSpliced(SMALL_TALK, 1));
    return worthOf(sorted!) + onSubject + (isQuote({ text }) ? 0 : 3);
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

/**
 * Leaves half of each paragraph and list, so that a letter keeps its greeting, and more where more of it has facts. Beside quotes,
 * typed words stay whole.
 */
const shorten: Edit = (html) =>
  chooseLines(html, (lines) => {
    const isAnyQuote = lines.some(isQuote);
    return [...Map.groupBy(lines, ({ block }) => block).values()].flatMap((own) => {
      if (isAnyQuote && !own.some(isQuote)) return own;
      const [facts, others] = [true, false].map((isFact) =>
        own.filter(({ text }) => holdsFact(text) === isFact),
      ) as [TextLine[], TextLine[]];
      const room = Math.max(0, Math.ceil(own.length / 2) - facts.length);
      const kept = new Set([...facts, ...bestOf(others, { lines: room })]);
      return own.filter((line) => kept.has(line));
    });
  });

/** Text whose sentences and lists are lists of one kind. */
const toList =
  (kind: 'ol' | 'ul'): Edit =>
  (html) => {
    const nodes = parseHtml(toBullets(html));
    for (const block of blocksOf(nodes)) if (/^[ou]l$/.test(block.name)) block.name = kind;
    return toHtml(nodes);
  };

const LAYOUTS: [RegExp, Edit][] = [
  [/^numbered$/, toList('ol')],
  [/^(?:bullet(?:s|ed|points?)?|list)$/, toList('ul')],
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
export const isFormal = (text: string): boolean => wordsOf(text).every((word) => WORDS_AROUND.has(word));

/** Another form or length, where nothing else is asked for. */
export function readStyle(text: string): Edit | undefined {
  const words = wordsOf(text);
  const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];
  const others = words.filter((word) => !layoutOf(word) && !SHORTER.test(word) && !SIZE.test(word));
  if (!isFormal(others.join(' '))) return undefined;
  // "Turn the list into paragraphs", but "a numbered list"
  const layout = words
    .map((word, place) => (words[place - 1] === 'numbered' ? undefined : layoutOf(word)))
    .findLast(Boolean);
  // "Max 5", but not "one paragraph"
  const count = AT_MOST.test(text) ? findNumbers(text)[0]?.value : undefined;
  const { words: mostWords, lines = count } = readRequest(text).most;
  const most = mostWords === undefined ? { lines } : { words: mostWords };
  const isShorter = words.some((word) => SHORTER.test(word)) || /\b(?:cut|less|too long)\b/i.test(text);
  const isLimited = most.words !== undefined || most.lines !== undefined;
  if (!isLimited && !isShorter) return layout;
  return (html) => {
    // Sentences become bullets before they are counted.
    const text = layout && layout !== toParagraphs ? layout(html) : html;
    const short = isLimited ? chooseLines(text, (all) => bestOf(all, most)) : shorten(text);
    return layout ? layout(short) : short;
  };
}
