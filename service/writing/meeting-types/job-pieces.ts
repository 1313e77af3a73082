import { splitSentences } from '../../texts/html.ts';
import type { Line } from '../../texts/read-document.ts';
import { CELL_END } from '../../texts/read-docx.ts';
import { tracesIn } from '../learning/traces.ts';

/** Sentence, item of a list, or cell of a table in a job description. */
export interface Piece {
  text: string;
  kind: 'sentence' | 'item' | 'cell';
  /** What stands above it. */
  heading: string;
  /** What stands before it in its line. */
  label: string;
  /** Paragraph, list or column that holds it. What stands in one mostly tells the same. */
  group: string;
}

export const wordsIn = (text: string) => text.split(/\s+/).length;

const LABEL = /^([^:|.!?]{2,40}?)(?::| [–-])\s+(\S.*)$/s;

/** Most words of one thing in a list. */
const LONGEST_PART = 8;

/** Questions, and lines to be signed on. */
const SAYS_NOTHING = /\?$|_{3}/;

/** Parts of what stands behind a label, where it is a list. */
function partsOf(words: string): string[] {
  const parts = words.split(/, (?:and )?|; /);
  return parts.length > 2 && parts.every((part) => wordsIn(part) <= LONGEST_PART) ? parts : [words];
}

/** Reads what may tell a task or a requirement each. Headings are known by how they stand, or else by their words. */
export function readPieces(lines: Line[], isHeading: (text: string) => boolean): Piece[] {
  const pieces: Piece[] = [];
  /** What stands above, where that is, and the same for a table's columns. */
  let [heading, block, head]: [string, number, string[]] = ['', 0, []];
  const add = (piece: Piece) => {
    if (/\p{L}{2}/u.test(piece.text) && !SAYS_NOTHING.test(piece.text)) pieces.push(piece);
  };
  for (const [index, { text, isItem, isApart, isHeading: isMarked }] of lines.entries()) {
    const cells = text.split(CELL_END.trim()).map((cell) => cell.trim());
    if (isApart) head = [];
    if (cells.length > 1) {
      if (cells.filter(isHeading).length > cells.length / 2) [head, block] = [cells, index];
      else
        for (const [column, cell] of cells.entries()) {
          // "Materials | Experience with leather": the first of several columns may only name what the others tell.
          const isName =
            column === 0 && wordsIn(cell) < 3 && cells.some(({ length }) => length > cell.length);
          if (isName || isHeading(cell)) continue;
          add({
            text: cell,
            kind: 'cell',
            heading: head[column] || heading,
            label: column > 0 ? cells[0]! : '',
            group: `${block} ${column}`,
          });
        }
    } else if (isMarked || (!isItem && !LABEL.test(text) && isHeading(text)))
      [heading, block, head] = [text, index, []];
    else {
      const sentences = isItem ? [text] : splitSentences(text);
      const kind = sentences.length > 1 ? 'sentence' : 'item';
      // "Tasks: advising guests. Profile: fluent German. French is welcome."
      let label = '';
      for (const sentence of sentences) {
        const [, name = '', words = sentence] = (!isItem && LABEL.exec(sentence)) || [];
        label = name || label;
        for (const part of name ? partsOf(words) : [words])
          add({ text: part, kind, heading, label, group: isItem ? `from ${block}` : String(index) });
      }
    }
  }
  return pieces;
}

/** What a piece is known by: its own words, of which kind the first ones are, and the words above and before it. */
export async function makeTracer(): Promise<(piece: Piece) => string[]> {
  // Loaded when it is needed, so that the service starts quickly.
  const { default: nlp } = await import('compromise');
  return ({ text, kind, heading, label }) => {
    const [{ terms = [] } = {}] = nlp(text.toLowerCase().slice(0, 100)).json();
    return [
      ...tracesIn(text),
      ...tracesIn(heading, 'above: '),
      ...tracesIn(label, 'before: '),
      ...terms
        .slice(0, 2)
        .flatMap(({ tags = [] }: { tags?: string[] }, place: number) =>
          tags.map((tag) => `${place}: ${tag}`),
        ),
      `as ${kind}`,
      `length: ${Math.min(6, Math.floor(wordsIn(text) / 2))}`,
    ];
  };
}
