import { type Line, textOf } from '../../texts/read-document.ts';
import { readWeights, writeWeights } from '../learning/learned-file.ts';
import { tracesIn } from '../learning/traces.ts';
import { type Weights, weigh } from '../learning/weights.ts';
import { makeTracer, type Piece, readPieces, wordsIn } from './job-pieces.ts';

/** What was learned from marked job descriptions. */
export interface JobWeights {
  /** Whether words are a heading. */
  headings: Weights;
  /** Whether a piece tells a task, or a requirement. */
  pieces: Weights;
  /** Whether a document describes a job. */
  documents: Weights;
  /** Whether words are the job's title. */
  titles: Weights;
}

export const JOBS_FILE = new URL('./learned-jobs.bin', import.meta.url);
export const saveJobWeights = (
  { headings, pieces, documents, titles }: JobWeights,
  examples: unknown[],
): void => writeWeights(JOBS_FILE, [headings, pieces, documents, titles], examples);

let learned: JobWeights | undefined;
export function readJobWeights(): JobWeights {
  if (!learned) {
    const [headings, pieces, documents, titles] = readWeights(JOBS_FILE);
    learned = { headings: headings!, pieces: pieces!, documents: documents!, titles: titles! };
  }
  return learned;
}

const LONGEST_HEADING = 100;
export const isHeadingFor = (headings: Weights) => (text: string) =>
  text.length <= LONGEST_HEADING && weigh(headings, tracesIn(text))[0]! > 0.8;

interface Sorted extends Piece {
  tells?: 'task' | 'requirement';
}

const mean = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0) / numbers.length;

/** Most sentences and items that are looked at, and most characters of one. */
const [MOST_PIECES, LONGEST_PIECE] = [500, 1000];
/** How much a piece's own words count beside those that stand with it, in text and in lists. */
const [OF_SENTENCE, OF_ITEM] = [0.6, 0.4];
/** Least certainty of a task or a requirement. 0 is as likely as not. */
const LEAST_SURE = -0.2;
/** Least chance that a document describes a job. */
const LEAST_JOB = 0.3;

/** Time that somebody has spent somewhere, as in a CV: that tells what was done, and not what is to be done. */
const PAST_YEARS = /\b(?:19|20)\d\d ?[–—-] ?(?:(?:19|20)\d\d|current|now|present|today)\b/i;

export const tracesOfAll = (lines: Line[]) => tracesIn(textOf(lines));

/** Finds the pieces of a job description that tell tasks and requirements. Undefined for another text. */
export async function sortJob(
  lines: Line[],
  { headings, pieces, documents }: JobWeights,
): Promise<Sorted[] | undefined> {
  if (lines.some(({ text }) => PAST_YEARS.test(text))) return undefined;
  const tracesOf = await makeTracer();
  const all = readPieces(lines, isHeadingFor(headings))
    .filter(({ text }) => text.length <= LONGEST_PIECE)
    .slice(0, MOST_PIECES);
  const sure = all.map((piece) =>
    weigh(pieces, tracesOf(piece)).map((chance) => Math.log(chance / (1 - chance))),
  );

  // What stands together mostly tells the same.
  const groups = new Map(
    [...Map.groupBy(all.keys(), (index) => all[index]!.group)].map(([group, places]) => [
      group,
      {
        chances: [0, 1].map((kind) => mean(places.map((place) => sure[place]![kind]!))),
        length: mean(places.map((place) => wordsIn(all[place]!.text))),
      },
    ]),
  );
  const sorted = all.map((piece, index): Sorted => {
    const { chances } = groups.get(piece.group)!;
    const own = piece.kind === 'sentence' ? OF_SENTENCE : OF_ITEM;
    const [task, requirement] = chances.map((chance, kind) => own * sure[index]![kind]! + (1 - own) * chance);
    if (Math.max(task!, requirement!) <= LEAST_SURE) return piece;
    return { ...piece, tells: task! > requirement! ? 'task' : 'requirement' };
  });
  const isLonger = (piece: Piece, other: Piece) =>
    groups.get(other.group)!.length > groups.get(piece.group)!.length;
  // A row tells one task, in the column that says most. The first of several columns may only name what the others tell.
  const rows = Map.groupBy(
    sorted.filter(({ row, tells }) => row !== undefined && tells),
    ({ row }) => row,
  );
  for (const cells of rows.values())
    for (const cell of cells)
      if ((cell.tells === 'task' || !cell.label) && cells.some((other) => isLonger(cell, other)))
        delete cell.tells;
  // Short ones hold little else than tasks and requirements.
  const isShort = 2 * sorted.filter(({ tells }) => tells).length > sorted.length;
  return isShort || weigh(documents, tracesOfAll(lines))[0]! >= LEAST_JOB ? sorted : undefined;
}
