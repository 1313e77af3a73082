import { splitSentences } from '../texts/html.ts';
import { readWeights, writeWeights } from '../writing/learning/learned-file.ts';
import { tracesIn } from '../writing/learning/traces.ts';
import { type Weights, weigh } from '../writing/learning/weights.ts';

/** What was learned by `learn.ts`. */
interface Manners {
  /** Tells whether a line is a recruiter's. */
  recruiters: Weights;
  /** Tells whether a sentence belongs to a talk with a candidate, or to one with a reference. */
  kinds: Weights;
}

export const MANNERS_FILE = new URL('./learned.bin', import.meta.url);

export const saveManners = ({ recruiters, kinds }: Manners, examples: unknown[]): void =>
  writeWeights(MANNERS_FILE, [recruiters, kinds], examples);

let manners: Manners | undefined;

function readManners(): Manners {
  if (!manners) {
    const [recruiters, kinds] = readWeights(MANNERS_FILE);
    manners = { recruiters: recruiters!, kinds: kinds! };
  }
  return manners;
}

/** Single words tell enough of a whole talk. */
export const wordsIn = (text: string): string[] => tracesIn(text).filter((trace) => !trace.includes(' '));

/** Mean over some texts of how much speaks for each output. It is below 0 where more speaks against it. */
function judge(weights: Weights, texts: string[][]): number[] {
  const sums = new Array<number>(weights.outputs).fill(0);
  for (const traces of texts)
    for (const [output, chance] of weigh(weights, traces).entries())
      sums[output]! += Math.log(chance / (1 - chance));
  return sums.map((sum) => sum / Math.max(1, texts.length));
}

/** How much somebody talks like a recruiter. Only the difference to others in the same talk tells something. */
export const talksLikeRecruiter = (lines: string[]): number =>
  judge(
    readManners().recruiters,
    lines.map((line) => tracesIn(line)),
  )[0]!;

/** Words without which nobody's manner of talking is known, nor what is talked about. */
const FEWEST_WORDS = 40;

export const isTooShort = (lines: string[]): boolean => lines.join(' ').split(' ').length < FEWEST_WORDS;

/** What a whole talk is by what is said in it. Undefined where that can't be told. */
export function judgeTalk(lines: string[]): { candidate: number; reference: number } | undefined {
  if (isTooShort(lines)) return undefined;
  const [candidate, reference] = judge(readManners().kinds, lines.flatMap(splitSentences).map(wordsIn));
  return { candidate: candidate!, reference: reference! };
}
