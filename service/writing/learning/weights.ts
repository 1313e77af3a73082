import { makeRandom } from './random.ts';

// Weighs texts by their traces, each of which speaks for or against what is asked. It needs fewer examples than a network,
// and less room.

/** What was learned: how much each trace speaks for each output, one trace after the other. */
export interface Weights {
  outputs: number;
  /** Places of the traces that are known. The first weights count for every text. */
  places: Map<string, number>;
  values: Float32Array;
}

export interface WeighedExample {
  traces: string[];
  /** For each output whether the text has it. */
  wanted: boolean[];
}

const toProbability = (sum: number) => 1 / (1 + Math.exp(-sum));

/** How much one of several traces counts, so that long texts are no surer than short ones. */
const shareOf = (traces: unknown[]) => 3 / Math.sqrt(traces.length);

function sumUp({ outputs, values }: Weights, known: number[]): Float32Array {
  const sums = new Float32Array(outputs);
  for (const place of known)
    for (let output = 0; output < outputs; output++) sums[output]! += values[place * outputs + output]!;
  return sums.map((sum) => sum * shareOf(known));
}

/** How probable each output is. */
export const weigh = (weights: Weights, traces: string[]): number[] =>
  [...sumUp(weights, [0, ...traces.flatMap((trace) => weights.places.get(trace) ?? [])])].map(toProbability);

/** Fewest texts with a trace that is worth knowing. */
const FEWEST = 3;
const ROUNDS = 12;
/** Pace of the first round. The last one is the slowest. */
const PACE = 0.15;
/** Share of the traces that are left out at random, so that none is relied on too much. */
const LEFT_OUT = 0.3;

function learnOnce(examples: WeighedExample[], places: Map<string, number>, seed: number): Float32Array {
  const random = makeRandom(seed);
  const outputs = examples[0]!.wanted.length;
  const values = new Float32Array((places.size + 1) * outputs);
  const changes = new Float32Array(values.length).fill(0.01);
  const known = examples.map(({ traces }) => traces.flatMap((trace) => places.get(trace) ?? []));
  for (let round = 0; round < ROUNDS; round++) {
    const pace = PACE * (1 - (0.9 * round) / ROUNDS);
    const order = known.map((_, index) => ({ index, place: random() })).sort((a, b) => a.place - b.place);
    for (const { index } of order) {
      const own = [0, ...known[index]!.filter(() => random() >= LEFT_OUT)];
      const share = shareOf(own);
      const sums = sumUp({ outputs, places, values }, own);
      for (const [output, isWanted] of examples[index]!.wanted.entries()) {
        const error = (toProbability(sums[output]!) - Number(isWanted)) * share;
        if (Math.abs(error) < 1e-3) continue;
        for (const place of own) {
          const at = place * outputs + output;
          changes[at]! += error * error;
          values[at]! -= (pace * error) / Math.sqrt(changes[at]!);
        }
      }
    }
  }
  return values;
}

/** Learns from examples several times, in another order each, and takes the mean. */
export function learnWeights(examples: WeighedExample[], times: number): Weights {
  const counts = new Map<string, number>();
  for (const { traces } of examples)
    for (const trace of traces) counts.set(trace, (counts.get(trace) ?? 0) + 1);
  const known = [...counts].filter(([, count]) => count >= FEWEST).map(([trace]) => trace);
  const places = new Map(known.map((trace, index) => [trace, index + 1]));
  const all = Array.from({ length: times }, (_, index) => learnOnce(examples, places, index + 1));
  const values = all[0]!.map((_, at) => all.reduce((sum, one) => sum + one[at]!, 0) / times);
  return { outputs: examples[0]!.wanted.length, places, values };
}
