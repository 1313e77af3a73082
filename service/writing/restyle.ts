import { BULLETS, PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import { hasText } from '../../src/ui/text.ts';
import { askForHtml } from './ask-model.ts';
import { type Block, blocksOf, sentencesOf, TAG } from './html.ts';
import { ModelFailure, type Models } from './model-server.ts';

const isList = ({ tag }: Block) => tag === 'ul' || tag === 'ol';

/** The texts of a list's entries, those of lists within it included. */
const itemsOf = (list: Block): string[] =>
  list.inner
    .split(/<\/?(?:[uo]l|li)\b[^<>]*>/i)
    .flatMap(blocksOf)
    .map(({ inner }) => inner);

export function toBullets(html: string): string {
  const bullets = blocksOf(html).map((block) =>
    block.tag === 'p'
      ? sentencesOf(block.inner)
          .map((sentence) => `<li><p>${sentence}</p></li>`)
          .join('')
          .replace(/^.+$/s, '<ul>$&</ul>')
      : block.html,
  );
  return bullets.join('').replaceAll('</ul><ul>', '');
}

const endSentence = (text: string) => (/[.!?:]$/.test(text.replace(TAG, '')) ? text : `${text}.`);

export function toParagraphs(html: string): string {
  return blocksOf(html)
    .map((block) => (isList(block) ? `<p>${itemsOf(block).map(endSentence).join(' ')}</p>` : block.html))
    .join('');
}

/** A text in the style of a detail level; without one it stays as it is. */
export function inStyle(html: string, detailLevel: number): string {
  if (detailLevel === BULLETS) return toBullets(html);
  return detailLevel === PARAGRAPH ? toParagraphs(html) : html;
}

/** How a model is told of a style. */
export function styleWords(detailLevel: number): string {
  if (detailLevel === BULLETS) return 'Write short bullet points.';
  return detailLevel === PARAGRAPH ? 'Write whole sentences in paragraphs, no lists.' : '';
}

/** Nobody waits longer for what the rules do at once. */
const LONGEST_WAIT_MS = 20_000;

/** Gives a written note another style, and keeps what it says. When no model answers soon, the rules do it. */
export async function restyle(models: Models, html: string, detailLevel: number): Promise<string> {
  const style = styleWords(detailLevel);
  if (!models.settings.languageModel || !style || !hasText(html)) return inStyle(html, detailLevel);
  const task = `You give a recruiter's note another form. ${style} Keep every fact, name and number.`;
  const deadline = Math.min(models.deadline ?? Number.POSITIVE_INFINITY, Date.now() + LONGEST_WAIT_MS);
  try {
    return await askForHtml({ ...models, deadline }, task, { note: html });
  } catch (error) {
    if (error instanceof ModelFailure) return inStyle(html, detailLevel);
    throw error;
  }
}
