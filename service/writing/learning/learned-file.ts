import { createHash } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { deserialize, serialize } from 'node:v8';
import { gunzipSync, gzipSync } from 'node:zlib';
import type { MemoryNetwork, Parts } from './memory-network.ts';
import type { Learned } from './network.ts';
import { rowsOf, type Table } from './products.ts';
import type { Weights } from './weights.ts';

/** Numbers as whole ones, each row with the size of its steps. A quarter of the room is enough for them. */
interface Packed {
  steps: Float32Array;
  values: Int8Array;
}

/** Steps up to the greatest number of a row. */
const STEPS = 127;
/** The same for traces of which there are many. It changes nothing in what is read, and saves a third of the file. */
const FEW_STEPS = 15;

function pack(numbers: Float32Array, rows: number, count = STEPS): Packed {
  const length = numbers.length / rows;
  const steps = new Float32Array(rows);
  const values = new Int8Array(numbers.length);
  for (let row = 0; row < rows; row++) {
    const own = numbers.subarray(row * length, (row + 1) * length);
    const step = own.reduce((most, number) => Math.max(most, Math.abs(number)), 0) / count || 1;
    steps[row] = step;
    for (const [place, number] of own.entries()) values[row * length + place] = Math.round(number / step);
  }
  return { steps, values };
}

function unpack({ steps, values }: Packed): Float32Array {
  const length = values.length / steps.length;
  const numbers = new Float32Array(values.length);
  for (const [row, step] of steps.entries())
    for (let place = row * length; place < (row + 1) * length; place++)
      numbers[place] = values[place]! * step;
  return numbers;
}

const packAll = ({ places, traces, weights, ...others }: Learned) => ({
  ...others,
  known: [...places.keys()].join('\n'),
  traces: pack(traces, places.size),
  weights: pack(weights, others.outputs),
});

const placesIn = (known: string) => new Map(known.split('\n').map((trace, place) => [trace, place]));

const unpackAll = ({ known, traces, weights, ...others }: ReturnType<typeof packAll>): Learned => ({
  ...others,
  places: placesIn(known),
  traces: unpack(traces),
  weights: unpack(weights),
});

/** Examples as a learner sees them: their traces, and what is wanted of each. */
type Examples = readonly unknown[];

/** Short for all examples. It changes with a marked text, and with the way in which texts are read. */
function digestOf(examples: Examples): string {
  const hash = createHash('sha256');
  for (const example of examples) hash.update(`${JSON.stringify(example)}\n`);
  return hash.digest('hex');
}

/** What a file holds: the things that were learned, and what they were learned from. */
interface Content<Thing> {
  things: Thing[];
  examples: string;
}

function write(file: URL, things: unknown[], examples: Examples): void {
  const content: Content<unknown> = { things, examples: digestOf(examples) };
  writeFileSync(file, gzipSync(serialize(content)));
}

const read = <Thing>(file: URL): Content<Thing> => deserialize(gunzipSync(readFileSync(file)));

const known = new Map<string, unknown[]>();

/** The things of a file, which is read once, when it is needed. */
function thingsIn<Packed, Thing>(file: URL, unpackThing: (packed: Packed) => Thing): Thing[] {
  const things = known.get(file.href) ?? read<Packed>(file).things.map(unpackThing);
  known.set(file.href, things);
  return things as Thing[];
}

/** Whether the examples of what a file holds, or the way in which they are read, have changed since. */
export const isStale = (file: URL, examples: Examples): boolean => read(file).examples !== digestOf(examples);

export const writeNetworks = (file: URL, networks: Learned[], examples: Examples) =>
  write(file, networks.map(packAll), examples);
export const readNetworks = (file: URL): Learned[] => thingsIn(file, unpackAll);

const changeParts = <From, To>(parts: Record<keyof Parts, From>, change: (part: From, name: string) => To) =>
  Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, change(part, name)])) as Record<
    keyof Parts,
    To
  >;

const packMemoryNetwork = ({ places, versions }: MemoryNetwork) => ({
  known: [...places.keys()].join('\n'),
  versions: versions.map((parts) =>
    changeParts(parts, (table: Table, name) =>
      pack(table.values, rowsOf(table), name === 'traces' ? FEW_STEPS : STEPS),
    ),
  ),
});

const unpackMemoryNetwork = ({ known, versions }: ReturnType<typeof packMemoryNetwork>): MemoryNetwork => ({
  places: placesIn(known),
  versions: versions.map((parts) =>
    changeParts(parts, (packed) => ({
      columns: packed.values.length / packed.steps.length,
      values: unpack(packed),
    })),
  ),
});

export const writeMemoryNetwork = (file: URL, network: MemoryNetwork, examples: Examples) =>
  write(file, [packMemoryNetwork(network)], examples);
export const readMemoryNetwork = (file: URL): MemoryNetwork => thingsIn(file, unpackMemoryNetwork)[0]!;

const packWeights = ({ outputs, places, values }: Weights) => ({
  outputs,
  known: [...places.keys()].join('\n'),
  values: pack(values, places.size + 1),
});

function unpackWeights({ outputs, known, values }: ReturnType<typeof packWeights>): Weights {
  const places = new Map(known.split('\n').map((trace, index) => [trace, index + 1]));
  return { outputs, places, values: unpack(values) };
}

export const writeWeights = (file: URL, weights: Weights[], examples: Examples) =>
  write(file, weights.map(packWeights), examples);
export const readWeights = (file: URL): Weights[] => thingsIn(file, unpackWeights);
