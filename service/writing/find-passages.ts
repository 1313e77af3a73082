import { notesOf, speechOf, type TeamTexts } from './passages.ts';
import { remarksOf, shareOf } from './remarks.ts';
import { askedSubjects, toldSubject } from './sorting/read-talk.ts';
import { tellingWords } from './telling-words.ts';

export const isAboutSomething = (question: string) => tellingWords(question).size > 0;

/** A subject in common counts as much as this many words. */
const SUBJECT_WORTH = 2;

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
  const ofCategories = new Map<string, Set<number>>();
  return closest(sentences, ({ text, category = '' }) => {
    const named = ofCategories.get(category) ?? askedSubjects(category);
    ofCategories.set(category, named);
    const told = subjects.size > 0 ? toldSubject(text) : undefined;
    const isOnSubject =
      (told !== undefined && subjects.has(told)) || [...subjects].some((subject) => named.has(subject));
    // A question can have more words than the sentences, so theirs are looked up in it.
    const countShared = (own: string) => [...tellingWords(own)].filter((word) => words.has(word)).length;
    return countShared(text) + countShared(category) + (isOnSubject ? SUBJECT_WORTH : 0);
  });
}

/** Lines of the transcript that answer a question, with those in which it was asked. */
export function findSpeech(meeting: TeamTexts, question: string) {
  if (!question) return [];
  const words = tellingWords(question);
  const subjects = askedSubjects(question);
  const remarks = closest(remarksOf(meeting), (remark) => {
    const isOnSubject = shareOf(remark, subjects) > 0.5;
    const shared = [...remark.words].filter((word) => words.has(word)).length;
    return shared + (isOnSubject ? SUBJECT_WORTH : 0);
  });
  const lines = new Set<number>();
  for (const {
    lines: [first, last],
  } of remarks)
    for (let line = first; line <= last; line++) lines.add(line);
  return speechOf(meeting).filter((_, line) => lines.has(line));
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
