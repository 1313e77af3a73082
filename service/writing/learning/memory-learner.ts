import {
  type KnownText,
  type Parts,
  type Reading,
  readKnown,
  scaleOf,
  toKnownText,
  type Way,
  type WordTrail,
} from './memory-network.ts';
import { addProducts, emptyTable, reverse, rowAt, rowsOf, type Table, turn } from './products.ts';
import { VECTOR_LENGTH } from './word-vectors.ts';

/** How many numbers stand for a text's traces, for its words, and for what is in mind, and how many are put out. */
export interface Sizes {
  traces: number;
  words: number;
  memory: number;
  outputs: number;
}

/** Shares of the traces, of the words, and of the numbers in between that are left out at random, so that none is relied on too much. */
const LEFT_OUT = { trace: 0.3, word: 0.15, number: 0.35 };
/** How much of the last errors counts for the next step, and for its length. */
const [KEPT, KEPT_SQUARES] = [0.9, 0.99];
/** Steps of a trace, compared with those of all other parts: each is seldom met. */
const PACE_OF_TRACES = 5;

type Part = keyof Parts;

/** What makes up for the numbers that are left out. */
const KEPT_SCALE = 1 / (1 - LEFT_OUT.number);

/** Passes errors on to the numbers that were not left out. Those that are 0 anyway have none. */
function passDropped(errors: Float32Array, values: Float32Array): void {
  for (let at = 0; at < errors.length; at++) errors[at] = values[at] === 0 ? 0 : errors[at]! * KEPT_SCALE;
}

/** Learns from examples: each step moves what has been learned a little against the errors that it makes. */
export class MemoryLearner {
  readonly parts: Parts;
  readonly #places: Map<string, number>;
  readonly #random: () => number;
  /** Tables of the same shapes: errors since the last step, and means of all errors before and of their squares. */
  readonly #errors: Parts;
  readonly #means: Parts;
  readonly #squares: Parts;
  /** The tables with their rows as columns, by which errors go back. */
  #turned: Partial<Parts> = {};
  /** Traces that have errors. */
  readonly #met = new Set<number>();
  readonly #known = new WeakMap<WordTrail, KnownText>();

  constructor(places: Map<string, number>, { traces, words, memory, outputs }: Sizes, random: () => number) {
    this.#places = places;
    this.#random = random;
    const text = traces + words + 1;
    const makeParts = (make: (rows: number, columns: number) => Table): Parts => ({
      traces: make(places.size, traces),
      words: make(VECTOR_LENGTH + 1, words),
      textsOnward: make(text, 3 * memory),
      memoryOnward: make(memory, 3 * memory),
      textsBack: make(text, 3 * memory),
      memoryBack: make(memory, 3 * memory),
      outputs: make(2 * memory + text, outputs),
    });
    this.parts = makeParts((rows, columns) => {
      const spread = 1 / Math.sqrt(Math.min(rows, 100));
      return {
        columns,
        values: Float32Array.from({ length: rows * columns }, () => (random() * 2 - 1) * spread),
      };
    });
    this.#errors = makeParts(emptyTable);
    this.#means = makeParts(emptyTable);
    this.#squares = makeParts(emptyTable);
  }

  /** A text without some of its traces and words. */
  #partOf(trail: WordTrail): KnownText {
    const known = this.#known.get(trail) ?? toKnownText(this.#places, trail);
    this.#known.set(trail, known);
    return {
      traces: known.traces.filter(() => this.#random() >= LEFT_OUT.trace),
      words: known.words.filter(() => this.#random() >= LEFT_OUT.word),
    };
  }

  /** Leaves out numbers, and makes up for it with the others. */
  readonly #drop = (values: Float32Array): void => {
    for (let at = 0; at < values.length; at++)
      values[at] = this.#random() < LEFT_OUT.number ? 0 : values[at]! * KEPT_SCALE;
  };

  /** Notes the errors of a part, and returns those of what it was multiplied by. */
  #passBack(part: Part, times: Table, errors: Table): Table {
    addProducts(this.#errors[part], turn(times), errors);
    const behind = emptyTable(rowsOf(times), times.columns);
    this.#turned[part] ??= turn(this.parts[part]);
    addProducts(behind, errors, this.#turned[part]);
    return behind;
  }

  /** Goes back on a way, with the errors of what was in mind after each text. Returns those of the texts. */
  #goBack({ texts, gates, recalled, memory }: Way, errors: Table, ofTexts: Part, ofMemory: Part): Table {
    const [count, size] = [rowsOf(texts), memory.columns];
    const gateErrors = emptyTable(count, 3 * size);
    const recalledErrors = emptyTable(count, 3 * size);
    this.#turned[ofMemory] ??= turn(this.parts[ofMemory]);
    let later = emptyTable(1, size);
    for (let index = count - 1; index >= 0; index--) {
      const before = rowAt(memory, index).values;
      const own = rowAt(gates, index).values;
      const old = rowAt(recalled, index).values;
      const ofGates = rowAt(gateErrors, index).values;
      const ofRecalled = rowAt(recalledErrors, index);
      const earlier = emptyTable(1, size);
      for (let unit = 0; unit < size; unit++) {
        const [atStay, atNew] = [unit + size, unit + 2 * size];
        const [recall, stay, fresh] = [own[unit]!, own[atStay]!, own[atNew]!];
        const error = errors.values[index * size + unit]! + later.values[unit]!;
        const ofFresh = error * (1 - stay) * (1 - fresh * fresh);
        ofGates[unit] = ofFresh * old[atNew]! * recall * (1 - recall);
        ofGates[atStay] = error * (before[unit]! - fresh) * stay * (1 - stay);
        ofGates[atNew] = ofFresh;
        ofRecalled.values[unit] = ofGates[unit]!;
        ofRecalled.values[atStay] = ofGates[atStay]!;
        ofRecalled.values[atNew] = ofFresh * recall;
        earlier.values[unit] = error * stay;
      }
      addProducts(earlier, ofRecalled, this.#turned[ofMemory]);
      later = earlier;
    }
    const remembered = { columns: size, values: memory.values.subarray(0, count * size) };
    addProducts(this.#errors[ofMemory], turn(remembered), recalledErrors);
    return this.#passBack(ofTexts, texts, gateErrors);
  }

  /** Errors of what the texts tell, by what is put out for them, and by what they leave in mind for others. */
  #errorsOfTexts({ onward, back, views }: Reading, viewErrors: Table): Table {
    const [count, size] = [rowsOf(views), onward.memory.columns];
    const [ofOnward, ofBack] = [emptyTable(count, size), emptyTable(count, size)];
    for (let index = 0; index < count; index++) {
      const inMind = rowAt(viewErrors, index).values.subarray(0, 2 * size);
      passDropped(inMind, rowAt(views, index).values);
      rowAt(ofOnward, index).values.set(inMind.subarray(0, size));
      rowAt(ofBack, count - 1 - index).values.set(inMind.subarray(size));
    }
    const fromOnward = this.#goBack(onward, ofOnward, 'textsOnward', 'memoryOnward');
    const fromBack = reverse(this.#goBack(back, ofBack, 'textsBack', 'memoryBack'));
    const errors = emptyTable(count, onward.texts.columns);
    for (let index = 0; index < count; index++) {
      const own = rowAt(errors, index).values;
      const direct = rowAt(viewErrors, index).values.subarray(2 * size);
      const [before, after] = [rowAt(fromOnward, index).values, rowAt(fromBack, index).values];
      for (let unit = 0; unit < own.length; unit++) own[unit] = direct[unit]! + before[unit]! + after[unit]!;
      passDropped(own, rowAt(onward.texts, index).values);
    }
    return errors;
  }

  /** Learns from one series. `errorsOf` tells for each output how much too high it is. */
  learn(trails: WordTrail[], errorsOf: (outputs: Float32Array) => Float32Array): void {
    const texts = trails.map((trail) => this.#partOf(trail));
    const reading = readKnown(this.parts, texts, this.#drop);
    const { vectors, tellers, views, outputs } = reading;
    const errors = { columns: outputs.columns, values: errorsOf(outputs.values) };
    const textErrors = this.#errorsOfTexts(reading, this.#passBack('outputs', views, errors));

    const [ofTraces, size] = [this.#errors.traces, this.parts.words.columns];
    const meaningErrors = emptyTable(rowsOf(vectors), size);
    for (const [index, text] of texts.entries()) {
      const own = rowAt(textErrors, index).values;
      const scale = scaleOf(text);
      for (const place of text.traces) {
        this.#met.add(place);
        const at = place * ofTraces.columns;
        for (let unit = 0; unit < ofTraces.columns; unit++) ofTraces.values[at + unit]! += own[unit]! * scale;
      }
      for (let unit = 0; unit < size; unit++) {
        const teller = tellers[index * size + unit]!;
        if (teller >= 0) meaningErrors.values[teller * size + unit]! += own[ofTraces.columns + unit]!;
      }
    }
    addProducts(this.#errors.words, turn(vectors), meaningErrors);
  }

  /** Moves numbers of a part against their errors, which are 0 then. */
  #change(part: Part, pace: number, from: number, to: number): void {
    const [values, errors, means, squares] = [this.parts, this.#errors, this.#means, this.#squares].map(
      (parts) => parts[part].values,
    ) as [Float32Array, Float32Array, Float32Array, Float32Array];
    for (let at = from; at < to; at++) {
      const error = errors[at]!;
      const mean = KEPT * means[at]! + (1 - KEPT) * error;
      const square = KEPT_SQUARES * squares[at]! + (1 - KEPT_SQUARES) * error * error;
      means[at] = mean;
      squares[at] = square;
      values[at]! -= (pace * mean) / (Math.sqrt(square) + 1e-6);
      errors[at] = 0;
    }
  }

  /** Changes what has been learned by all examples since the last step. */
  step(pace: number): void {
    const { traces, ...others } = this.parts;
    for (const part of Object.keys(others) as Part[])
      this.#change(part, pace, 0, others[part as keyof typeof others].values.length);
    for (const place of this.#met)
      this.#change('traces', pace * PACE_OF_TRACES, place * traces.columns, (place + 1) * traces.columns);
    this.#met.clear();
    this.#turned = {};
  }
}
