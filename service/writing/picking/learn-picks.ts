import { isMainThread, parentPort, workerData } from 'node:worker_threads';
import {
  learnSideBySide,
  learnWithMemory,
  type MemoryExample,
  placesOfTraces,
} from '../learning/learn-with-memory.ts';
import { writeMemoryNetwork } from '../learning/learned-file.ts';
import type { MemoryNetwork, WordTrail } from '../learning/memory-network.ts';
import { emptyTable, rowAt } from '../learning/products.ts';
import { makeRandom } from '../learning/random.ts';
import { tracesIn } from '../learning/traces.ts';
import { learnTalks, readHalf, readTalks, toHeard } from '../sorting/learn.ts';
import { type MarkedTalk, readMarked } from '../sorting/marked.ts';
import { sortBy, toProbability } from '../sorting/sort-talk.ts';
import { PICKS_FILE } from './pick.ts';
import { SAID, trailsOfPick } from './trails.ts';

// Learns which sentences of a talk a note should hold, from the marked talks: `npx node service/writing/picking/learn-picks.ts`. How
// each sentence is read comes from a network that has learned the other half of the talks, since those that it knows are read
// better than any others.

/** A talk as one of its notes is picked from it. */
interface Example {
  trails: WordTrail[];
  /** For each sentence whether the note should hold it. */
  wanted: boolean[];
}

const toExamples = (
  { side, categories, sentences }: MarkedTalk,
  at: number,
  network: MemoryNetwork,
): Example[] => {
  const heard = toHeard(sentences, at % 3 > 0);
  const sorted = sortBy(network, heard);
  return categories.map((category, place) => ({
    trails: trailsOfPick(heard, sorted, category, side),
    wanted: sentences.map((sentence) => sentence.categories.includes(place)),
  }));
};

const toMemoryExamples = (examples: Example[]): MemoryExample[] =>
  examples.map(({ trails, wanted }) => ({
    trails,
    errorsOf: (outputs) => outputs.map((output, at) => toProbability(output) - Number(wanted[at])),
  }));

const PLAN = { traces: 48, words: 32, memory: 48, outputs: 1, rounds: 5 };

interface Job {
  learnsPicks: true;
  seed: number;
  halves: [MemoryNetwork, MemoryNetwork];
}

/** Fewest and most sentences of an excerpt, and how many there are of each talk. */
const [SHORTEST, LONGEST, EXCERPTS] = [2, 14, 3];

/** Some sentences of a talk, since people also try a recording with hardly more. */
function excerptOf(talk: MarkedTalk, random: () => number): MarkedTalk {
  const length = SHORTEST + Math.floor(random() * (LONGEST - SHORTEST));
  const start = Math.floor(random() * Math.max(1, talk.sentences.length - length));
  return { ...talk, sentences: talk.sentences.slice(start, start + length) };
}

/** Talks of other kinds than those from which sentences are learned, such as exit talks. */
const readOthers = () => readMarked(new URL('../sorting/other-talks/', import.meta.url));

const readExamples = (halves: [MemoryNetwork, MemoryNetwork]): MemoryExample[] =>
  ([0, 1] as const).flatMap((half) => {
    const random = makeRandom(half + 1);
    const talks = [...readHalf(half), ...readOthers().filter((_, at) => at % 2 === half)];
    const excerpts = Array.from({ length: EXCERPTS }, () =>
      talks.map((talk) => excerptOf(talk, random)),
    ).flat();
    return toMemoryExamples(
      [...talks, ...excerpts].flatMap((talk, at) => toExamples(talk, at, halves[1 - half]!)),
    );
  });

/** All from which picks are learned. */
export const readPickExamples = () => [...readTalks(), ...readOthers()];

/** Fewest sentences in which something is said that is worth knowing. */
const FEWEST = 20;

/** A network without what is seldom said: it tells hardly anything, and takes nearly all the room. */
function withoutRare({ places, versions }: MemoryNetwork): MemoryNetwork {
  const counts = new Map<string, number>();
  for (const { text } of readPickExamples().flatMap(({ sentences }) => sentences))
    for (const trace of tracesIn(text, SAID)) counts.set(trace, (counts.get(trace) ?? 0) + 1);
  const kept = [...places].filter(([trace]) => !trace.startsWith(SAID) || counts.get(trace)! >= FEWEST);
  return {
    places: new Map(kept.map(([trace], place) => [trace, place])),
    versions: versions.map((parts) => {
      const traces = emptyTable(kept.length, parts.traces.columns);
      for (const [row, [, place]] of kept.entries())
        rowAt(traces, row).values.set(rowAt(parts.traces, place).values);
      return { ...parts, traces };
    }),
  };
}

if (!isMainThread && workerData?.learnsPicks) {
  const { halves, seed } = workerData as Job;
  parentPort!.postMessage(learnWithMemory(readExamples(halves), PLAN, makeRandom(seed)));
} else if (import.meta.main) {
  const halves = await Promise.all([learnTalks(0, [1]), learnTalks(1, [1])]);
  const jobs = [1, 2].map((seed): Job => ({ learnsPicks: true, seed, halves }));
  const versions = await learnSideBySide(new URL(import.meta.url), jobs);
  const places = placesOfTraces(readExamples(halves));
  writeMemoryNetwork(PICKS_FILE, withoutRare({ places, versions }), readPickExamples());
}
