import { readFileSync, writeFileSync } from 'node:fs';
import { deserialize, serialize } from 'node:v8';
import { gunzipSync, gzipSync } from 'node:zlib';
import type { Learned } from './network.ts';

/** What was learned from marked talks and categories. */
interface Knowledge {
  talks: Learned;
  categories: Learned;
}

const FILE = new URL('./learned.bin', import.meta.url);

/** Numbers as whole ones from -127 to 127, each row with the size of its steps. A quarter of the room is enough for them. */
interface Packed {
  steps: Float32Array;
  values: Int8Array;
}

function pack(numbers: Float32Array, rows: number): Packed {
  const length = numbers.length / rows;
  const steps = new Float32Array(rows);
  const values = new Int8Array(numbers.length);
  for (let row = 0; row < rows; row++) {
    const own = numbers.subarray(row * length, (row + 1) * length);
    const step = own.reduce((most, number) => Math.max(most, Math.abs(number)), 0) / 127 || 1;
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

function unpackAll({ known, traces, weights, ...others }: ReturnType<typeof packAll>): Learned {
  const places = new Map(known.split('\n').map((trace, place) => [trace, place]));
  return { ...others, places, traces: unpack(traces), weights: unpack(weights) };
}

export const saveKnowledge = ({ talks, categories }: Knowledge) =>
  writeFileSync(FILE, gzipSync(serialize([packAll(talks), packAll(categories)])));

let knowledge: Knowledge | undefined;

/** What was learned. It is read once it is needed. */
export function readKnowledge(): Knowledge {
  if (!knowledge) {
    const [talks, categories] = deserialize(gunzipSync(readFileSync(FILE))).map(unpackAll);
    knowledge = { talks, categories };
  }
  return knowledge;
}
