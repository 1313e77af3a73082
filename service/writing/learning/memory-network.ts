import { addProducts, emptyTable, reverse, rowAt, rowsOf, type Table } from './products.ts';
import { vectorsOf } from './word-vectors.ts';

// A neural network that goes through a talk sentence by sentence, once from its start and once from its end, and keeps in mind
// what it needs of the rest. It knows what words mean even where no example had them (see `word-vectors.ts`). Where there are
// many examples, it reads better than the one in `network.ts`. Engineers would call it a recurrent one, with gates.

/** Text of a series: the traces that it leaves, and the places of its words among those whose meaning is known. */
export interface WordTrail {
  traces: string[];
  words: number[];
}

/** What a network has learned. Each table has a row for each number that goes in, and a column for each that comes out. */
export interface Parts {
  /** What each trace tells. */
  traces: Table;
  /** What the meaning of a word tells. */
  words: Table;
  /** What a text, and what is kept in mind, do to what is kept in mind, on the way from the start, and on that from the end. */
  textsOnward: Table;
  memoryOnward: Table;
  textsBack: Table;
  memoryBack: Table;
  /** What is put out for a text and what was in mind there. */
  outputs: Table;
}

export interface MemoryNetwork {
  /** Places of the traces that are known. */
  places: Map<string, number>;
  /** What was learned, each time anew. Their mean is read: what only one believes, the others outvote. */
  versions: Parts[];
}

/** Text with the places of its traces. */
export interface KnownText {
  traces: number[];
  words: number[];
}

export const toKnownText = (places: Map<string, number>, { traces, words }: WordTrail): KnownText => ({
  traces: traces.flatMap((trace) => places.get(trace) ?? []),
  words,
});

export const scaleOf = ({ traces }: KnownText) => 2 / Math.sqrt(Math.max(traces.length, 1));

/** What a way through a series has come to, as far as it is needed for learning, too. */
export interface Way {
  texts: Table;
  /** For each text how far what was in mind counts for what is new, how far it stays, and what is new. */
  gates: Table;
  /** What the memory has added to them. */
  recalled: Table;
  /** What is in mind before each text, and after the last one. */
  memory: Table;
}

const toShare = (value: number) => 1 / (1 + Math.exp(-value));

function goThrough(texts: Table, ofTexts: Table, ofMemory: Table): Way {
  const count = rowsOf(texts);
  const size = rowsOf(ofMemory);
  const [gates, recalled] = [emptyTable(count, 3 * size), emptyTable(count, 3 * size)];
  const memory = emptyTable(count + 1, size);
  addProducts(gates, texts, ofTexts);
  for (let index = 0; index < count; index++) {
    const before = rowAt(memory, index).values;
    const after = rowAt(memory, index + 1).values;
    const own = rowAt(gates, index).values;
    const old = rowAt(recalled, index);
    addProducts(old, { columns: size, values: before }, ofMemory);
    for (let unit = 0; unit < size; unit++) {
      const [atStay, atNew] = [unit + size, unit + 2 * size];
      const recall = toShare(own[unit]! + old.values[unit]!);
      const stay = toShare(own[atStay]! + old.values[atStay]!);
      const fresh = Math.tanh(own[atNew]! + recall * old.values[atNew]!);
      after[unit] = fresh + stay * (before[unit]! - fresh);
      own[unit] = recall;
      own[atStay] = stay;
      own[atNew] = fresh;
    }
  }
  return { texts, gates, recalled, memory };
}

/** What comes of reading a series. */
export interface Reading {
  /** Words of the series, each once, with their vectors. */
  vectors: Table;
  /** For each text and each thing that words can tell, the row of the word that tells most of it, or -1. */
  tellers: Int32Array;
  onward: Way;
  back: Way;
  /** Each text with what was in mind there. */
  views: Table;
  outputs: Table;
}

/** Leaves out some of the numbers. */
type Drop = (values: Float32Array) => void;

/** Rows with the traces' part, the words' part, and a 1. */
function describe(
  { traces, words }: Parts,
  texts: KnownText[],
  drop?: Drop,
): Pick<Reading, 'vectors' | 'tellers'> & { table: Table } {
  const distinct = [...new Set(texts.flatMap((text) => text.words))];
  const rows = new Map(distinct.map((word, row) => [word, row]));
  const vectors = vectorsOf(distinct);
  const meanings = emptyTable(distinct.length, words.columns);
  addProducts(meanings, vectors, words);

  const table = emptyTable(texts.length, traces.columns + words.columns + 1);
  const tellers = new Int32Array(texts.length * words.columns).fill(-1);
  for (const [index, text] of texts.entries()) {
    const own = rowAt(table, index).values;
    const scale = scaleOf(text);
    for (const place of text.traces) {
      const from = place * traces.columns;
      for (let unit = 0; unit < traces.columns; unit++) own[unit]! += traces.values[from + unit]!;
    }
    for (let unit = 0; unit < traces.columns; unit++) own[unit] = Math.max(0, own[unit]! * scale);
    for (const word of text.words) {
      const row = rows.get(word)!;
      for (let unit = 0; unit < words.columns; unit++) {
        const told = meanings.values[row * words.columns + unit]!;
        if (told <= own[traces.columns + unit]!) continue;
        own[traces.columns + unit] = told;
        tellers[index * words.columns + unit] = row;
      }
    }
    drop?.(own);
    own[own.length - 1] = 1;
  }
  return { table, vectors, tellers };
}

/** Reads a series by the places of its traces and words. `drop` leaves out numbers at random. */
export function readKnown(parts: Parts, texts: KnownText[], drop?: Drop): Reading {
  const { table, vectors, tellers } = describe(parts, texts, drop);
  const onward = goThrough(table, parts.textsOnward, parts.memoryOnward);
  const back = goThrough(reverse(table), parts.textsBack, parts.memoryBack);
  const size = onward.memory.columns;
  const views = emptyTable(texts.length, table.columns + 2 * size);
  for (let index = 0; index < texts.length; index++) {
    const own = rowAt(views, index).values;
    own.set(rowAt(onward.memory, index + 1).values);
    own.set(rowAt(back.memory, texts.length - index).values, size);
    drop?.(own.subarray(0, 2 * size));
    own.set(rowAt(table, index).values, 2 * size);
  }
  const outputs = emptyTable(texts.length, parts.outputs.columns);
  addProducts(outputs, views, parts.outputs);
  return { vectors, tellers, onward, back, views, outputs };
}

/** What a network puts out for each text of a series, one text after the other. */
export function readWithMemory({ places, versions }: MemoryNetwork, trails: WordTrail[]): Float32Array {
  const texts = trails.map((trail) => toKnownText(places, trail));
  const all = versions.map((parts) => readKnown(parts, texts).outputs.values);
  return all[0]!.map((_, at) => all.reduce((sum, outputs) => sum + outputs[at]!, 0) / all.length);
}
