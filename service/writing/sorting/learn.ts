import { isMainThread, parentPort, workerData } from 'node:worker_threads';
import {
  learnSideBySide,
  learnWithMemory,
  type MemoryExample,
  placesOfTraces,
} from '../learning/learn-with-memory.ts';
import { writeMemoryNetwork } from '../learning/learned-file.ts';
import type { MemoryNetwork, WordTrail } from '../learning/memory-network.ts';
import { makeRandom } from '../learning/random.ts';
import { showEffect } from '../learning/show-effect.ts';
import { TALKS_FILE } from './knowledge.ts';
import { type MarkedSentence, type MarkedTalk, readMarked, TEAM } from './marked.ts';
import {
  ANY_WORTH,
  MOST_WORTH,
  MUCH_WORTH,
  PRIVATE,
  QUESTION,
  type Sentence,
  TALK_OUTPUTS,
  TIE,
  toProbability,
  toShares,
  trailsOfTalk,
} from './sort-talk.ts';
import { SUBJECTS, subjectAt } from './subjects.ts';

// Learns from the marked talks what sentences are about, and what they are worth: `npx node service/writing/sorting/learn.ts`. Then
// `npx node service/writing/notes/measure-notes.ts` tells what notes hold of talks that aren't among them. A number behind the
// command has it begin elsewhere at random: what is right by a hair only, is wrong then.

const SMALL_TALK = subjectAt('Small talk');

/** Certainty with which a marked subject is to be believed, as others could often be meant, too. */
const CERTAINTY = 0.95;

/** Talk as the network reads it, and what it should find. */
interface Example {
  trails: WordTrail[];
  wanted: Pick<MarkedSentence, 'subject' | 'worth' | 'isQuestion' | 'needs' | 'isPrivate'>[];
  /** Whether somebody has marked which sentences need others. */
  areTied: boolean;
  /** Whether somebody has marked what no profile may tell. */
  areJudged: boolean;
}

/** Sentences of a marked talk as they are heard, with their voices told apart or not. */
export const toHeard = (sentences: MarkedSentence[], areNamed: boolean): Sentence[] =>
  sentences.map(({ line, text, voice }) => ({
    line,
    text,
    speaker: areNamed ? voice : '',
    isTeam: areNamed && voice === TEAM,
  }));

const toExample = ({ sentences, ...talk }: MarkedTalk, areNamed: boolean): Example => ({
  trails: trailsOfTalk(toHeard(sentences, areNamed)),
  wanted: sentences.map(({ subject, worth, isQuestion, needs, isPrivate }) => ({
    subject,
    worth,
    isQuestion,
    needs,
    isPrivate,
  })),
  areTied: talk.areTied,
  areJudged: talk.areJudged,
});

export const readTalks = () =>
  ['talks', 'long-talks'].flatMap((name) => readMarked(new URL(`./${name}/`, import.meta.url)));

/** All talks, as they are learned: every third as if its voices were not told apart. */
export const readTalkExamples = (talks = readTalks()): Example[] =>
  talks.map((talk, at) => toExample(talk, at % 3 > 0));

/** How much too high each output is. */
function errorsIn(outputs: Float32Array, { wanted, areTied, areJudged }: Example): Float32Array {
  const errors = new Float32Array(outputs.length);
  for (const [index, { subject, worth, isQuestion, needs, isPrivate }] of wanted.entries()) {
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
    const isChat = subject === SMALL_TALK && worth === 0 && !isQuestion;
    errors[at + TIE] = areTied && !isChat ? (toProbability(own[TIE]!) - Number(needs.before)) / 2 : 0;
    errors[at + PRIVATE] = areJudged ? (toProbability(own[PRIVATE]!) - Number(isPrivate)) / 2 : 0;
  }
  return errors;
}

/** Most sentences of an excerpt, and how many there are of each talk. */
const [LONGEST_EXCERPT, EXCERPTS] = [5, 4];

/** A few sentences of a talk, since people also try a recording with hardly more. */
function excerptOf({ sentences, ...talk }: MarkedTalk, random: () => number): Example {
  const start = Math.floor(random() * sentences.length);
  const length = 1 + Math.floor(random() * LONGEST_EXCERPT);
  return toExample({ ...talk, sentences: sentences.slice(start, start + length) }, random() < 0.5);
}

/** Talks as they are learned, and excerpts of them. */
function makeExamples(talks: MarkedTalk[]): MemoryExample[] {
  const random = makeRandom(1);
  const excerpts = Array.from({ length: EXCERPTS }, () => talks)
    .flat()
    .map((talk) => excerptOf(talk, random));
  return [...readTalkExamples(talks), ...excerpts].map((example) => ({
    trails: example.trails,
    errorsOf: (outputs: Float32Array) => errorsIn(outputs, example),
  }));
}

const PLAN = { traces: 96, words: 96, memory: 128, outputs: TALK_OUTPUTS, rounds: 8 };

/** Some of the talks: all, or only those of a half. */
type Half = 0 | 1 | undefined;

export const readHalf = (half: Half): MarkedTalk[] =>
  readTalks().filter((_, at) => half === undefined || at % 2 === half);

/** What a thread is to learn, where it is to begin. */
interface Job {
  learnsTalks: true;
  half: Half;
  seed: number;
}

/** Learns some of the talks as often as there are numbers to begin with. Their mean is read: what only one believes, the others outvote. */
export async function learnTalks(half: Half, seeds: number[]): Promise<MemoryNetwork> {
  const jobs = seeds.map((seed): Job => ({ learnsTalks: true, half, seed }));
  const versions = await learnSideBySide(new URL(import.meta.url), jobs);
  return { places: placesOfTraces(makeExamples(readHalf(half))), versions };
}

if (!isMainThread && workerData?.learnsTalks) {
  const { half, seed } = workerData as Job;
  parentPort!.postMessage(learnWithMemory(makeExamples(readHalf(half)), PLAN, makeRandom(seed)));
} else if (import.meta.main) {
  const first = Number(process.argv[2] ?? 1);
  await showEffect(new URL('../notes/measure-notes.ts', import.meta.url), async () =>
    writeMemoryNetwork(TALKS_FILE, await learnTalks(undefined, [first, first + 1]), readTalkExamples()),
  );
}
