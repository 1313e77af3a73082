import { knownTraces } from './learn-network.ts';
import { MemoryLearner, type Sizes } from './memory-learner.ts';
import type { MemoryNetwork, Parts, WordTrail } from './memory-network.ts';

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
  /** How often everything is learned anew. */
  times: number;
}

/** Learns from examples in another order each round. */
function learnOnce(
  examples: MemoryExample[],
  places: Map<string, number>,
  { rounds, ...sizes }: Plan,
  random: () => number,
): Parts {
  const learner = new MemoryLearner(places, sizes, random);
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

/** Learns from examples several times, begun elsewhere at random each time. */
export function learnWithMemory(examples: MemoryExample[], plan: Plan, random: () => number): MemoryNetwork {
  const places = new Map(knownTraces(examples).map((trace, place) => [trace, place]));
  const versions = Array.from({ length: plan.times }, () => learnOnce(examples, places, plan, random));
  return { places, versions };
}
