import { isChat, type Sorted } from '../sorting/sort-talk.ts';
import { SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { namesSubject, thingsIn } from './read-question.ts';
import type { Spoken } from './remarks.ts';

// A talk is read in exchanges: a question with all that was added to it, and its answer with all that belongs to it, however many
// lines a recogniser made of them. Sentences that are torn from theirs say something else, or nothing.

const SMALL_TALK = subjectAt('Small talk');

/** Share from which on a sentence surely is about a subject. */
const SURE = 0.5;

/** Subject of a sentence; undefined where it has none by itself. */
function subjectOf({ shares }: Pick<Sorted, 'shares'>): number | undefined {
  const own = SUBJECTS.findIndex((_, subject) => subject !== SMALL_TALK && shares[subject]! > SURE);
  return own < 0 ? undefined : own;
}

/** Whether two sentences are surely one person's. */
export const isOneVoice = (one: Spoken, other: Spoken): boolean =>
  one.line === other.line || (one.speaker !== '' && one.speaker === other.speaker);

/** Words from which on an exchange takes no further question, nor a long answer another subject. */
const LONG = 60;

const countWords = ({ text }: Pick<Spoken, 'text'>) => text.split(' ').length;

/** Fewest words of a question that says what it is about. "In writing?" points back. */
const SHORTEST_QUESTION = 3;
/** Furthest sentence behind a question that still tells what it is about. */
const FURTHEST_ANSWER = 3;

/** Subject of each sentence. That of a question such as "What about location?" is told by its answer. */
function subjectsOf(sentences: Spoken[], sorted: Sorted[]): (number | undefined)[] {
  const own = sorted.map(subjectOf);
  return own.map((subject, place) => {
    const { isQuestion } = sorted[place]!;
    if (subject !== undefined || !isQuestion || countWords(sentences[place]!) < SHORTEST_QUESTION)
      return subject;
    return own.slice(place + 1, place + 1 + FURTHEST_ANSWER).find((one) => one !== undefined);
  });
}

/** Words that stand for what was said before. */
export const REFERS = /\b(?:it|ones?|that|them|then|there|these|this|those)\b/i;

/** Whether a question points back, and says nothing by itself: "And today?", "Why?", "How did you deal with it?" */
function pointsBack({ text }: Spoken): boolean {
  const words = text.replace(/\b(?:where|why)\b/gi, ' ');
  const isNamed = thingsIn(words).size > 0 || namesSubject(words);
  return !isNamed && (REFERS.test(text) || countWords({ text }) <= SHORTEST_QUESTION);
}

/**
 * Parts a talk into exchanges: the places of the first and last sentence of each. A question begins another one, unless it points
 * back. So does somebody who goes on to something else unasked, and any other subject of a message that one person leaves.
 */
export function partTalk(
  sentences: Spoken[],
  sorted: Sorted[],
  isMessage = false,
): [first: number, last: number][] {
  const subjects = subjectsOf(sentences, sorted);
  const exchanges: [number, number][] = [];
  let [first, words] = [0, 0];
  let subject: number | undefined;
  /** Who has asked what nobody has answered yet. */
  let asker: Spoken | undefined;
  /** First sentence of the answer to a question of this exchange. */
  let answer: Spoken | undefined;
  for (const [place, sentence] of sentences.entries()) {
    const own = subjects[place];
    const { isQuestion } = sorted[place]!;
    const before = sentences[place - 1];
    const isOther = own !== undefined && subject !== undefined && own !== subject;
    const goesOn = before !== undefined && isOneVoice(before, sentence);
    // Who has just said "Good" goes on to something else.
    const isAnswering = answer !== undefined && isOneVoice(answer, sentence);
    const hasReacted = goesOn && !isAnswering && isChat(sorted[place - 1]!);
    const isNext = isQuestion
      ? own !== undefined &&
        (!pointsBack(sentence) || words > LONG || (isOther && own === subjectOf(sorted[place]!)))
      : isOther && (goesOn ? isMessage || hasReacted || words > LONG : answer !== undefined);
    const isNew = isNext && !asker && place > 0;
    if (isNew) {
      exchanges.push([first, place - 1]);
      [first, words, subject, answer] = [place, 0, own, undefined];
    }
    subject ??= own;
    words += countWords(sentence);
    if (isQuestion) asker = sentence;
    // "What about location? They ask for two days."
    else if (asker && (!asker.speaker || asker.speaker !== sentence.speaker))
      [asker, answer] = [undefined, sentence];
  }
  if (sentences.length > 0) exchanges.push([first, sentences.length - 1]);
  return exchanges;
}
