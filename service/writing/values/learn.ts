import { findMentions } from '../amounts/mentions.ts';
import { isMentionOf, ROLES, type Values } from '../amounts/roles.ts';
import { learnNetwork } from '../learning/learn-network.ts';
import { writeNetworks } from '../learning/learned-file.ts';
import type { Learned, Trail } from '../learning/network.ts';
import { makeRandom } from '../learning/random.ts';
import type { Spoken } from '../reading/remarks.ts';
import { readMarked } from '../sorting/marked.ts';
import { composeTalks } from './compose-talks.ts';
import { readValueTalks, sentencesOfTalk, type Teller } from './marked-talks.ts';
import { chancesAt, trailsOfMentions, VALUES_FILE } from './weigh-mentions.ts';

// Learns which amounts and times are values of fields, from the talks in `talks` and the marked ones in
// `../sorting/talks`, which takes a minute: `npx node service/writing/values/learn.ts`. Then
// `npx node service/writing/values/measure.ts` tells how many are found in talks that aren't among them.

interface Taught {
  isClient: boolean;
  /** Country of the guest's phone number, where it is known. */
  country?: string;
  sentences: Spoken[];
  values: Values;
}

/** Talk as the network reads it, and the roles that each of its amounts and times has. */
interface Example {
  trails: Trail[];
  wanted: boolean[][];
}

function toExample({ isClient, country, sentences, values }: Taught): Example {
  const mentions = findMentions(
    sentences.map(({ text }) => text),
    country ? [country] : [],
  );
  return {
    trails: trailsOfMentions(sentences, mentions, isClient),
    wanted: mentions.map((mention) =>
      ROLES.map((role) => values[role]?.some((value) => isMentionOf(mention, role, value)) ?? false),
    ),
  };
}

/** How much too high each output is. */
function errorsIn(outputs: Float32Array, { wanted }: Example): Float32Array {
  const errors = wanted.flatMap((roles, place) => {
    const all = [...roles, !roles.includes(true)];
    const share = 1 / all.filter(Boolean).length;
    return chancesAt(outputs, place).map((chance, at) => chance - (all[at] ? share : 0));
  });
  return Float32Array.from(errors);
}

/** One network that puts out the mean of several. They know the same traces, as they learned from the same examples. */
function join(networks: Learned[]): Learned {
  const [first] = networks as [Learned];
  /** Rows of hidden values, side by side. */
  const beside = (part: 'traces' | 'bias' | 'weights', share = 1) => {
    const { hidden } = first;
    const size = hidden * networks.length;
    const joined = new Float32Array(first[part].length * networks.length);
    for (const [place, network] of networks.entries())
      for (const [at, value] of network[part].entries())
        joined[Math.floor(at / hidden) * size + place * hidden + (at % hidden)] = value * share;
    return joined;
  };
  return {
    ...first,
    hidden: first.hidden * networks.length,
    traces: beside('traces'),
    bias: beside('bias'),
    weights: beside('weights', 1 / networks.length),
    outputBias: first.outputBias.map(
      (_, at) => networks.reduce((sum, { outputBias }) => sum + outputBias[at]!, 0) / networks.length,
    ),
  };
}

/** Share of the traces that weigh least, and steps up to the greatest number of each other. They cost next to nothing, and halve the file. */
const [LIGHT, STEPS] = [0.4, 15];

/** A network without the traces that weigh least, in numbers that take little room. */
function shrink({ places, traces, ...others }: Learned): Learned {
  const rows = [...places].map(([trace, place]) => {
    const row = traces.subarray(place * others.hidden, (place + 1) * others.hidden);
    return { trace, row, weight: Math.hypot(...row), step: Math.max(...row.map(Math.abs)) / STEPS };
  });
  const kept = rows.toSorted((a, b) => b.weight - a.weight).slice(0, rows.length * (1 - LIGHT));
  return {
    ...others,
    places: new Map(kept.map(({ trace }, place) => [trace, place])),
    traces: Float32Array.from(
      kept.flatMap(({ row, step }) => [...row].map((value) => Math.round(value / step) * step)),
    ),
  };
}

/** How often everything is learned anew. What only one network believes, the others outvote. */
const TIMES = 3;

function learnFrom(talks: Taught[]): Learned {
  const examples = talks.map(toExample).map((example) => ({
    trails: example.trails,
    errorsOf: (outputs: Float32Array) => errorsIn(outputs, example),
  }));
  const plan = { outputs: ROLES.length + 1, hidden: 24, rounds: 12 };
  return shrink(
    join(Array.from({ length: TIMES }, (_, seed) => learnNetwork(examples, plan, makeRandom(seed + 3)))),
  );
}

/** Talks as they are heard: with speakers told apart, and without. */
const TELLERS: Teller[] = ['nothing', 'names'];

/** Talks that are put together from phrases. */
const COMPOSED = 1600;

function readTaught(): Taught[] {
  const marked = readMarked(new URL('../sorting/talks/', import.meta.url))
    .filter(({ side }) => side !== 'reference')
    .map(({ side, sentences, values }) => ({
      isClient: side === 'client',
      sentences: sentences.map(({ line, text }) => ({ line, text, speaker: '', isTeam: false })),
      values,
    }));
  const others = [...readValueTalks(new URL('./talks/', import.meta.url)), ...composeTalks(COMPOSED)];
  return [
    ...marked,
    ...others.flatMap((talk) =>
      TELLERS.map((teller) => ({ ...talk, sentences: sentencesOfTalk(talk, teller) })),
    ),
  ];
}

/** Of how many talks one is read to know whether they are still read in the same way. All of them take ten seconds. */
const READ_AGAIN = 20;

/** All talks, some of them as they are learned. */
export const readValueExamples = () =>
  readTaught().map((talk, index) => (index % READ_AGAIN === 0 ? toExample(talk) : talk));

if (import.meta.main) writeNetworks(VALUES_FILE, [learnFrom(readTaught())], readValueExamples());
