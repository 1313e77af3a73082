import { notesOf, speechOf, type TeamTexts } from '../reading/passages.ts';
import { FEW_SUBJECTS, thingsIn } from '../reading/read-question.ts';
import { remarksOf, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, toldSubject } from '../sorting/read-talk.ts';

export const isAboutSomething = (question: string) => tellingWords(question).size > 0;

/** A subject in common counts as much as two words, and as one where the question may mean several. */
const worthOfSubject = (subjects: Set<number>) => (subjects.size > FEW_SUBJECTS ? 1 : 2);

/** Whether a text mentions one of some things, which are given by their stems. */
export const mentions = (text: string, things: ReadonlyMap<string, string>): boolean =>
  things.size > 0 && [...tellingWords(text)].some((word) => things.has(word));

/** A thing that only this question is about counts as much as this many words. */
const THING_WORTH = 3;

/** Things that have most in common with a question, in their own order. */
function closest<Thing>(things: Thing[], scoreOf: (thing: Thing) => number): Thing[] {
  const scores = things.map(scoreOf);
  const half = scores.reduce((most, score) => Math.max(most, score), 0) / 2;
  return things.filter((_, index) => scores[index]! > half);
}

/** Sentences that are about a question's subject, or share the most words with it. A note's category counts too. */
export function findSentences<Sentence extends { text: string; category?: string }>(
  sentences: Sentence[],
  question: string,
): Sentence[] {
  const words = tellingWords(question);
  const subjects = askedSubjects(question);
  const things = thingsIn(question);
  const ofCategories = new Map<string, Set<number>>();
  return closest(sentences, ({ text, category = '' }) => {
    const named = ofCategories.get(category) ?? askedSubjects(category);
    ofCategories.set(category, named);
    const told = subjects.size > 0 ? toldSubject(text) : undefined;
    const isOnSubject =
      (told !== undefined && subjects.has(told)) || [...subjects].some((subject) => named.has(subject));
    // A question can have more words than the sentences, so theirs are looked up in it.
    const countShared = (own: string) => [...tellingWords(own)].filter((word) => words.has(word)).length;
    const worth = (isOnSubject ? worthOfSubject(subjects) : 0) + (mentions(text, things) ? THING_WORTH : 0);
    return countShared(text) + countShared(category) + worth;
  });
}

/**
 * Lines of the transcript that answer a question, with those in which it was asked. Where it is about a thing, questions and
 * greetings count, too.
 */
export function findSpeech(meeting: TeamTexts, question: string) {
  if (!question) return [];
  const words = tellingWords(question);
  const subjects = askedSubjects(question);
  const things = thingsIn(question);
  const speech = speechOf(meeting);
  const lines = new Set(speech.flatMap(({ text }, line) => (mentions(text, things) ? [line] : [])));
  const remarks = closest(remarksOf(meeting), (remark) => {
    const isOnSubject = shareOf(remark, subjects) > 0.5;
    const shared = [...remark.words].filter((word) => words.has(word)).length;
    const isOnThing = lines.has(remark.lines[0]) || lines.has(remark.lines[1]);
    return shared + (isOnSubject ? worthOfSubject(subjects) : 0) + (isOnThing ? THING_WORTH : 0);
  });
  for (const {
    lines: [first, last],
  } of remarks)
    for (let line = first; line <= last; line++) lines.add(line);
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
