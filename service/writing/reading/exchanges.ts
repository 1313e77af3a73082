import { isChat, type Sorted } from '../sorting/sort-talk.ts';
import { SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import type { Spoken } from './remarks.ts';

/** Chance of a tie from which on a sentence stays with the one before. */
const TIED = 0.5;

// A talk is read in exchanges: a question with all that was added to it, and its answer with all that belongs to it, however many
// lines a recogniser made of them. Sentences that are torn from theirs say something else, or nothing.

const SMALL_TALK = subjectAt('Small talk');

/** Whether two sentences are surely one person's. */
export const isOneVoice = (one: Spoken, other: Spoken): boolean =>
  one.line === other.line || (one.speaker !== '' && one.speaker === other.speaker);

/** How unlikely it is that people go on to another subject, by the sentence with which they would. */
const COSTS = {
  question: 2,
  otherVoice: 1.5,
  sameVoice: 4,
  answer: 8,
  /** Added where nobody understands it without the one before. */
  tied: 3,
};

/** How unlikely it is of each sentence that another subject begins there. None does before an answer. */
function costsOf(sentences: Spoken[], sorted: Sorted[]): number[] {
  /** Who has asked what nobody has answered yet. */
  let asker: Spoken | undefined;
  /** Whose answer is under way. */
  let answerer: Spoken | undefined;
  return sentences.map((sentence, place) => {
    const before = sentences[place - 1];
    const { isQuestion, tie } = sorted[place]!;
    const isAwaited = asker !== undefined;
    if (isQuestion) [asker, answerer] = [sentence, undefined];
    // "What about location? They ask for two days."
    else if (asker && (!asker.speaker || asker.speaker !== sentence.speaker))
      [asker, answerer] = [undefined, sentence];
    if (!before || isAwaited) return Number.POSITIVE_INFINITY;
    const tied = COSTS.tied * tie;
    if (isQuestion) return COSTS.question + tied;
    if (!isOneVoice(before, sentence)) return COSTS.otherVoice + tied;
    if (answerer && isOneVoice(answerer, sentence)) return COSTS.answer + tied;
    // Who has just said "Good" goes on to something else.
    return (isChat(sorted[place - 1]!) ? COSTS.otherVoice : COSTS.sameVoice) + tied;
  });
}

/** How much small talk counts for whatever subject people are on, and the least that any subject has. */
const [CHAT, LEAST] = [0.5, 0.01];

/** The likeliest subject of each sentence, where people go on to another one only now and then. */
function subjectsOf(sorted: Sorted[], costs: number[]): number[] {
  const suits = ({ shares }: Sorted, subject: number) =>
    subject === SMALL_TALK ? -100 : Math.log(shares[subject]! + CHAT * shares[SMALL_TALK]! + LEAST);
  let scores = SUBJECTS.map(() => 0);
  /** For each sentence, which subject leads to each. */
  const ways = sorted.map((one, place) => {
    const best = scores.indexOf(Math.max(...scores));
    const changed = scores[best]! - costs[place]!;
    const way = scores.map((score, subject) => (score >= changed ? subject : best));
    scores = scores.map((score, subject) => Math.max(score, changed) + suits(one, subject));
    return way;
  });
  let subject = scores.indexOf(Math.max(...scores));
  return ways
    .toReversed()
    .map((way) => {
      const own = subject;
      subject = way[subject]!;
      return own;
    })
    .toReversed();
}

/** Words from which on an exchange ends where it can, and where it must: no note has room for a speech. */
const [LONG, LONGEST] = [150, 400];

/**
 * Parts a talk into exchanges: the places of the sentences of each. Another subject begins one, and so does each question that can
 * be understood by itself.
 */
export function partTalk(sentences: Spoken[], sorted: Sorted[]): number[][] {
  const costs = costsOf(sentences, sorted);
  const subjects = subjectsOf(sorted, costs);
  const exchanges: number[][] = [];
  let words = 0;
  for (const [place, { isQuestion, tie }] of sorted.entries()) {
    const isFree = costs[place] !== Number.POSITIVE_INFINITY && tie < TIED;
    const isOther = subjects[place] !== subjects[place - 1];
    if (isOther || (isFree && (isQuestion || words > LONG)) || words > LONGEST) {
      exchanges.push([]);
      words = 0;
    }
    exchanges.at(-1)!.push(place);
    words += sentences[place]!.text.split(' ').length;
  }
  return exchanges;
}
