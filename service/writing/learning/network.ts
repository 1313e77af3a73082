// A small network that reads texts by the words in them, and by what stands before and after. It learns from examples
// that people have marked (see `learn.ts`), and is quick enough to read an hour of talk in a moment.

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
  known: number[][];
  hidden: Float32Array;
  views: Float32Array;
  outputs: Float32Array;
}

const scaleOf = (known: number[]) => 2 / Math.sqrt(Math.max(known.length, 1));

/** Reads a series of texts. `drop` leaves out traces and hidden values at random, so that none is relied on too much. */
export function read(
  learned: Learned,
  trails: Trail[],
  drop?: (part: 'trace' | 'hidden') => boolean,
): Reading {
  const { hidden: size, outputs: count, places, traces, bias, weights, outputBias } = learned;
  const hidden = new Float32Array(trails.length * size);
  const known = trails.map(({ traces: own }) =>
    own.flatMap((trace) => (drop?.('trace') ? [] : (places.get(trace) ?? []))),
  );
  for (const [index, own] of known.entries()) {
    const [at, scale] = [index * size, scaleOf(own)];
    for (const place of own)
      for (let unit = 0; unit < size; unit++) hidden[at + unit]! += traces[place * size + unit]!;
    for (let unit = 0; unit < size; unit++) {
      const value = hidden[at + unit]! * scale + bias[unit]!;
      hidden[at + unit] = value > 0 && !drop?.('hidden') ? value : 0;
    }
  }
  const views = viewsOf(hidden, trails, size);
  const outputs = new Float32Array(trails.length * count);
  const width = VIEWS * size;
  for (let index = 0; index < trails.length; index++) {
    for (let output = 0; output < count; output++) {
      let sum = outputBias[output]!;
      for (let unit = 0; unit < width; unit++)
        sum += weights[output * width + unit]! * views[index * width + unit]!;
      outputs[index * count + output] = sum;
    }
  }
  return { known, hidden, views, outputs };
}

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

/** Learns from examples: each step moves what has been learned a little against the errors that it makes. */
export class Learner {
  readonly learned: Learned;
  /** For each kind of number, how much it has changed so far: what has changed much, changes less. */
  readonly #changes: Record<'traces' | 'bias' | 'weights' | 'outputBias', Float32Array>;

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
    const none = ({ length }: Float32Array) => new Float32Array(length).fill(1e-4);
    this.#changes = {
      traces: none(traces),
      bias: none(bias),
      weights: none(weights),
      outputBias: none(outputBias),
    };
  }

  #change(kind: 'traces' | 'bias' | 'weights' | 'outputBias', at: number, error: number, pace: number) {
    const changes = this.#changes[kind];
    changes[at]! += error * error;
    this.learned[kind][at]! -= (pace * error) / Math.sqrt(changes[at]!);
  }

  /** Learns from one series. `errorsOf` tells for each output how much too high it is. */
  learn(
    trails: Trail[],
    errorsOf: (outputs: Float32Array) => Float32Array,
    pace: number,
    drop: (part: 'trace' | 'hidden') => boolean,
  ): void {
    const { hidden: size, outputs: count, weights } = this.learned;
    const { known, hidden, views, outputs } = read(this.learned, trails, drop);
    const errors = errorsOf(outputs);
    const width = VIEWS * size;
    const viewErrors = new Float32Array(views.length);
    const weightErrors = new Float32Array(weights.length);
    const biasErrors = new Float32Array(count);
    for (let index = 0; index < trails.length; index++) {
      for (let output = 0; output < count; output++) {
        const error = errors[index * count + output]!;
        biasErrors[output]! += error;
        for (let unit = 0; unit < width; unit++) {
          viewErrors[index * width + unit]! += error * weights[output * width + unit]!;
          weightErrors[output * width + unit]! += error * views[index * width + unit]!;
        }
      }
    }
    const hiddenErrors = errorsBehind(viewErrors, trails, size);
    const ownErrors = new Float32Array(size);
    const traceErrors = new Map<number, Float32Array>();
    for (const [index, own] of known.entries()) {
      const scale = scaleOf(own);
      for (let unit = 0; unit < size; unit++) {
        const at = index * size + unit;
        if (hidden[at] === 0) hiddenErrors[at] = 0;
        ownErrors[unit]! += hiddenErrors[at]!;
      }
      for (const place of own) {
        const sum = traceErrors.get(place) ?? new Float32Array(size);
        traceErrors.set(place, sum);
        for (let unit = 0; unit < size; unit++) sum[unit]! += hiddenErrors[index * size + unit]! * scale;
      }
    }
    for (const [at, error] of weightErrors.entries()) this.#change('weights', at, error, pace);
    for (const [at, error] of biasErrors.entries()) this.#change('outputBias', at, error, pace);
    for (const [at, error] of ownErrors.entries()) this.#change('bias', at, error, pace);
    for (const [place, sum] of traceErrors)
      for (let unit = 0; unit < size; unit++) this.#change('traces', place * size + unit, sum[unit]!, pace);
  }
}
