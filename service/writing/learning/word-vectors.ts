import { readFileSync } from 'node:fs';
import { deserialize } from 'node:v8';
import { gunzipSync } from 'node:zlib';
import type { Table } from './products.ts';

// What words mean, as a hundred numbers each: words that people use alike have similar ones. They are the GloVe vectors of Jeffrey
// Pennington, Richard Socher and Christopher Manning, which are in the public domain (Public Domain Dedication and License 1.0).
// `make-word-vectors.ts` makes the file of them.

export const VECTORS_FILE = new URL('./word-vectors.bin', import.meta.url);

/** Numbers of a word. */
export const VECTOR_LENGTH = 100;

export interface WordVectors {
  /** The words, one a line. */
  words: string;
  /** Numbers of one word after the other, in steps. */
  values: Int8Array;
  step: number;
}

let known: { places: Map<string, number>; vectors: WordVectors } | undefined;

/** All vectors, which are read once, when they are needed. */
function readVectors() {
  if (known) return known;
  const vectors = deserialize(gunzipSync(readFileSync(VECTORS_FILE))) as WordVectors;
  known = { places: new Map(vectors.words.split('\n').map((word, place) => [word, place])), vectors };
  return known;
}

const WORD = /n['’]t\b|['’](?:s|re|ve|d|ll|m)\b|\p{L}+?(?=n['’]t\b)|\p{L}+|\d+|[^\s\p{L}\d]/gu;

/** Places of a text's words among those whose meaning is known: "don't" is "do" and "n't". */
export function wordsIn(text: string): number[] {
  const { places } = readVectors();
  const words = text.toLowerCase().match(WORD) ?? [];
  return words.flatMap((word) => places.get(word.replace('’', "'")) ?? []);
}

/** Numbers of words in a row each, with a 1 behind them. */
export function vectorsOf(words: number[]): Table {
  const { step, values } = readVectors().vectors;
  const columns = VECTOR_LENGTH + 1;
  const table = { columns, values: new Float32Array(words.length * columns).fill(1) };
  for (const [row, word] of words.entries())
    for (let at = 0; at < VECTOR_LENGTH; at++)
      table.values[row * columns + at] = values[word * VECTOR_LENGTH + at]! * step;
  return table;
}

/** Mean of what some words mean, with a length of 1. Words that stand everywhere come first among the known ones, and count less. */
function meanOf(words: number[]): Float32Array {
  const { values } = readVectors().vectors;
  const mean = new Float32Array(VECTOR_LENGTH);
  for (const word of words) {
    const weight = Math.log(1 + word / RANK_OF_COMMON);
    for (let at = 0; at < VECTOR_LENGTH; at++) mean[at]! += weight * values[word * VECTOR_LENGTH + at]!;
  }
  const length = Math.hypot(...mean) || 1;
  return mean.map((value) => value / length);
}

/** Place among the known words up to which they say little: "the", "would", "very". */
const RANK_OF_COMMON = 200;

/** How alike some words and each of several texts are in what they mean, from 0 to 1. */
export function likenessOf(words: number[], texts: number[][]): number[] {
  const wanted = meanOf(words);
  return texts.map((text) =>
    Math.max(
      0,
      meanOf(text).reduce((sum, value, at) => sum + value * wanted[at]!, 0),
    ),
  );
}
