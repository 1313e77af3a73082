import { findAmounts } from './amounts.ts';
import { NOTICE, SALARY, SIDES, type Side, SMALL_TALK, SUBJECTS, type Subject } from './subjects.ts';

const CONTRACTIONS: [RegExp, string][] = [
  [/\bcan(?:['’]t|not)\b/g, 'can not'],
  [/\bwon['’]t\b/g, 'will not'],
  [/n['’]t\b/g, ' not'],
  [/['’]ll\b/g, ' will'],
  [/['’]re\b/g, ' are'],
  [/['’]ve\b/g, ' have'],
  [/['’]m\b/g, ' am'],
  [/['’]d\b/g, ' would'],
  [/\b(he|how|it|she|that|there|what|when|where|who)['’]s\b/g, '$1 is'],
];

const NUMBER_WORD =
  '(?:one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve|\\w{3,5}teen|(?:twen|thir|for|fif|six|seven|eigh|nine)ty|hundred|thousand|million)';
const NUMBER = new RegExp(
  `(?:[$€£] ?)?\\b(?:\\d+(?:[.,]\\d+)*k?|${NUMBER_WORD}(?:[ -](?:and |point )?(?:half|${NUMBER_WORD}))*)(?![\\w'’])`,
  'g',
);

/** Words that say the same to whoever sorts them. */
const ALIKE: [RegExp, string][] = [
  [/\b(?:mon|tues|wednes|thurs|fri|satur|sun)days?\b/g, 'monday'],
  [
    /\b(?:january|february|march|april|june|july|august|september|october|november|december|spring|summer|autumn|winter|christmas|easter)\b/g,
    'june',
  ],
  [/\b(?:19|20)\d\d\b/g, 'year'],
  [/\bhe\b/g, 'she'],
  [/\b(?:him|his)\b/g, 'her'],
];

/** Words of a text as they are compared: without short forms and endings, any number as "#", a large one as "# #". */
function wordsOf(text: string): string[] {
  let simple = text.toLowerCase();
  for (const [short, long] of CONTRACTIONS) simple = simple.replace(short, long);
  for (const [words, one] of ALIKE) simple = simple.replace(words, one);
  simple = simple.replace(NUMBER, (number) => (/[$€£]|thousand|\d[.,]?\d{3}$|k$/.test(number) ? '# #' : '#'));
  return (simple.match(/#|\p{L}+/gu) ?? []).map((word) =>
    word.length > 4 ? word.replace(/ies$/, 'y').replace(/(?:ing|ed|es|s|e)$/, '') : word,
  );
}

/** Traces that a text leaves: its words, those that stand near each other, and its length, as small talk is short. */
function tracesOf(text: string): Set<string> {
  const words = wordsOf(text);
  const traces = new Set([...words, `${Math.min(Math.floor(words.length / 4), 5)}`]);
  for (const [index, word] of [...words, ''].entries()) {
    traces.add(`${words[index - 1] ?? ''} ${word}`);
    if (index > 1 && word) traces.add(`${words[index - 2]} … ${word}`);
  }
  return traces;
}

const ALL = [...SUBJECTS, SMALL_TALK];

/** How much each trace speaks for each subject: its place in `values` is that of the first one. */
interface Weights {
  places: Map<string, number>;
  values: Float64Array;
}

const placesOf = (traces: Iterable<string>, { places }: Weights): number[] =>
  [...traces].flatMap((trace) => places.get(trace) ?? []);

/** How well a text with traces at these places suits each subject; 1 for the best. */
function suitabilityOf(found: number[], { values }: Weights): Float64Array {
  const suits = new Float64Array(ALL.length);
  for (const place of found)
    for (let index = 0; index < suits.length; index++) suits[index]! += values[place + index]!;
  let most = Number.NEGATIVE_INFINITY;
  for (const value of suits) if (value > most) most = value;
  for (let index = 0; index < suits.length; index++) suits[index] = Math.exp(suits[index]! - most);
  return suits;
}

const suitability = (text: string, weights: Weights) =>
  suitabilityOf(placesOf(tracesOf(text), weights), weights);

const sumOf = (values: Iterable<number>) => {
  let sum = 0;
  for (const value of values) sum += value;
  return sum;
};

function toShares<Values extends number[] | Float64Array>(values: Values): Values {
  const sum = sumOf(values);
  return values.map((value) => value / sum) as Values;
}

/** Rounds in which the examples are gone through. More of them change little. */
const LEARNING_ROUNDS = 10;

/** Learns from examples which traces tell the subjects apart: each wrong guess changes the weights a little. */
function learn(examplesOf: (subject: Subject) => string[]): Weights {
  const examples = ALL.flatMap((subject, right) => {
    const texts = examplesOf(subject);
    return texts.map((text, place) => ({ right, place, traces: [...tracesOf(text)], count: texts.length }));
  }).sort((a, b) => a.place - b.place);
  const counts = new Map<string, number>();
  for (const trace of examples.flatMap(({ traces }) => traces))
    counts.set(trace, (counts.get(trace) ?? 0) + 1);
  // Pairs that occur once say no more than their words.
  const telling = [...counts].filter(([trace, count]) => count > 1 || !trace.includes(' '));
  const weights = {
    places: new Map(telling.map(([trace], index) => [trace, index * ALL.length])),
    values: new Float64Array(telling.length * ALL.length),
  };
  const lessons = examples.map(({ traces, ...example }) => ({
    ...example,
    found: placesOf(traces, weights),
  }));
  const errors = new Float64Array(ALL.length);
  for (let round = 0; round < LEARNING_ROUNDS; round++) {
    for (const { right, found, count } of lessons) {
      const guess = suitabilityOf(found, weights);
      const sum = sumOf(guess);
      // A subject with few examples counts as much as one with many.
      const rarity = Math.min(lessons.length / ALL.length / count, 2);
      const step = 0.5 / (1 + round / 10) / Math.sqrt(found.length);
      for (let index = 0; index < errors.length; index++) {
        errors[index] = step * rarity * ((index === right ? 1 : 0) - guess[index]! / sum);
      }
      for (const place of found) {
        for (let index = 0; index < errors.length; index++) {
          weights.values[place + index] = weights.values[place + index]! * (1 - step / 100) + errors[index]!;
        }
      }
    }
  }
  return weights;
}

const sentencesIn = (text: string) => text.trim().split(/(?<=[.?!])\s+/);
const namesOf = ({ names }: Subject) => names.split(',').map((name) => name.trim());

/** Makes something once it is needed, since learning takes a moment. */
function once<Value>(make: () => Value): () => Value {
  let made: Value | undefined;
  return () => (made ??= make());
}

const questions = once(() => learn((subject) => [...sentencesIn(subject.asked), ...namesOf(subject)]));
const statements = once(() => learn(({ said }) => sentencesIn(said)));

interface Sentence {
  text: string;
  isQuestion: boolean;
}

interface Sorted {
  /** How probable each subject is, in the order of `SUBJECTS`; together 1. */
  shares: number[];
  /** How probable it is that the sentence is small talk, up to 1. */
  smallTalk: number;
  /** Share of its likeliest subject when the sentence is taken alone. */
  own: number;
}

/** How probable it is that a sentence goes on with the subject of the one before it. */
const holdOf = ({ isQuestion }: Sentence, before?: Sentence) =>
  isQuestion ? 0.3 : before?.isQuestion ? 0.95 : 0.75;

/** Shares of small talk in a talk, among its first and last sentences, and among answers. */
const [SMALL_SHARE, FRAME_SHARE, ANSWER_SHARE] = [0.25, 0.5, 0.1];
/** Sentences with which people greet each other, and with which they part. */
const LONGEST_FRAME = 4;
/** How probable subjects of another side's talks are, compared with those of the own side. */
const OTHER_SIDE = 0.1;

/** Sorts sentences by what they say, and by what is said before and after them. `usual` are the subjects to be expected. */
function sortOnce(
  sentences: Sentence[],
  all: Float64Array[],
  usual: number[],
): { sorted: Sorted[]; credibility: number } {
  const frame = Math.min(LONGEST_FRAME, Math.floor(sentences.length / 10));
  const sorted: Sorted[] = [];
  const told: number[][] = [];
  let credibility = 0;
  let before = usual;
  for (const [index, sentence] of sentences.entries()) {
    const suits = all[index]!;
    const hold = holdOf(sentence, sentences[index - 1]);
    const awaited = usual.map((share, subject) => hold * before[subject]! + (1 - hold) * share);
    const fit = sumOf(awaited.map((share, subject) => share * suits[subject]!));
    const isFrame = Math.min(index, sentences.length - 1 - index) < frame;
    const isAnswer = !sentence.isQuestion && sentences[index - 1]?.isQuestion;
    const small = isFrame ? FRAME_SHARE : isAnswer ? ANSWER_SHARE : SMALL_SHARE;
    const chat = small * suits.at(-1)!;
    const smallTalk = chat / (chat + (1 - small) * fit);
    credibility += Math.log(chat + (1 - small) * fit);
    // Small talk tells nothing of the subject.
    const tells = usual.map((_, subject) => smallTalk + (1 - smallTalk) * (suits[subject]! / fit));
    before = toShares(awaited.map((share, subject) => share * tells[subject]!));
    told.push(tells);
    sorted.push({ shares: before, smallTalk, own: 0 });
  }
  let after = usual.map(() => 1);
  for (let index = sentences.length - 1; index >= 0; index--) {
    const { shares, smallTalk } = sorted[index]!;
    const joined = toShares(shares.map((share, subject) => share * after[subject]!));
    const alone = toShares(all[index]!);
    sorted[index] = { shares: joined, smallTalk, own: alone[joined.indexOf(Math.max(...joined))]! };
    const hold = holdOf(sentences[index]!, sentences[index - 1]);
    const onward = after.map((value, subject) => value * told[index]![subject]!);
    const change = sumOf(onward.map((value, subject) => value * usual[subject]!));
    after = toShares(onward.map((value) => hold * value + (1 - hold) * change));
  }
  return { sorted, credibility };
}

/** An amount of money speaks for a salary, and a number of weeks for a notice period, whatever the words around them. */
const FIGURE_WEIGHT = 3;
const DURATION = new RegExp(`\\b(?:an?|\\d+|${NUMBER_WORD}) (?:month|week)s?\\b`, 'i');

/** Sorts the sentences of a talk by their subjects, as one of a candidate, a client or a reference: whatever is most credible. */
export function sortTalk(sentences: Sentence[]): Sorted[] {
  const suits = sentences.map(({ text, isQuestion }) => {
    const suit = suitability(text, isQuestion ? questions() : statements());
    if (isQuestion) return suit;
    if (findAmounts(text, true).length > 0) suit[SALARY]! *= FIGURE_WEIGHT;
    if (DURATION.test(text)) suit[NOTICE]! *= FIGURE_WEIGHT;
    return suit;
  });
  const ways = SIDES.map((wanted) => {
    const usual = SUBJECTS.map(({ side }) => (side && side !== wanted ? OTHER_SIDE : 1));
    return sortOnce(sentences, suits, toShares(usual));
  });
  return ways.reduce((best, way) => (way.credibility > best.credibility ? way : best)).sorted;
}

const NAMES = new Map<string, number[]>();
for (const [index, subject] of SUBJECTS.entries()) {
  for (const name of namesOf(subject)) {
    const key = wordsOf(name).join(' ');
    NAMES.set(key, [...(NAMES.get(key) ?? []), index]);
  }
}
const LONGEST_NAME = 6;

/** Subjects that a text names, and whether it names nothing besides. */
export function readNames(text: string): { subjects: Set<number>; isAll: boolean } {
  const words = wordsOf(text);
  const subjects = new Set<number>();
  // A word counts only once: "reason for leaving" doesn't name what "reason" does.
  for (let length = LONGEST_NAME; length > 0; length--) {
    for (let start = 0; start + length <= words.length; start++) {
      const indexes = NAMES.get(words.slice(start, start + length).join(' '));
      if (!indexes) continue;
      for (const index of indexes) subjects.add(index);
      words.fill('', start, start + length);
    }
  }
  return { subjects, isAll: words.every((word) => word === '') };
}

/** Limit for reading what is asked for, in characters. */
const LONGEST_TITLE = 1000;
/** Least certainty with which a question's subject is guessed. */
const LEAST_CERTAINTY = 0.5;

const isOfSide = (subject: number, side?: Side) =>
  !side || [side, undefined].includes(SUBJECTS[subject]!.side);

/** Subjects that a text names, of those that belong to a talk of this side. */
export const namedSubjects = (text: string, side?: Side): Set<number> =>
  new Set([...readNames(text).subjects].filter((subject) => isOfSide(subject, side)));

/** Subjects that a title, a question or a part of a prompt asks for: those it names, or else the likeliest one. */
export function askedSubjects(title: string, side?: Side): Set<number> {
  const text = title.slice(0, LONGEST_TITLE);
  const subjects = namedSubjects(text, side);
  if (subjects.size === 0 && text.trim()) {
    const suits = suitability(text, questions()).slice(0, -1);
    const shares = toShares(suits.map((suit, subject) => (isOfSide(subject, side) ? suit : 0)));
    const likeliest = shares.findIndex((share) => share > LEAST_CERTAINTY && share === Math.max(...shares));
    if (likeliest >= 0) subjects.add(likeliest);
  }
  const others = [...subjects].map((subject) => SUBJECTS[subject]!.also);
  return new Set([
    ...subjects,
    ...[...SUBJECTS.keys()].filter((place) => others.includes(SUBJECTS[place]!.label)),
  ]);
}

/** Subject that a sentence tells of, where there is hardly a doubt. */
export function toldSubject(text: string): number | undefined {
  const shares = toShares(suitability(text, statements()));
  const place = shares.findIndex((share) => share > LEAST_CERTAINTY);
  return place >= 0 && place < SUBJECTS.length ? place : undefined;
}
