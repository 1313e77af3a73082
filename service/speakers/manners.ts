import { splitSentences } from '../texts/html.ts';
import { readWeights, writeWeights } from '../writing/learning/learned-file.ts';
import { tracesIn } from '../writing/learning/traces.ts';
import { type Weights, weigh } from '../writing/learning/weights.ts';

// A classifier of sentences: a recruiter's, a candidate's, or of a talk about somebody who isn't there.

/** What was learned by `learn.ts`. */
export const MANNERS_FILE = new URL('./learned.bin', import.meta.url);

export const saveManners = (manners: Weights, examples: unknown[]): void =>
  writeWeights(MANNERS_FILE, [manners], examples);

/** How much speaks for it, on the mean of some sentences, that they are … It is below 0 where more speaks against it. */
interface Manner {
  /** … a recruiter's. */
  recruiter: number;
  /** … a candidate's, who speaks of themselves as only they would. */
  candidate: number;
  /** … of a talk in which somebody else is spoken of, who isn't there. */
  ofAnother: number;
}

/** Words without which nobody's manner of talking is known. */
const FEWEST_WORDS = 25;

/** Undefined where too little is said. */
export function judgeManner(lines: string[]): Manner | undefined {
  if (lines.join(' ').split(' ').length < FEWEST_WORDS) return undefined;
  const manners = readWeights(MANNERS_FILE)[0]!;
  const sums = [0, 0, 0];
  const sentences = lines.flatMap(splitSentences);
  for (const sentence of sentences)
    for (const [output, chance] of weigh(manners, tracesIn(sentence)).entries())
      sums[output]! += Math.log(chance / (1 - chance)) / sentences.length;
  const [recruiter, candidate, ofAnother] = sums as [number, number, number];
  return { recruiter, candidate, ofAnother };
}
