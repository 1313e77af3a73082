import { type Block, blocksOf, sentencesOf, TAG } from './html.ts';

export const BULLETS = 0.5;
export const PARAGRAPH = 1;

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

/** Gives a note the style of a detail level; without one it stays as it is. */
export async function restyle(html: string, detailLevel: number): Promise<string> {
  if (detailLevel === BULLETS) return toBullets(html);
  return detailLevel === PARAGRAPH ? toParagraphs(html) : html;
}
