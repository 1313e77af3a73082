import { learnNetwork } from '../learning/learn-network.ts';
import { writeNetworks } from '../learning/learned-file.ts';
import type { Trail } from '../learning/network.ts';
import { makeRandom } from '../learning/random.ts';
import { showEffect } from '../learning/show-effect.ts';
import { TALKS_FILE } from './knowledge.ts';
import { type MarkedSentence, type MarkedTalk, readMarked } from './marked.ts';
import {
  ANY_WORTH,
  MOST_WORTH,
  MUCH_WORTH,
  QUESTION,
  TALK_OUTPUTS,
  toProbability,
  toShares,
  trailsOfTalk,
} from './sort-talk.ts';
import { SUBJECTS } from './subjects.ts';

// Learns from the marked talks what sentences are about, and what they are worth: `npx node service/writing/sorting/learn.ts`. Then
// `npx node service/writing/notes/measure-notes.ts` tells what notes hold of talks that aren't among them. A number behind the
// command has it begin elsewhere at random: what is right by a hair only, is wrong then.

/** Certainty with which a marked subject is to be believed, as others could often be meant, too. */
const CERTAINTY = 0.95;

/** Talk as the network reads it, and what it should find. */
interface Example {
  trails: Trail[];
  wanted: Pick<MarkedSentence, 'subject' | 'worth' | 'isQuestion'>[];
}

const toExample = ({ sentences }: Pick<MarkedTalk, 'sentences'>): Example => ({
  trails: trailsOfTalk(sentences),
  wanted: sentences.map(({ subject, worth, isQuestion }) => ({ subject, worth, isQuestion })),
});

const readTalks = () => readMarked(new URL('./talks/', import.meta.url));

/** All talks, as they are learned. */
export const readTalkExamples = (): Example[] => readTalks().map(toExample);

/** How much too high each output is. */
function errorsIn(outputs: Float32Array, { wanted }: Example): Float32Array {
  const errors = new Float32Array(outputs.length);
  for (const [index, { subject, worth, isQuestion }] of wanted.entries()) {
    const at = index * TALK_OUTPUTS;
    const own = outputs.subarray(at, at + TALK_OUTPUTS);
    for (const [place, share] of toShares(own).entries())
      errors[at + place] = share - (place === subject ? CERTAINTY : 0) - (1 - CERTAINTY) / SUBJECTS.length;
    for (const [place, isSo] of [
      [ANY_WORTH, worth >= 1],
      [MUCH_WORTH, worth >= 2],
      [MOST_WORTH, worth >= 3],
      [QUESTION, isQuestion],
    ] as const)
      errors[at + place] = (toProbability(own[place]!) - Number(isSo)) / 2;
  }
  return errors;
}

/** Most sentences of an excerpt, and how many there are of each talk. */
const [LONGEST_EXCERPT, EXCERPTS] = [5, 4];

/** A few sentences of a talk, since people also try a recording with hardly more. */
function excerptOf({ sentences }: MarkedTalk, random: () => number): Example {
  const start = Math.floor(random() * sentences.length);
  const length = 1 + Math.floor(random() * LONGEST_EXCERPT);
  return toExample({ sentences: sentences.slice(start, start + length) });
}

if (import.meta.main)
  showEffect(new URL('../notes/measure-notes.ts', import.meta.url), () => {
    const random = makeRandom(Number(process.argv[2] ?? 1));
    const examples = readTalkExamples();
    const excerpts = Array.from({ length: EXCERPTS }, readTalks)
      .flat()
      .map((talk) => excerptOf(talk, random));
    const all = [...examples, ...excerpts].map((example) => ({
      trails: example.trails,
      errorsOf: (outputs: Float32Array) => errorsIn(outputs, example),
    }));
    const plan = { outputs: TALK_OUTPUTS, hidden: 96, rounds: 12 };
    writeNetworks(TALKS_FILE, [learnNetwork(all, plan, random)], examples);
  });
