import { type Learned, Learner, type Trail } from '../learning/network.ts';
import { makeRandom } from '../learning/random.ts';
import { saveKnowledge } from './knowledge.ts';
import { type MarkedTalk, OVERVIEW, readMarked } from './marked.ts';
import {
  ALL_SUBJECTS,
  ANY_WORTH,
  CATEGORY_OUTPUTS,
  MOST_WORTH,
  MUCH_WORTH,
  QUESTION,
  TALK_OUTPUTS,
  toProbability,
  toShares,
  trailOfCategory,
  trailsOfTalk,
} from './read-talk.ts';
import { SUBJECTS } from './subjects.ts';

// Learns from the marked talks and categories, which takes a few minutes: `npx node service/writing/sorting/learn.ts`. Then
// `npx node service/writing/notes/measure-notes.ts` tells what notes hold of talks that aren't among them.

/** Pace of the first round. The last one is the slowest. */
const PACE = 0.07;
/** Shares of the traces and of the hidden values that are left out at random. */
const LEFT_OUT = { trace: 0.4, hidden: 0.4 };
/** Certainty with which a marked subject is to be believed, as others could often be meant, too. */
const CERTAINTY = 0.95;

interface Example {
  trails: Trail[];
  /** How much too high each output is. */
  errorsOf: (outputs: Float32Array) => Float32Array;
}

interface Plan {
  /** Numbers that the network puts out, and those that it has for each text in between. */
  outputs: number;
  hidden: number;
  /** Fewest texts with a trace that is worth knowing. */
  fewest: number;
  /** Rounds in which all examples are gone through. */
  rounds: number;
}

function learn(examples: Example[], { outputs, hidden, fewest, rounds }: Plan): Learned {
  const random = makeRandom();
  const counts = new Map<string, number>();
  for (const { traces } of examples.flatMap(({ trails }) => trails))
    for (const trace of new Set(traces)) counts.set(trace, (counts.get(trace) ?? 0) + 1);
  const known = [...counts].filter(([, count]) => count >= fewest).map(([trace]) => trace);
  const learner = new Learner(known, hidden, outputs, random);
  const drop = (part: keyof typeof LEFT_OUT) => random() < LEFT_OUT[part];
  for (let round = 0; round < rounds; round++) {
    const pace = PACE * (1 - (0.9 * round) / rounds);
    const order = examples.map((example) => ({ example, place: random() })).sort((a, b) => a.place - b.place);
    for (const { example } of order) learner.learn(example.trails, example.errorsOf, pace, drop);
    console.log(`Round ${round + 1} of ${rounds}, ${known.length} traces`);
  }
  return learner.learned;
}

const LONGEST_EXCERPT = 5;

/** A few sentences of a talk, since people also try a recording with hardly more. */
function excerptOf({ sentences, ...talk }: MarkedTalk, random: () => number): MarkedTalk {
  const start = Math.floor(random() * sentences.length);
  const length = 1 + Math.floor(random() * LONGEST_EXCERPT);
  return { ...talk, sentences: sentences.slice(start, start + length) };
}

const toExample = ({ sentences }: MarkedTalk): Example => ({
  trails: trailsOfTalk(sentences),
  errorsOf: (outputs) => {
    const errors = new Float32Array(outputs.length);
    for (const [index, { subject, worth, isQuestion }] of sentences.entries()) {
      const at = index * TALK_OUTPUTS;
      const own = outputs.subarray(at, at + TALK_OUTPUTS);
      const wanted = (place: number) =>
        (place === subject ? CERTAINTY : 0) + (1 - CERTAINTY) / SUBJECTS.length;
      for (const [place, share] of toShares(own).entries()) errors[at + place] = share - wanted(place);
      for (const [place, isSo] of [
        [ANY_WORTH, worth >= 1],
        [MUCH_WORTH, worth >= 2],
        [MOST_WORTH, worth >= 3],
        [QUESTION, isQuestion],
      ] as const)
        errors[at + place] = (toProbability(own[place]!) - Number(isSo)) / 2;
    }
    return errors;
  },
});

/** A category teaches twice: as one of its side's talks, and as a question that anybody could ask. */
const toExamples = ({ side, categories }: MarkedTalk): Example[] =>
  categories.flatMap(({ name, prompt, about }) =>
    [side, undefined].map((known) => ({
      trails: [trailOfCategory(name, prompt, known)],
      errorsOf: (outputs) =>
        outputs.map((output, place) => {
          const label = place === ALL_SUBJECTS ? OVERVIEW : SUBJECTS[place]!.label;
          return toProbability(output) - Number(about.includes(label));
        }),
    })),
  );

const folder = (name: string) => new URL(`./${name}/`, import.meta.url);
const talks = readMarked(folder('talks'));
const random = makeRandom();
const excerpts = talks.map((talk) => excerptOf(talk, random));
const categories = [...readMarked(folder('categories')), ...talks];
const knowledge = {
  talks: learn([...talks, ...excerpts].map(toExample), {
    outputs: TALK_OUTPUTS,
    hidden: 96,
    fewest: 6,
    rounds: 12,
  }),
  categories: learn(categories.flatMap(toExamples), {
    outputs: CATEGORY_OUTPUTS,
    hidden: 64,
    fewest: 6,
    rounds: 8,
  }),
};
saveKnowledge(knowledge, [talks.map(toExample), categories.flatMap(toExamples)]);
