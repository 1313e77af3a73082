import { type Line, textOf } from '../../texts/read-document.ts';
import { readWeights } from '../learning/learned-file.ts';
import { tracesIn } from '../learning/traces.ts';
import { type Weights, weigh } from '../learning/weights.ts';
import { makeTracer, type Piece, readPieces } from './job-pieces.ts';

/**
 * What was learned from marked job descriptions: whether words are a heading, whether a piece tells a task or a requirement, whether
 * a document describes a job, and whether words are its title.
 */
export type JobWeights = [headings: Weights, pieces: Weights, documents: Weights, titles: Weights];

export const JOBS_FILE = new URL('./learned-jobs.bin', import.meta.url);
export const readJobWeights = () => readWeights(JOBS_FILE) as JobWeights;

const LONGEST_HEADING = 100;
export const isHeadingFor = (headings: Weights) => (text: string) =>
  text.length <= LONGEST_HEADING && weigh(headings, tracesIn(text))[0]! > 0.8;

interface Sorted extends Piece {
  tells?: 'task' | 'requirement';
}

const mean = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0) / numbers.length;

/** Most sentences and items that are looked at, and most characters of one. */
const [MOST_PIECES, LONGEST_PIECE] = [500, 1000];
/** How much a piece's own words count beside those that stand with it, which mostly tell the same. */
const OWN = 0.6;
/** Least certainty of a task or a requirement. 0 is as likely as not. */
const LEAST_SURE = -0.25;
/** Least chance that a document describes a job. */
const LEAST_JOB = 0.4;

export const tracesOfAll = (lines: Line[]) => tracesIn(textOf(lines));

/** Finds the pieces of a job description that tell tasks and requirements. Undefined for another text. */
export async function sortJob(
  lines: Line[],
  [headings, pieces, documents]: JobWeights,
): Promise<Sorted[] | undefined> {
  const tracesOf = await makeTracer();
  const all = readPieces(lines, isHeadingFor(headings))
    .filter(({ text }) => text.length <= LONGEST_PIECE)
    .slice(0, MOST_PIECES);
  const sure = all.map((piece) =>
    weigh(pieces, tracesOf(piece)).map((chance) => Math.log(chance / (1 - chance))),
  );

  const groups = Map.groupBy(all.keys(), (index) => all[index]!.group);
  const sorted = all.map((piece, index): Sorted => {
    const together = groups.get(piece.group)!;
    const [task, requirement] = [0, 1].map(
      (kind) => OWN * sure[index]![kind]! + (1 - OWN) * mean(together.map((other) => sure[other]![kind]!)),
    );
    if (Math.max(task!, requirement!) <= LEAST_SURE) return piece;
    return { ...piece, tells: task! > requirement! ? 'task' : 'requirement' };
  });
  // Short ones hold little else than tasks and requirements.
  const isShort = 2 * sorted.filter(({ tells }) => tells).length > sorted.length;
  return isShort || weigh(documents, tracesOfAll(lines))[0]! >= LEAST_JOB ? sorted : undefined;
}
