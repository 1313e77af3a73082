import type { MeetingType } from '../../../src/meeting-types/meeting-types.ts';
import { BULLETS, EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { asList, escapeHtml } from '../../texts/html.ts';

/** Parts of a meeting type that its meetings get. */
export type TypeParts = Pick<MeetingType, 'script' | 'noteTemplate' | 'documentTemplates'>;

/** Category whose note is written from the prompt. */
export const noteCategory = (name: string, prompt: string, detailLevel = BULLETS) => ({
  ...EMPTY_CATEGORY,
  name,
  prompt,
  detailLevel,
});

const LONGEST_PIECE = 1000;

/** Lists of texts, each of a limited length. A text that is too long for one goes on in the next. */
export function asLists(texts: string[], longest: number, most = Number.POSITIVE_INFINITY): string[] {
  const pieces = texts.flatMap((text) => text.match(new RegExp(`.{1,${LONGEST_PIECE}}`, 'gsu')) ?? []);
  const lists: string[][] = [];
  for (const piece of pieces.map(escapeHtml)) {
    const list = lists.at(-1);
    if (!list || list.length === most || asList([...list, piece]).length > longest) lists.push([piece]);
    else list.push(piece);
  }
  return lists.map(asList);
}
