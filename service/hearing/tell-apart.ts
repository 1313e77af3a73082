import {
  addVoice,
  directionFrom,
  distanceBetween,
  isAfterPause,
  lengthOf,
  likenessOf,
  meanVoice,
  unit,
  unpackVoices,
  type Voice,
  type VoicePiece,
} from './voices.ts';

// Speaker diarisation: clusters pieces of speech by their voices.

/** Which person speaks in each piece, counted from 0. */
type Persons = number[];

/** Fewest pieces and seconds in which two persons are looked for, and seconds that each of them speaks at least. */
const [FEWEST_PIECES, SHORTEST_TALK, SHORTEST_SHARE] = [6, 8, 4];

/** How clearly two persons differ at least. Halves of one person reach 1, two persons mostly more than 1.3. */
const LEAST_DIFFERENCE = 1.1;

/** Pairs of pieces that tell half of what many would. */
const FEW_PAIRS = 10;

const MOST_PERSONS = 4;

/** Seconds of speech without which voices are told apart by chance. */
const LEAST_SPEECH = 20;

/** Beginnings from which a talk is parted, as not every one leads to the persons, and steps that each one takes at most. */
const [BEGINNINGS, MOST_CHANGES] = [8, 10];

/** How unlikely it is that another person goes on, after a pause and without one. */
const [CHANGE_AT_PAUSE, CHANGE_WITHIN] = [0.12, 0.35];

/** Pieces by which persons are learned at most, in runs from all over the talk. More make it slower, not surer. */
const [MOST_LEARNED, RUN] = [800, 20];

const secondsOf = (pieces: VoicePiece[]): number => pieces.reduce((sum, piece) => sum + lengthOf(piece), 0);

/** The voice of each person in a talk. */
export function voicesOf(pieces: VoicePiece[], persons: Persons): Voice[] {
  const own = Map.groupBy(pieces, (_, index) => persons[index]!);
  return [...own.keys()].sort().map((person) => {
    const some = own.get(person)!;
    return meanVoice(
      some.map(({ voice }) => voice),
      some.map(lengthOf),
    );
  });
}

/** Persons and pieces as they lie around the middle between the persons, where they differ most. */
interface Comparison {
  middle: Voice;
  /** Sum of the directions of each person's pieces. */
  sums: Voice[];
  directions: Voice[];
}

function compare(pieces: VoicePiece[], persons: Persons): Comparison {
  const voices = voicesOf(pieces, persons);
  // Each person counts the same, however much they speak.
  const middle = meanVoice(voices);
  const directions = pieces.map(({ voice }) => directionFrom(middle, voice));
  const sums = voices.map((voice) => new Float32Array(voice.length));
  for (const [index, piece] of pieces.entries()) {
    addVoice(sums[persons[index]!]!, directions[index]!, lengthOf(piece));
  }
  return { middle, sums, directions };
}

/** Gives each piece to the person that it fits best until nothing changes, or somebody would have none. */
function settle(pieces: VoicePiece[], persons: Persons): Persons {
  let current = persons;
  for (let time = 0; time < MOST_CHANGES; time++) {
    const { sums, directions } = compare(pieces, current);
    const units = sums.map(unit);
    const next = directions.map((direction) => {
      const fits = units.map((person) => likenessOf(direction, person));
      return fits.indexOf(Math.max(...fits));
    });
    const isSame = next.every((person, index) => person === current[index]);
    if (isSame || new Set(next).size < units.length) return current;
    current = next;
  }
  return current;
}

/** Parts pieces into those that sound like one of two very different ones, and those like the other. */
function partFrom(pieces: VoicePiece[], first: number): Persons {
  const middle = meanVoice(
    pieces.map(({ voice }) => voice),
    pieces.map(lengthOf),
  );
  const directions = pieces.map(({ voice }) => directionFrom(middle, voice));
  const one = directions[first]!;
  const likeness = directions.map((direction) => likenessOf(direction, one));
  const other = directions[likeness.indexOf(Math.min(...likeness))]!;
  return directions.map((direction, index) => (likenessOf(direction, other) > likeness[index]! ? 1 : 0));
}

/** How much better pieces fit the other ones of their own half than those of the other half, from -2 to 2. */
function gapBetween(pieces: VoicePiece[], persons: Persons): number {
  const { sums, directions } = compare(pieces, persons);
  const units = sums.map(unit);
  let gap = 0;
  for (const [index, piece] of pieces.entries()) {
    const [own, direction] = [persons[index]!, directions[index]!];
    const others = new Float32Array(sums[own]!);
    addVoice(others, direction, -lengthOf(piece));
    gap += likenessOf(direction, unit(others)) - likenessOf(direction, units[1 - own]!);
  }
  return gap / pieces.length;
}

/**
 * How steadily two persons speak where there is no pause: 1 when they never change there, 0 when they change as if by
 * chance, as halves of one person do. Less where few pieces tell.
 */
function steadinessOf(pieces: VoicePiece[], persons: Persons): number {
  const shares = [0, 1].map((person) => persons.filter((one) => one === person).length / persons.length);
  const chance = shares[0]! ** 2 + shares[1]! ** 2;
  let [count, same] = [0, 0];
  for (const [index, piece] of pieces.entries()) {
    if (isAfterPause(piece, pieces[index - 1])) continue;
    count += 1;
    if (persons[index] === persons[index - 1]) same += 1;
  }
  return (same - chance * count) / (1 - chance) / (count + FEW_PAIRS);
}

/** How sure it is that two halves are two persons. */
const differenceOf = (pieces: VoicePiece[], persons: Persons): number =>
  gapBetween(pieces, persons) + steadinessOf(pieces, persons);

/** Parts pieces into two persons; undefined when they sound like one, or one of them would hardly speak. */
function halve(pieces: VoicePiece[]): Persons | undefined {
  let best: { persons?: Persons; difference: number } = { difference: LEAST_DIFFERENCE };
  for (let beginning = 0; beginning < BEGINNINGS; beginning++) {
    const first = Math.floor(((beginning + 0.5) * pieces.length) / BEGINNINGS);
    const persons = settle(pieces, partFrom(pieces, first));
    const shares = [0, 1].map((person) => secondsOf(pieces.filter((_, index) => persons[index] === person)));
    if (Math.min(...shares) < SHORTEST_SHARE) continue;
    const difference = differenceOf(pieces, persons);
    if (difference > best.difference) best = { persons, difference };
  }
  return best.persons;
}

/** Makes two persons one, the first of them. */
const join = (persons: Persons, one: number, other: number): Persons =>
  persons.map((person) => (person === other ? one : person > other ? person - 1 : person));

/** Joins two persons that sound like one after all; undefined when there are none. */
function joinAlike(pieces: VoicePiece[], persons: Persons, count: number): Persons | undefined {
  let alike = { one: 0, other: 0, difference: LEAST_DIFFERENCE };
  for (let one = 0; one < count; one++) {
    for (let other = one + 1; other < count; other++) {
      const places = persons.flatMap((person, index) => (person === one || person === other ? [index] : []));
      const difference = differenceOf(
        places.map((place) => pieces[place]!),
        places.map((place) => (persons[place] === one ? 0 : 1)),
      );
      if (difference < alike.difference) alike = { one, other, difference };
    }
  }
  const { one, other } = alike;
  if (one === other) return undefined;
  return join(persons, one, other);
}

/** Tells apart who speaks; everybody is person 0 where only one is found. */
function findPersons(pieces: VoicePiece[]): Persons {
  let persons = pieces.map(() => 0);
  const queue = [0];
  let count = 1;
  for (let person = queue.shift(); person !== undefined && count < MOST_PERSONS; person = queue.shift()) {
    const places = persons.flatMap((one, index) => (one === person ? [index] : []));
    const part = places.map((place) => pieces[place]!);
    if (part.length < FEWEST_PIECES || secondsOf(part) < SHORTEST_TALK) continue;
    const halves = halve(part);
    if (!halves) continue;
    for (const [index, half] of halves.entries()) if (half === 1) persons[places[index]!] = count;
    queue.push(person, count);
    count += 1;
  }
  persons = settle(pieces, persons);
  // Where one person was parted first, the halves are known by then.
  for (; count > 2; count--) {
    const joined = joinAlike(pieces, persons, count);
    if (!joined) break;
    persons = settle(pieces, joined);
  }
  return persons;
}

/** The likeliest course of a talk: who speaks in each piece, where people mostly go on for a while. */
function findCourse(pieces: VoicePiece[], { middle, sums }: Comparison): Persons {
  const units = sums.map(unit);
  const ways: { sum: number; before: number }[][] = [];
  for (const [index, piece] of pieces.entries()) {
    const direction = directionFrom(middle, piece.voice);
    const cost = isAfterPause(piece, pieces[index - 1]) ? CHANGE_AT_PAUSE : CHANGE_WITHIN;
    const last = ways.at(-1);
    ways.push(
      units.map((voice, person) => {
        let [sum, before] = [last?.[person]?.sum ?? 0, person];
        for (const [other, way] of last?.entries() ?? []) {
          if (way.sum - cost > sum) [sum, before] = [way.sum - cost, other];
        }
        return { sum: sum + lengthOf(piece) * likenessOf(direction, voice), before };
      }),
    );
  }
  const ends = ways.at(-1)?.map(({ sum }) => sum) ?? [];
  let person = ends.indexOf(Math.max(...ends));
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
  const step = Math.ceil(pieces.length / MOST_LEARNED);
  const learned = pieces.filter((_, index) => Math.floor(index / RUN) % step === 0);
  const course = findCourse(pieces, compare(learned, findPersons(learned)));
  const appearance = [...new Set(course)];
  return appearance.length > 1 ? course.map((person) => appearance.indexOf(person)) : undefined;
}

/** Turns whose persons are told apart: who speaks in the pieces of each turn, in seconds from its beginning on, and their voices. */
interface Parted {
  spoken: { start: number; end: number; person: number }[][];
  voices: Voice[];
}

/**
 * How far apart the voices of two people are at least who share a telephone. That is rare, and one voice must not become two
 * there. Of 655 short parts of one voice, two were parted into halves that lie further apart.
 */
const LEAST_DISTANCE = 6;

/** Joins persons until all voices are clearly different. */
function joinNear(pieces: VoicePiece[], persons: Persons): Persons {
  const voices = voicesOf(pieces, persons);
  const pairs = voices.flatMap((voice, one) =>
    voices
      .slice(0, one)
      .map((before, other) => ({ one: other, other: one, distance: distanceBetween(before, voice) })),
  );
  const [nearest] = pairs.sort((a, b) => a.distance - b.distance);
  if (!nearest || nearest.distance >= LEAST_DISTANCE) return persons;
  return joinNear(pieces, join(persons, nearest.one, nearest.other));
}

/**
 * Tells who speaks in turns that one microphone has heard, counted from 1. Where nobody can be told apart, there is one voice,
 * or none if hardly anything was said. Those of one side of a call are mostly one person's.
 */
export function partTurns(turns: { start: number; voices: string }[], isSide = false): Parted {
  const pieces = turns.map(({ voices }) => unpackVoices(voices));
  const all = pieces.flatMap((own, index) => {
    const from = turns[index]!.start / 1000;
    return own.map(({ start, end, voice }) => ({ start: from + start, end: from + end, voice }));
  });
  const apart = tellApart(all) ?? all.map(() => 0);
  const persons = isSide ? joinNear(all, apart) : apart;
  let next = 0;
  const spoken = pieces.map((own) =>
    own.map(({ start, end }) => ({ start, end, person: persons[next++]! + 1 })),
  );
  return { spoken, voices: secondsOf(all) < SHORTEST_SHARE ? [] : voicesOf(all, persons) };
}
