import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { notesOf, speechOf, type TeamTexts } from '../reading/passages.ts';
import { askedWords, FEW_SUBJECTS } from '../reading/read-question.ts';
import { type Remark, remarksOf, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, toldSubject } from '../sorting/read-talk.ts';
import { askedTerms, askedThings, spokenWords, subjectsOf } from './read-asked.ts';

export const isAboutSomething = (question: string) => tellingWords(question).size > 0;

/** A subject in common counts as much as two words, and as one where the question may mean several. */
const worthOfSubject = (subjects: Set<number>) => (subjects.size > FEW_SUBJECTS ? 1 : 2);

/** Whether a text mentions one of some things, which are given by their stems. */
export const mentions = (text: string, things: ReadonlyMap<string, string>): boolean =>
  things.size > 0 && [...tellingWords(text)].some((word) => things.has(word));

/** Tells whether a text speaks of the things that a question names, whatever the words. */
function findThings(question: string): (text: string) => boolean {
  const things = askedThings(question);
  const spoken = spokenWords(question);
  return (text) => mentions(text, things) || !!spoken?.test(text);
}

/** A thing that only this question is about counts as much as this many words. */
const THING_WORTH = 5;

/** Things that have most in common with a question, in their own order. One word such as "people" is nothing in common. */
function closest<Thing>(things: Thing[], scoreOf: (thing: Thing) => number): Thing[] {
  const scores = things.map(scoreOf);
  const half = scores.reduce((most, score) => Math.max(most, score), 0) / 2;
  return things.filter((_, index) => scores[index]! > Math.max(half, 1));
}

/** Sentences that are about a question's subject, or share the most words with it. A note's category counts too. */
export function findSentences<Sentence extends { text: string; category?: string }>(
  sentences: Sentence[],
  question: string,
): Sentence[] {
  const words = askedWords(question);
  const subjects = subjectsOf(question);
  const isThing = findThings(question);
  const ofCategories = new Map<string, Set<number>>();
  return closest(sentences, ({ text, category = '' }) => {
    const named = ofCategories.get(category) ?? askedSubjects(category);
    ofCategories.set(category, named);
    const told = subjects.size > 0 ? toldSubject(text) : undefined;
    const isOnSubject =
      (told !== undefined && subjects.has(told)) || [...subjects].some((subject) => named.has(subject));
    // A question can have more words than the sentences, so theirs are looked up in it.
    const countShared = (own: string) => [...tellingWords(own)].filter((word) => words.has(word)).length;
    const worth = (isOnSubject ? worthOfSubject(subjects) : 0) + (isThing(text) ? THING_WORTH : 0);
    return countShared(text) + 2 * countShared(category) + worth;
  });
}

/** Adds what was said back to an amount, and so on, as people bargain for a while, and the last one counts. */
function addBargains(speech: TranscriptSegment[], lines: Set<number>) {
  const holdsNumber = ({ text }: TranscriptSegment) => findNumbers(text).some(({ value }) => value > 2);
  // What is added is looked at in turn.
  for (const line of lines) {
    const [said, back] = [speech[line]!, speech[line + 1]];
    if (back && !back.text.endsWith('?') && holdsNumber(said) && holdsNumber(back)) lines.add(line + 1);
  }
}

/**
 * Lines of the transcript that answer a question, with those in which it was asked. Where it is about a thing, questions and
 * greetings count, too.
 */
export function findSpeech(meeting: TeamTexts, question: string) {
  if (!question) return [];
  const words = askedWords(question);
  const subjects = subjectsOf(question);
  const isThing = findThings(question);
  const speech = speechOf(meeting);
  const terms = askedTerms(question);
  const onTerms = terms && remarksOf(meeting).filter((remark) => shareOf(remark, terms) > 0.5);
  const lines = new Set(speech.flatMap(({ text }, line) => (!terms && isThing(text) ? [line] : [])));
  const score = (remark: Remark) => {
    const isOnSubject = shareOf(remark, subjects) > 0.5;
    const shared = [...remark.words].filter((word) => words.has(word)).length;
    const isOnThing = lines.has(remark.lines[0]) || lines.has(remark.lines[1]);
    return shared + (isOnSubject ? worthOfSubject(subjects) : 0) + (isOnThing ? THING_WORTH : 0);
  };
  for (const {
    lines: [first, last],
  } of onTerms ?? closest(remarksOf(meeting), score))
    for (let line = first; line <= last; line++) lines.add(line);
  addBargains(speech, lines);
  // "Could we do Friday?" is settled by what follows.
  for (const line of lines)
    if (/\?$/.test(speech[line]!.text) && line + 1 < speech.length) lines.add(line + 1);
  return speech.filter((_, line) => lines.has(line));
}

/** Subjects on which notes or transcript say something. */
export function findSubjects(meeting: TeamTexts): Set<number> {
  const notes = notesOf(meeting);
  return new Set([
    ...[...new Set(notes.map(({ category }) => category))].flatMap((name) => [...askedSubjects(name)]),
    ...notes.flatMap(({ text }) => toldSubject(text) ?? []),
    ...remarksOf(meeting).map(({ shares }) => shares.findIndex((share) => share > 0.5)),
  ]);
}
