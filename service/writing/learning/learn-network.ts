import { type Learned, Learner, type Trail } from './network.ts';

/** Pace of the first round. The last one is the slowest. */
const PACE = 0.07;
/** Shares of the traces and of the hidden values that are left out at random, so that none is relied on too much. */
const LEFT_OUT = { trace: 0.4, hidden: 0.4 };
/** Fewest texts with a trace that is worth knowing. */
const FEWEST = 6;

export interface NetworkExample {
  trails: Trail[];
  /** How much too high each output is. */
  errorsOf: (outputs: Float32Array) => Float32Array;
}

interface Plan {
  /** Numbers that the network puts out, and those that it has for each text in between. */
  outputs: number;
  hidden: number;
  /** Rounds in which all examples are gone through. */
  rounds: number;
}

/** Traces of the examples that are worth knowing. */
export function knownTraces(examples: { trails: { traces: string[] }[] }[]): string[] {
  const counts = new Map<string, number>();
  for (const { traces } of examples.flatMap(({ trails }) => trails))
    for (const trace of new Set(traces)) counts.set(trace, (counts.get(trace) ?? 0) + 1);
  return [...counts].filter(([, count]) => count >= FEWEST).map(([trace]) => trace);
}

/** Means of the numbers of several networks that learned the same traces. */
function meanOf(networks: Learned[]): Learned {
  const mean = (part: 'traces' | 'bias' | 'weights' | 'outputBias') =>
    networks[0]![part].map(
      (_, at) => networks.reduce((sum, network) => sum + network[part][at]!, 0) / networks.length,
    );
  return {
    ...networks[0]!,
    traces: mean('traces'),
    bias: mean('bias'),
    weights: mean('weights'),
    outputBias: mean('outputBias'),
  };
}

/** Learns from examples in another order each round, and takes the mean of the last half, as the last examples weigh too much. */
export function learnNetwork(
  examples: NetworkExample[],
  { outputs, hidden, rounds }: Plan,
  random: () => number,
): Learned {
  const learner = new Learner(knownTraces(examples), hidden, outputs, random);
  const drop = (part: keyof typeof LEFT_OUT) => random() < LEFT_OUT[part];
  const learned: Learned[] = [];
  for (let round = 0; round < rounds; round++) {
    const pace = PACE * (1 - (0.9 * round) / rounds);
    const order = examples.map((example) => ({ example, place: random() })).sort((a, b) => a.place - b.place);
    for (const { example } of order) learner.learn(example.trails, example.errorsOf, pace, drop);
    if (round >= rounds / 2) learned.push(structuredClone(learner.learned));
    console.log(`Round ${round + 1} of ${rounds}`);
  }
  return meanOf(learned);
}
