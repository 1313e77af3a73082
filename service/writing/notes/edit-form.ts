import { blocksOf, parseHtml } from '../../texts/html.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';
import { readRequest } from '../reading/read-request.ts';
import { lengthOf } from '../reading/remarks.ts';
import { chooseMost, isQuote, weigh } from './best-lines.ts';
import { leadsOn, toBullets, toParagraphs } from './restyle.ts';
import { chooseLines, partGoodbye } from './text-lines.ts';

/** Change of a text (HTML) that somebody asked for. Undefined where it can't be done. */
export type Edit = (html: string) => string | undefined;
type Form = (html: string) => string;

/** Name within a sentence, or one such as "SAP" anywhere. */
const NAME = /(?<=[\p{Ll}\p{N}][,;]? )(?!I\b)\p{Lu}|\p{Lu}{2}/u;

/** Whether words have what nobody can guess: an amount, a time, any other number, or a name. */
const holdsFact = (text: string): boolean =>
  NAME.test(text) || findNumbers(text).some(({ value }) => value !== 1) || findTimes(text).length > 0;

/**
 * Leaves half of each paragraph and list, so that a letter keeps its greeting, and more where more of it has facts. Beside quotes,
 * typed words stay whole.
 */
const halve: Parameters<typeof chooseLines>[1] = (lines) => {
  const isAnyQuote = lines.some(isQuote);
  return [...Map.groupBy(weigh(lines), ({ block }) => block).values()].flatMap((own) => {
    if (isAnyQuote && !own.some(isQuote)) return own;
    const facts = own.filter(({ text }) => holdsFact(text));
    const others = own.filter(({ text }) => !holdsFact(text));
    const room = Math.max(0, Math.ceil(own.length / 2) - facts.length);
    return [...facts, ...chooseMost(others, { lines: room })];
  });
};

const toNumbers: Form = (html) => toBullets(html).replace(/(?<=<\/?)ul\b/g, 'ol');

/** All in one paragraph, but for what leads to it, such as a greeting. Undefined where headings part it. */
const toOneParagraph: Edit = (html) => {
  const whole = toParagraphs(toBullets(html));
  const texts = blocksOf(parseHtml(whole)).filter((block) => !/^h\d$/.test(block.name) && !leadsOn(block));
  return texts.length === 1 ? whole : undefined;
};
const ONE_PARAGRAPH = /\b(?:1|one|single) (?=paragraph\b)/i;

const LAYOUTS: [RegExp, Form][] = [
  [/^(?:bullet(?:s|ed|points?)?|list)$/, toBullets],
  [/^(?:paragraphs?|prose|sentences?)$/, toParagraphs],
];
const SHORTER = /^(?:brief\w*|compact|concise|condense|half|halve|short\w*|succinct|summari[sz]e|trim)$/;
/** "Shorter sentences" are other ones, not fewer. */
const EACH_SHORTER =
  /\bshort(?:er)? (?:lines|paragraphs|sentences|words)\b|\b(?:bullets|lines|paragraphs|points|sentences|words) (?:\w+ )?shorter\b/i;

/** Words that may stand beside those for a form. Any other asks for something that these rules can't do. */
const WORDS_AROUND = new Set(
  `a all also and are as at be best bit bullet but can change convert could cut d document down email everything form format give have i in instead
  into is it just key letter limit line lines main make max maximum me most note notes now numbered ok only please point points put replace
  rewrite s show text than that the them these this to too turn use want whole with word words would write you`.split(
    /\s+/,
  ),
);
const SIZE = new RegExp(`^(?:\\d+|${NUMBER_WORD})$`);

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];
const layoutOf = (word: string) => LAYOUTS.find(([name]) => name.test(word))?.[1];

/** Whether words ask for nothing that a text is about. */
export const isFormal = (text: string): boolean =>
  wordsOf(text).every(
    (word) => WORDS_AROUND.has(word) || layoutOf(word) || SHORTER.test(word) || SIZE.test(word),
  );

/** Another form or length. Undefined where none is asked for, or something else as well. */
export function readForm(whole: string): Edit | undefined {
  const order = whole
    .replace(/\b(?:no|not) (?:longer|more) than\b/i, 'at most')
    // "More concise", but not "more bullets"
    .replace(/\bmore (?=(?:brief|compact|concise|succinct)\b)/i, '')
    .replace(ONE_PARAGRAPH, '');
  const words = wordsOf(order);
  const { most, needsModel } = readRequest(order);
  const isLimited = most.words !== undefined || most.lines !== undefined;
  // "Two paragraphs" are no two lines.
  const isCounted = words.some((word) => SIZE.test(word));
  if (!isFormal(order) || needsModel || isCounted !== isLimited) return undefined;
  if (!isLimited && EACH_SHORTER.test(order)) return undefined;
  // "Turn the list into paragraphs"
  const last = words.map(layoutOf).findLast(Boolean);
  const layout = last === toBullets && words.includes('numbered') ? toNumbers : last;
  const isShorter = isLimited || words.some((word) => SHORTER.test(word));
  if (!layout && !isShorter) return undefined;
  const isOne = ONE_PARAGRAPH.test(whole);
  return (html) => {
    const [above, goodbye] = partGoodbye(html);
    // Sentences become bullets before they are counted.
    const text = layout && layout !== toParagraphs ? layout(above) : above;
    let length = 0;
    const choose: typeof halve = (lines) => {
      const chosen = isLimited ? chooseMost(weigh(lines), most) : halve(lines);
      length = lengthOf(chosen);
      return chosen;
    };
    const rest = isShorter ? chooseLines(text, choose) : text;
    // Of a line that is longer by itself, nobody knows what matters.
    if (most.words !== undefined && length > most.words) return undefined;
    const laidOut = isOne ? toOneParagraph(rest) : (layout?.(rest) ?? rest);
    return laidOut === undefined ? undefined : laidOut + goodbye;
  };
}
