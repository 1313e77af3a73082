import { splitSentences } from '../texts/html.ts';
import { tracesIn } from '../writing/learning/traces.ts';
import { learnWeights, type WeighedExample } from '../writing/learning/weights.ts';
import { readMarked } from '../writing/sorting/marked.ts';
import { readValueTalks, type ValueTalk } from '../writing/values/value-talks.ts';
import { saveManners, wordsIn } from './manners.ts';

// Learns how recruiters talk and how their guests do, and what is said in talks with candidates, with clients, and about
// somebody else: `npx node service/speakers/learn.ts`, which takes seconds. The talks in `talks` are those in which the
// others don't help: guests ask there, too, or speak of a third person. They are written like the ones in
// `../writing/values/talks`, without values.

/** How many times as much talks count of which there are few. */
const FEW = 4;

const repeated = (examples: WeighedExample[]) => Array.from({ length: FEW }, () => examples).flat();

/** Lines of which is known whether the recruiter says them. */
const linesOf = (talk: ValueTalk): WeighedExample[] =>
  talk.lines.filter(({ by }) => by).map(({ by, text }) => ({ traces: tracesIn(text), wanted: [by === 'R'] }));

/** Sentences of a talk with what it is, from the first word of its title. */
const sentencesOf = (title: string, sentences: string[]): WeighedExample[] =>
  sentences.map((text) => ({
    traces: wordsIn(text),
    wanted: ['candidate', 'reference'].map((kind) => title.startsWith(kind)),
  }));
const allOf = ({ title, lines }: ValueTalk) =>
  sentencesOf(
    title,
    lines.flatMap(({ text }) => splitSentences(text)),
  );

/** Lines by whether they are a recruiter's, and sentences by the kind of their talk. */
export function readMannerExamples(): [recruiters: WeighedExample[], kinds: WeighedExample[]] {
  const values = readValueTalks(new URL('../writing/values/talks/', import.meta.url));
  const own = readValueTalks(new URL('./talks/', import.meta.url));
  const marked = readMarked(new URL('../writing/sorting/talks/', import.meta.url)).flatMap(
    ({ side, sentences }) =>
      sentencesOf(
        side,
        sentences.map(({ text }) => text),
      ),
  );
  return [
    [...values.flatMap(linesOf), ...repeated(own.flatMap(linesOf))],
    [...marked, ...values.flatMap(allOf), ...repeated(own.flatMap(allOf))],
  ];
}

if (import.meta.main) {
  const [recruiters, kinds] = readMannerExamples();
  saveManners({ recruiters: learnWeights(recruiters, 3), kinds: learnWeights(kinds, 1) }, [
    recruiters,
    kinds,
  ]);
}
