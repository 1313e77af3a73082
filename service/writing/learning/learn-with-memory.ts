import { Worker } from 'node:worker_threads';
import { knownTraces } from './learn-network.ts';
import { MemoryLearner, type Sizes } from './memory-learner.ts';
import type { Parts, WordTrail } from './memory-network.ts';

/** Pace after the first steps. It slows down to nothing. */
const PACE = 0.002;
/** Steps in which the pace is reached, as the first errors are large and tell little. */
const FIRST_STEPS = 50;
/** Fewest texts between two steps. */
const TEXTS = 150;

export interface MemoryExample {
  trails: WordTrail[];
  /** How much too high each output is. */
  errorsOf: (outputs: Float32Array) => Float32Array;
}

interface Plan extends Sizes {
  /** Rounds in which all examples are gone through. */
  rounds: number;
}

/** Places of the traces that are worth knowing. */
export const placesOfTraces = (examples: { trails: WordTrail[] }[]): Map<string, number> =>
  new Map(knownTraces(examples).map((trace, place) => [trace, place]));

/** Learns from examples, in another order each round. */
export function learnWithMemory(
  examples: MemoryExample[],
  { rounds, ...sizes }: Plan,
  random: () => number,
): Parts {
  const learner = new MemoryLearner(placesOfTraces(examples), sizes, random);
  let [steps, texts] = [0, 0];
  for (let round = 0; round < rounds; round++) {
    const order = examples.map((example) => ({ example, place: random() })).sort((a, b) => a.place - b.place);
    for (const [index, { example }] of order.entries()) {
      learner.learn(example.trails, example.errorsOf);
      texts += example.trails.length;
      if (texts < TEXTS) continue;
      steps++;
      texts = 0;
      learner.step(PACE * Math.min(1, steps / FIRST_STEPS) * (1 - (round + index / order.length) / rounds));
    }
    console.log(`Round ${round + 1} of ${rounds}`);
  }
  return learner.parts;
}

/** Has threads learn at the same time, each what `jobs` gives it: `script` answers with what it has learned. */
export const learnSideBySide = <Job>(script: URL, jobs: Job[]): Promise<Parts[]> =>
  Promise.all(
    jobs.map(
      (job) =>
        new Promise<Parts>((resolve, reject) =>
          new Worker(script, { workerData: job }).once('message', resolve).once('error', reject),
        ),
    ),
  );
