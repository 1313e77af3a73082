// A small neural network that reads texts by the words in them, and by what stands before and after. It learns from examples
// that people have marked (see `learn.ts`), and is quick enough to read an hour of talk in a moment. Engineers would call it a
// text classifier with a hidden layer, learning its training, and each round an epoch.

/** Text of a series, as the traces that it leaves: its words and the like. */
export interface Trail {
  traces: string[];
  /** Place of the question that it may answer, if there is one before it. */
  question?: number;
}

/** How a text is read beside itself: the one before, the one after, its question, and what is said earlier and later. */
const VIEWS = 6;
/** How much less a text counts for each place that it is further away. */
const FADING = 0.85;

/** What a network has learned. All numbers of one kind stand in one row, one trace or output after the other. */
export interface Learned {
  hidden: number;
  outputs: number;
  /** Places of the traces that are known. */
  places: Map<string, number>;
  traces: Float32Array;
  bias: Float32Array;
  weights: Float32Array;
  outputBias: Float32Array;
}

/** What comes of reading a series, as far as it is needed for learning, too. */
interface Reading {
  hidden: Float32Array;
  views: Float32Array;
  outputs: Float32Array;
}

const scaleOf = (known: number[]) => 2 / Math.sqrt(Math.max(known.length, 1));

/** Sum of the products of two rows. Four sums side by side take a third of the time of one. */
function multiply(a: Float32Array, atA: number, b: Float32Array, atB: number, length: number): number {
  let [first, second, third, fourth] = [0, 0, 0, 0];
  for (let place = 0; place < length; place += 4) {
    first += a[atA + place]! * b[atB + place]!;
    second += a[atA + place + 1]! * b[atB + place + 1]!;
    third += a[atA + place + 2]! * b[atB + place + 2]!;
    fourth += a[atA + place + 3]! * b[atB + place + 3]!;
  }
  return first + second + third + fourth;
}

/** Reads a series by the places of the traces in each text. `drop` leaves out hidden values at random. */
function readKnown(learned: Learned, trails: Trail[], known: number[][], drop?: () => boolean): Reading {
  const { hidden: size, outputs: count, traces, bias, weights, outputBias } = learned;
  const hidden = new Float32Array(trails.length * size);
  for (const [index, own] of known.entries()) {
    const [at, scale] = [index * size, scaleOf(own)];
    for (const place of own)
      for (let unit = 0; unit < size; unit++) hidden[at + unit]! += traces[place * size + unit]!;
    for (let unit = 0; unit < size; unit++) {
      const value = hidden[at + unit]! * scale + bias[unit]!;
      hidden[at + unit] = value > 0 && !drop?.() ? value : 0;
    }
  }
  const views = viewsOf(hidden, trails, size);
  const width = VIEWS * size;
  const outputs = new Float32Array(trails.length * count);
  for (let index = 0; index < trails.length; index++)
    for (let output = 0; output < count; output++)
      outputs[index * count + output] =
        outputBias[output]! + multiply(weights, output * width, views, index * width, width);
  return { hidden, views, outputs };
}

const placesOf = ({ places }: Learned, { traces }: Trail): number[] =>
  traces.flatMap((trace) => places.get(trace) ?? []);

/** What a network puts out for each text of a series, one text after the other. */
export const read = (learned: Learned, trails: Trail[]): Float32Array =>
  readKnown(
    learned,
    trails,
    trails.map((trail) => placesOf(learned, trail)),
  ).outputs;

/** Views of all that is said earlier, and later, with the direction in which it is gathered. */
const DIRECTIONS = [
  [4, 1],
  [5, -1],
] as const;

/** Texts of which each one has a view of its own: itself, the one before, the one after, and its question. */
const neighboursIn = (trails: Trail[]): [index: number, view: number, other: number][] =>
  trails.flatMap(({ question = -1 }, index) =>
    [index, index - 1, index + 1, question].flatMap((other, view): [number, number, number][] =>
      other >= 0 && other < trails.length ? [[index, view, other]] : [],
    ),
  );

/** For each text the hidden values of itself and of what stands around it. */
function viewsOf(hidden: Float32Array, trails: Trail[], size: number): Float32Array {
  const width = VIEWS * size;
  const views = new Float32Array(trails.length * width);
  for (const [index, view, other] of neighboursIn(trails))
    views.set(hidden.subarray(other * size, (other + 1) * size), index * width + view * size);
  for (const [view, step] of DIRECTIONS) {
    const sum = new Float32Array(size);
    let total = 0;
    const first = step === 1 ? 0 : trails.length - 1;
    for (let index = first; index >= 0 && index < trails.length; index += step) {
      if (total > 0)
        for (let unit = 0; unit < size; unit++)
          views[index * width + view * size + unit] = sum[unit]! / total;
      for (let unit = 0; unit < size; unit++)
        sum[unit] = FADING * (sum[unit]! + hidden[index * size + unit]!);
      total = FADING * (total + 1);
    }
  }
  return views;
}

/** Passes errors in views on to the hidden values from which they were made. */
function errorsBehind(errors: Float32Array, trails: Trail[], size: number): Float32Array {
  const width = VIEWS * size;
  const behind = new Float32Array(trails.length * size);
  for (const [index, view, other] of neighboursIn(trails))
    for (let unit = 0; unit < size; unit++)
      behind[other * size + unit]! += errors[index * width + view * size + unit]!;
  for (const [view, step] of DIRECTIONS) {
    // Each text was part of what stands behind it; going back, its share is gathered in the same way.
    const gathered = new Float32Array(size);
    const first = step === 1 ? trails.length - 1 : 0;
    for (let index = first; index >= 0 && index < trails.length; index -= step) {
      const before = step === 1 ? index : trails.length - 1 - index;
      const total = (FADING * (1 - FADING ** before)) / (1 - FADING);
      for (let unit = 0; unit < size; unit++) {
        behind[index * size + unit]! += FADING * gathered[unit]!;
        const own = before > 0 ? errors[index * width + view * size + unit]! / total : 0;
        gathered[unit] = FADING * gathered[unit]! + own;
      }
    }
  }
  return behind;
}

type Kind = 'traces' | 'bias' | 'weights' | 'outputBias';

/** Error of an output that teaches nothing any more. */
const LEAST_ERROR = 0.001;

/** Learns from examples: each step moves what has been learned a little against the errors that it makes. */
export class Learner {
  readonly learned: Learned;
  /** For each kind of number, how much it has changed so far: what has changed much, changes less. */
  readonly #changes: Record<Kind, Float32Array>;
  /** Errors of the series from which is learned. They are 0 in between. */
  readonly #errors: Record<Kind, Float32Array>;
  /** Places of the traces of each text, as it is read many times. */
  readonly #known = new WeakMap<Trail, number[]>();

  constructor(known: string[], hidden: number, outputs: number, random: () => number) {
    const filled = (length: number, spread: number) =>
      Float32Array.from({ length }, () => (random() * 2 - 1) * spread);
    const width = VIEWS * hidden;
    this.learned = {
      hidden,
      outputs,
      places: new Map(known.map((trace, place) => [trace, place])),
      traces: filled(known.length * hidden, 0.1),
      bias: new Float32Array(hidden),
      weights: filled(outputs * width, 1 / Math.sqrt(width)),
      outputBias: new Float32Array(outputs),
    };
    const { traces, bias, weights, outputBias } = this.learned;
    const likeAll = (value: number) => {
      const like = ({ length }: Float32Array) => new Float32Array(length).fill(value);
      return { traces: like(traces), bias: like(bias), weights: like(weights), outputBias: like(outputBias) };
    };
    this.#changes = likeAll(1e-4);
    this.#errors = likeAll(0);
  }

  #knownIn(trail: Trail): number[] {
    const known = this.#known.get(trail) ?? placesOf(this.learned, trail);
    this.#known.set(trail, known);
    return known;
  }

  /** Moves numbers of a kind against their errors, which are 0 then. */
  #change(kind: Kind, pace: number, from = 0, to = this.learned[kind].length): void {
    const [values, changes, errors] = [this.learned[kind], this.#changes[kind], this.#errors[kind]];
    for (let at = from; at < to; at++) {
      const error = errors[at]!;
      if (error === 0) continue;
      changes[at]! += error * error;
      values[at]! -= (pace * error) / Math.sqrt(changes[at]!);
      errors[at] = 0;
    }
  }

  /** Learns from one series. `errorsOf` tells for each output how much too high it is. */
  learn(
    trails: Trail[],
    errorsOf: (outputs: Float32Array) => Float32Array,
    pace: number,
    drop: (part: 'trace' | 'hidden') => boolean,
  ): void {
    const { hidden: size, outputs: count, weights } = this.learned;
    const known = trails.map((trail) => this.#knownIn(trail).filter(() => !drop('trace')));
    const { hidden, views, outputs } = readKnown(this.learned, trails, known, () => drop('hidden'));
    const errors = errorsOf(outputs);
    const width = VIEWS * size;
    const viewErrors = new Float32Array(views.length);
    const {
      traces: traceErrors,
      bias: biasErrors,
      weights: weightErrors,
      outputBias: outputErrors,
    } = this.#errors;
    for (let index = 0; index < trails.length; index++) {
      for (let output = 0; output < count; output++) {
        const error = errors[index * count + output]!;
        if (Math.abs(error) < LEAST_ERROR) continue;
        outputErrors[output]! += error;
        const [from, at] = [output * width, index * width];
        for (let unit = 0; unit < width; unit++) {
          viewErrors[at + unit]! += error * weights[from + unit]!;
          weightErrors[from + unit]! += error * views[at + unit]!;
        }
      }
    }
    const hiddenErrors = errorsBehind(viewErrors, trails, size);
    for (const [index, places] of known.entries()) {
      const [at, scale] = [index * size, scaleOf(places)];
      for (let unit = 0; unit < size; unit++) {
        if (hidden[at + unit] === 0) hiddenErrors[at + unit] = 0;
        biasErrors[unit]! += hiddenErrors[at + unit]!;
      }
      for (const place of places)
        for (let unit = 0; unit < size; unit++)
          traceErrors[place * size + unit]! += hiddenErrors[at + unit]! * scale;
    }
    for (const kind of ['weights', 'outputBias', 'bias'] as const) this.#change(kind, pace);
    for (const place of new Set(known.flat())) this.#change('traces', pace, place * size, (place + 1) * size);
  }
}
