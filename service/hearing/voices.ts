/** Numbers that are alike wherever the same person speaks, whatever is said. */
export type Voice = Float32Array;

/** Piece of speech with the voice that is heard in it, in seconds from the talk's beginning. */
export interface VoicePiece {
  start: number;
  end: number;
  voice: Voice;
}

const lengthOf = ({ start, end }: VoicePiece): number => end - start;

/** Which person speaks in each piece, counted from 0. */
type Persons = number[];

/** What persons are told apart by: the middle between them, and the direction in which each one lies from there. */
interface Compass {
  middle: Voice;
  directions: Voice[];
}

/** Fewest pieces and seconds in which two persons are looked for, and seconds that each of them speaks at least. */
const [FEWEST_PIECES, SHORTEST_TALK, SHORTEST_SHARE] = [6, 8, 4];

/** How clearly two persons differ at least, in the whole talk and in a part of it that may hold one person only. */
const [LEAST_GAP, LEAST_INNER_GAP] = [0.82, 0.9];

const MOST_PERSONS = 4;

/** Seconds of speech without which voices are told apart by chance. */
const LEAST_SPEECH = 20;

/** Beginnings from which a talk is parted, as not every one leads to the persons. */
const BEGINNINGS = 8;

/** How unlikely it is that another person goes on, after a pause and without one. */
const [CHANGE_AT_PAUSE, CHANGE_WITHIN] = [0.12, 0.35];

/** Whether nobody spoke just before a stretch. */
export const isAfterPause = ({ start }: { start: number }, before?: { end: number }): boolean =>
  before === undefined || Math.abs(start - before.end) > 0.01;

const dot = (a: Voice, b: Voice): number => {
  let sum = 0;
  for (let index = 0; index < a.length; index++) sum += a[index]! * b[index]!;
  return sum;
};

const add = (sum: Voice, voice: Voice, weight: number): void => {
  for (let index = 0; index < sum.length; index++) sum[index]! += voice[index]! * weight;
};

const unit = (voice: Voice): Voice => {
  const length = Math.sqrt(dot(voice, voice)) || 1;
  return voice.map((number) => number / length);
};

const directionFrom = (middle: Voice, voice: Voice): Voice =>
  unit(voice.map((number, index) => number - middle[index]!));

const secondsOf = (pieces: VoicePiece[]): number => pieces.reduce((sum, piece) => sum + lengthOf(piece), 0);

function meanVoice(pieces: VoicePiece[]): Voice {
  const mean = new Float32Array(pieces[0]?.voice.length ?? 0);
  const seconds = secondsOf(pieces);
  for (const piece of pieces) add(mean, piece.voice, lengthOf(piece) / seconds);
  return mean;
}

/** Middle between persons. Each counts the same, however much it speaks. */
const middleOf = (voices: Voice[]): Voice => meanVoice(voices.map((voice) => ({ voice, start: 0, end: 1 })));

/** The voice of each person in a talk. */
export const voicesOf = (pieces: VoicePiece[], persons: Persons): Voice[] =>
  Array.from({ length: Math.max(-1, ...new Set(persons)) + 1 }, (_, person) =>
    meanVoice(pieces.filter((_, index) => persons[index] === person)),
  );

function findCompass(pieces: VoicePiece[], persons: Persons): Compass {
  const voices = voicesOf(pieces, persons);
  const middle = middleOf(voices);
  const directions = voices.map((voice) => new Float32Array(voice.length));
  for (const [index, piece] of pieces.entries()) {
    add(directions[persons[index]!]!, directionFrom(middle, piece.voice), lengthOf(piece));
  }
  return { middle, directions: directions.map(unit) };
}

/** How well each piece fits each person, from -1 to 1. */
const fitsOf = (pieces: VoicePiece[], { middle, directions }: Compass): number[][] =>
  pieces.map(({ voice }) => {
    const direction = directionFrom(middle, voice);
    return directions.map((person) => dot(direction, person));
  });

/** Gives each piece to the person that it fits best until nothing changes, or somebody would have none. */
function settle(pieces: VoicePiece[], persons: Persons, mostTimes = 10): Persons {
  let current = persons;
  for (let time = 0; time < mostTimes; time++) {
    const next = fitsOf(pieces, findCompass(pieces, current)).map((fits) => fits.indexOf(Math.max(...fits)));
    const isSame = next.every((person, index) => person === current[index]);
    if (isSame || new Set(next).size < new Set(current).size) return current;
    current = next;
  }
  return current;
}

/** Parts pieces into those that sound like one of two very different ones, and those like the other. */
function partFrom(pieces: VoicePiece[], first: number): Persons {
  const middle = meanVoice(pieces);
  const directions = pieces.map(({ voice }) => directionFrom(middle, voice));
  const one = directions[first]!;
  const likeness = directions.map((direction) => dot(direction, one));
  const other = directions[likeness.indexOf(Math.min(...likeness))]!;
  return directions.map((direction, index) => (dot(direction, other) > likeness[index]! ? 1 : 0));
}

/** The clearest way to part pieces into two persons; undefined when one of them would hardly speak. */
function halve(pieces: VoicePiece[]): Persons | undefined {
  let best: { persons: Persons; fit: number } | undefined;
  for (let beginning = 0; beginning < BEGINNINGS; beginning++) {
    const persons = settle(
      pieces,
      partFrom(pieces, Math.floor(((beginning + 0.5) * pieces.length) / BEGINNINGS)),
    );
    const shares = [0, 1].map((person) => secondsOf(pieces.filter((_, index) => persons[index] === person)));
    if (Math.min(...shares) < SHORTEST_SHARE) continue;
    const fits = fitsOf(pieces, findCompass(pieces, persons));
    const fit = pieces.reduce(
      (sum, piece, index) => sum + lengthOf(piece) * fits[index]![persons[index]!]!,
      0,
    );
    if (!best || fit > best.fit) best = { persons, fit };
  }
  return best?.persons;
}

/** How much better the pieces fit the other ones of their own half than those of the other half. */
function gapBetween(pieces: VoicePiece[], persons: Persons): number {
  const { middle } = findCompass(pieces, persons);
  const directions = pieces.map(({ voice }) => directionFrom(middle, voice));
  const sums = [0, 1].map(() => new Float32Array(middle.length));
  for (const [index, piece] of pieces.entries())
    add(sums[persons[index]!]!, directions[index]!, lengthOf(piece));
  const units = sums.map(unit);
  let gap = 0;
  for (const [index, piece] of pieces.entries()) {
    const [own, direction] = [persons[index]!, directions[index]!];
    const others = sums[own]!.map((number, place) => number - lengthOf(piece) * direction[place]!);
    gap += dot(direction, unit(others)) - dot(direction, units[1 - own]!);
  }
  return gap / pieces.length;
}

/** Tells apart who speaks; everybody is person 0 where only one is found. */
function findPersons(pieces: VoicePiece[]): Persons {
  const persons = pieces.map(() => 0);
  const queue = [0];
  let count = 1;
  for (let person = queue.shift(); person !== undefined && count < MOST_PERSONS; person = queue.shift()) {
    const places = pieces.flatMap((_, index) => (persons[index] === person ? [index] : []));
    const part = places.map((place) => pieces[place]!);
    if (part.length < FEWEST_PIECES || secondsOf(part) < SHORTEST_TALK) continue;
    const halves = halve(part);
    if (!halves || gapBetween(part, halves) < (count === 1 ? LEAST_GAP : LEAST_INNER_GAP)) continue;
    for (const [index, half] of halves.entries()) if (half === 1) persons[places[index]!] = count;
    queue.push(person, count);
    count += 1;
  }
  return settle(pieces, persons, 3);
}

/** The likeliest course of a talk: who speaks in each piece, where people mostly go on for a while. */
function findCourse(pieces: VoicePiece[], compass: Compass): Persons {
  const ways: { sum: number; before: number }[][] = [];
  for (const [index, fits] of fitsOf(pieces, compass).entries()) {
    const piece = pieces[index]!;
    const cost = isAfterPause(piece, pieces[index - 1]) ? CHANGE_AT_PAUSE : CHANGE_WITHIN;
    const last = ways.at(-1);
    ways.push(
      fits.map((fit, person) => {
        let [sum, before] = [last?.[person]?.sum ?? 0, person];
        for (const [other, way] of last?.entries() ?? []) {
          if (way.sum - cost > sum) [sum, before] = [way.sum - cost, other];
        }
        return { sum: sum + lengthOf(piece) * fit, before };
      }),
    );
  }
  const sums = ways.at(-1)?.map(({ sum }) => sum) ?? [];
  let person = sums.indexOf(Math.max(...sums));
  const course: Persons = [];
  for (const way of ways.toReversed()) {
    course.push(person);
    person = way[person]!.before;
  }
  return course.reverse();
}

/**
 * Tells who speaks in each piece of a talk, counted from 0 by order of appearance. Undefined where only one person is
 * found, or too little is said to be sure.
 */
export function tellApart(pieces: VoicePiece[]): Persons | undefined {
  if (secondsOf(pieces) < LEAST_SPEECH) return undefined;
  const persons = findPersons(pieces);
  const course = findCourse(pieces, findCompass(pieces, persons));
  const appearance = [...new Set(course)];
  return appearance.length > 1 ? course.map((person) => appearance.indexOf(person)) : undefined;
}

/** Numbers that are kept of a piece: its start and end, and its voice. */
const PACKED = 42;

/** Pieces of a turn as a short text, with their times from `start` on. */
export function packVoices(pieces: VoicePiece[], start: number): string {
  const rows = pieces.flatMap((piece) => [piece.start - start, piece.end - start, ...piece.voice]);
  return Buffer.from(new Float16Array(rows).buffer).toString('base64');
}

export function unpackVoices(packed: string): VoicePiece[] {
  const numbers = Float32Array.from(new Float16Array(new Uint8Array(Buffer.from(packed, 'base64')).buffer));
  return Array.from({ length: numbers.length / PACKED }, (_, index) => {
    const [start, end, ...voice] = numbers.subarray(index * PACKED, (index + 1) * PACKED);
    return { start: start!, end: end!, voice: Float32Array.from(voice) };
  });
}
