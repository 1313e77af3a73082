import { writeWeights } from '../learning/learned-file.ts';
import { learnWeights, type WeighedExample } from '../learning/weights.ts';
import { type MarkedTalk, readMarked } from '../sorting/marked.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { TIES_FILE, tracesOfTie } from './ties.ts';

// Learns which sentences nobody understands without the one before, from the talks in which that is marked:
// `npx node service/writing/reading/learn-ties.ts`.

const SMALL_TALK = subjectAt('Small talk');

const toExamples = ({ sentences }: MarkedTalk): WeighedExample[] =>
  sentences.flatMap(({ text, isQuestion, subject, worth, needs }, place) =>
    place === 0 || (subject === SMALL_TALK && worth === 0 && !isQuestion)
      ? []
      : [{ traces: tracesOfTie(text, isQuestion, sentences[place - 1]), wanted: [needs.before] }],
  );

/** Sentences of all talks in which somebody has marked what needs the one before. */
export const readTieExamples = (): WeighedExample[] =>
  readMarked(new URL('../sorting/talks/', import.meta.url))
    .filter(({ sentences }) => sentences.some(({ needs }) => needs.before))
    .flatMap(toExamples);

if (import.meta.main) {
  const examples = readTieExamples();
  writeWeights(TIES_FILE, [learnWeights(examples, 5)], examples);
}
