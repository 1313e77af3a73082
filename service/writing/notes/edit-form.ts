import { blocksOf, parseHtml } from '../../texts/html.ts';
import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';
import { readRequest } from '../reading/read-request.ts';
import { lengthOf } from '../reading/remarks.ts';
import { isChat } from '../sorting/sort-talk.ts';
import { chooseMost, weigh } from './best-lines.ts';
import { leadsOn, toBullets, toParagraphs } from './restyle.ts';
import { chooseLines, partGoodbye } from './text-lines.ts';

/** Change of a text (HTML) that somebody asked for. Undefined where it can't be done. */
export type Edit = (html: string) => string | undefined;

/** Whether a text has what nobody can guess: a name within a sentence, or one such as "SAP", an amount or a time. */
export const holdsFact = (text: string): boolean =>
  /(?<=[\p{Ll}\p{N}][,;]? )(?!I\b)\p{Lu}|\p{Lu}{2}/u.test(text) ||
  findNumbers(text).length + findTimes(text).length > 0;

/** All in one paragraph, but for what leads to it, such as a greeting. Undefined where headings part it. */
const toOneParagraph: Edit = (html) => {
  const whole = toParagraphs(toBullets(html));
  const texts = blocksOf(parseHtml(whole)).filter((block) => !/^h\d$/.test(block.name) && !leadsOn(block));
  return texts.length === 1 ? whole : undefined;
};

const LAYOUTS: [name: RegExp, Edit][] = [
  [/\b(?:1|one|single) paragraph\b/i, toOneParagraph],
  [/\bnumbered\b/i, (html) => toBullets(html).replace(/(?<=<\/?)ul\b/g, 'ol')],
  [/\b(?:bullet|list)/i, toBullets],
  [/\b(?:paragraph|prose)/i, toParagraphs],
];
const layoutOf = (text: string) => LAYOUTS.find(([name]) => name.test(text))?.[1];
const SHORTER = /\b(?:brief|compact|concise|condense|short|succinct|summari[sz]e|trim)/i;

/** Words of those who want another form or length. Any other asks for something that these rules can't do. */
const FORMAL = new Set(
  `a all also and are as at be best bit brief briefer briefly bullet bulleted bulletpoints bullets but can change compact concise condense convert
  could cut d document down email everything form format give have i in instead into is it just key letter limit list main make max
  maximum me most note notes now numbered ok only paragraph paragraphs please point points prose put replace rewrite s short shorten
  shorter show single succinct summarise summarize text than that the them these this to too trim turn use want whole with would write
  you`.split(/\s+/),
);
/** Words that ask for a number of lines or words, or else for shorter ones, which are others. */
const COUNTS = new RegExp(`^(?:\\d+|${NUMBER_WORD}|lines?|sentences?|words?)$`);

const wordsOf = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/** Whether words ask for nothing that a text is about. */
export const isFormal = (text: string): boolean =>
  wordsOf(text).every((word) => FORMAL.has(word) || COUNTS.test(word));

/** Another form or length. Undefined where none is asked for, or something else as well. */
export function readForm(whole: string): Edit | undefined {
  const order = whole
    .replace(/\b(?:no|not) (?:longer|more) than\b/i, 'at most')
    // "More concise", but not "more bullets"
    .replace(/\bmore (?=(?:brief|compact|concise|succinct)\b)/i, '');
  const { most, needsModel } = readRequest(order);
  if (!isFormal(order) || needsModel) return undefined;
  const isLimited = most.words !== undefined || most.lines !== undefined;
  // "Turn the list into paragraphs"
  const layout = order
    .split(/\b(?:as|in|into|to|with)\b/i)
    .map(layoutOf)
    .findLast(Boolean);
  // "Two paragraphs" are no two lines.
  if (!isLimited && layout !== toOneParagraph && wordsOf(order).some((word) => COUNTS.test(word)))
    return undefined;
  const isShorter = isLimited || SHORTER.test(order);
  if (!layout && !isShorter) return undefined;
  return (html) => {
    const [above, goodbye] = partGoodbye(html);
    // A letter is more than its list.
    if (goodbye && isLimited && layout === toBullets) return undefined;
    let length = 0;
    const choose: Parameters<typeof chooseLines>[1] = (all) => {
      const lines = weigh(all);
      const telling = lines.filter((line) => !isChat(line) || holdsFact(line.text));
      const chosen = isLimited ? chooseMost(lines, most) : telling;
      length = lengthOf(chosen);
      return chosen;
    };
    const rest = isShorter ? chooseLines(above, choose) : above;
    // Of a line that is longer by itself, nobody knows what matters.
    if (most.words !== undefined && length > most.words) return undefined;
    const laidOut = layout ? layout(rest) : rest;
    return laidOut === undefined ? undefined : laidOut + goodbye;
  };
}
