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
  /** Row of a table that holds it. */
  row?: number;
}

/** Most words of a heading that isn't marked as one. */
const LONGEST_HEADING = 8;
export const wordsIn = (text: string) => text.split(/\s+/).length;

const LABEL = /^([^:|.!?]{2,60}?)(?::| [–-])\s+(\S.*)$/s;

/** Questions, and lines to be signed on. */
const SAYS_NOTHING = /\?$|_{3}/;

/** Parts of what stands behind a label, where it is a list. */
function partsOf(words: string): string[] {
  const parts = words.split(/, (?:and )?|; /);
  return parts.length > 2 && parts.every((part) => wordsIn(part) <= LONGEST_HEADING) ? parts : [words];
}

/** Reads what may tell a task or a requirement each. Headings are known by how they stand, or else by their words. */
export function readPieces(lines: Line[], isHeading: (text: string) => boolean): Piece[] {
  const pieces: Piece[] = [];
  let heading = '';
  /** Where the last list begins. */
  let block = 0;
  let [head, table]: [string[], number] = [[], 0];
  for (const [index, line] of lines.entries()) {
    const { text, isItem } = line;
    const cells = text.split(CELL_END.trim()).map((cell) => cell.trim());
    if (cells.length > 1) {
      const isFirst = line.isApart || !lines[index - 1]?.text.includes(CELL_END.trim());
      const known = cells.filter(isHeading).length;
      const isHead = known > (isFirst ? cells.length / 2 : cells.length - 1);
      if (isHead || isFirst) [head, table] = [isHead ? cells : [], index];
      if (isHead) continue;
      for (const [column, cell] of cells.entries()) {
        // "Reports to | Matron"
        const isLabel = column === 0 && isHeading(cell);
        if (isLabel || !/\p{L}{2}/u.test(cell) || SAYS_NOTHING.test(cell)) continue;
        pieces.push({
          text: cell,
          kind: 'cell',
          heading: head[column] ?? heading,
          label: column > 0 ? cells[0]! : '',
          group: `${table} ${column}`,
          row: index,
        });
      }
      continue;
    }
    const couldBe = !isItem && !/[.,:;!](?: |$)/.test(text) && wordsIn(text) <= LONGEST_HEADING;
    if (line.isApart && lines[index + 1]?.isApart === false) block = index;
    if (line.isHeading || (couldBe && isHeading(text))) {
      [heading, block] = [text, index];
      continue;
    }
    const sentences = isItem ? [text] : splitSentences(text);
    const isProse = !isItem && (sentences.length > 1 || /[.!?]$/.test(text));
    // "Tasks: advising guests. Profile: fluent German. French is welcome."
    let label = '';
    for (const sentence of sentences) {
      if (SAYS_NOTHING.test(sentence)) continue;
      const [, name = '', words = ''] = (!isItem && LABEL.exec(sentence)) || [];
      const isLabelled = name !== '' && wordsIn(name) <= LONGEST_HEADING;
      if (isLabelled) label = name;
      for (const part of isLabelled ? partsOf(words) : [sentence])
        pieces.push({
          text: part,
          kind: isProse ? 'sentence' : 'item',
          heading: label ? '' : heading,
          label,
          group: !isItem || label ? `${index} ${label}` : `from ${block}`,
        });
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
