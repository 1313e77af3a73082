import { type ChildNode, type Element, isTag, Text } from 'domhandler';
import { BULLETS, type NoteStyle, PARAGRAPH } from '../../../src/meeting-types/note-category.ts';
import { hasText } from '../../../src/ui/text.ts';
import { askForHtml, unlessRefused } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asList, blocksOf, parseHtml, plainText, sentencesOf, toHtml } from '../../texts/html.ts';
import { keepsTyped } from './keeps-typed.ts';

export const isList = ({ name }: Element) => name === 'ul' || name === 'ol';

/** Whether words such as "What was said:" or "Dear Ada," lead to what stands below them. */
export const leadsOn = (block: Element) => /[:,]$/.test(plainText([block]));

/** Entries of a list and of the lists within it. */
const entriesOf = (list: Element): ChildNode[][] =>
  list.children
    .filter(isTag)
    .flatMap(({ children }) => blocksOf(children))
    .flatMap((block) => {
      if (isList(block)) return entriesOf(block);
      return [/^(?:p|h\d)$/.test(block.name) ? block.children : [new Text(plainText([block]))]];
    })
    .filter((words) => plainText(words));

export function toBullets(html: string): string {
  const bullets = blocksOf(parseHtml(html)).map((block) => {
    if (block.name !== 'p' || leadsOn(block)) return toHtml(block);
    const sentences = sentencesOf(block.children).map((words) =>
      toHtml(words).replace(/^(?:<br>|\s)+|\s+$/g, ''),
    );
    return sentences.length > 0 ? asList(sentences) : '';
  });
  return bullets.join('').replaceAll('</ul><ul>', '');
}

function endSentence(words: ChildNode[]): string {
  const html = toHtml(words).trim();
  return /[.!?:]["”]?$/.test(plainText(words)) ? html : `${html}.`;
}

export function toParagraphs(html: string): string {
  return blocksOf(parseHtml(html))
    .map((block) => {
      if (!isList(block)) return toHtml(block);
      const entries = entriesOf(block);
      // Quotes of a talk don't go on with each other.
      const areQuotes = plainText([block]).includes('“');
      const paragraphs = areQuotes ? entries.map(toHtml) : [entries.map(endSentence).join(' ')];
      return paragraphs.map((words) => `<p>${words}</p>`).join('');
    })
    .join('');
}

/** How quotes are joined in a style, how a written text gets it, and the words that tell a model of it. */
interface Style {
  join: (lines: string[]) => string;
  give: (html: string) => string;
  words: string;
}

const STYLES: Record<NoteStyle, Style> = {
  [BULLETS]: { join: asList, give: toBullets, words: 'Write short bullet points.' },
  [PARAGRAPH]: {
    join: (lines) => lines.map((line) => `<p>${line}</p>`).join(''),
    give: toParagraphs,
    words: 'Write whole sentences in paragraphs, no lists.',
  },
};

const styleOf = (detailLevel: number): Style | undefined => STYLES[detailLevel as NoteStyle];

/** Text in the style of a detail level. Levels without a style leave it as it is. */
export const inStyle = (html: string, detailLevel: number): string =>
  styleOf(detailLevel)?.give(html) ?? html;

/** Quotes in the style of a detail level. Levels without a style make a list of them. */
export const joinInStyle = (lines: string[], detailLevel: number): string =>
  (styleOf(detailLevel) ?? STYLES[BULLETS]).join(lines);

/** Words that tell a model of a style. */
export const styleWords = (detailLevel: number): string => styleOf(detailLevel)?.words ?? '';

/** Limit for the model, as nobody waits longer for what the rules do at once. */
const LONGEST_WAIT_MS = 20_000;

/** Gives a note another style and keeps its content. When no model answers soon, the rules do it. */
export async function restyle(models: Models, html: string, detailLevel: number): Promise<string> {
  const style = styleWords(detailLevel);
  if (!models.settings.languageModel || !style || !hasText(html)) return inStyle(html, detailLevel);
  const task = `Give the recruiter's note in <note> another form. ${style} Keep every fact, name and number.`;
  const deadline = Math.min(models.deadline ?? Number.POSITIVE_INFINITY, Date.now() + LONGEST_WAIT_MS);
  const asked = askForHtml({ ...models, deadline }, task, { note: html }, { before: html });
  const styled = await unlessRefused(asked, () => '', { isAwaited: true });
  return styled && keepsTyped(plainText(styled), plainText(html)) ? styled : inStyle(html, detailLevel);
}
