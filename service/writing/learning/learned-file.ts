import { readFileSync, writeFileSync } from 'node:fs';
import { deserialize, serialize } from 'node:v8';
import { gunzipSync, gzipSync } from 'node:zlib';
import type { Learned } from './network.ts';
import type { Weights } from './weights.ts';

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

const write = (file: URL, content: unknown) => writeFileSync(file, gzipSync(serialize(content)));
const read = (file: URL) => deserialize(gunzipSync(readFileSync(file)));

export const writeNetworks = (file: URL, networks: Learned[]) => write(file, networks.map(packAll));
export const readNetworks = (file: URL): Learned[] => read(file).map(unpackAll);

const packWeights = ({ outputs, places, values }: Weights) => ({
  outputs,
  known: [...places.keys()].join('\n'),
  values: pack(values, places.size + 1),
});

function unpackWeights({ outputs, known, values }: ReturnType<typeof packWeights>): Weights {
  const places = new Map(known.split('\n').map((trace, index) => [trace, index + 1]));
  return { outputs, places, values: unpack(values) };
}

export const writeWeights = (file: URL, weights: Weights[]) => write(file, weights.map(packWeights));
export const readWeights = (file: URL): Weights[] => read(file).map(unpackWeights);
