import type { WordTrail } from '../learning/memory-network.ts';
import { tracesIn } from '../learning/traces.ts';
import { likenessOf, wordsIn } from '../learning/word-vectors.ts';
import { namesPay, thingsIn } from '../reading/read-question.ts';
import { readCategory, type Sentence, type Sorted } from '../sorting/sort-talk.ts';
import { type Side, SUBJECTS, subjectAt } from '../sorting/subjects.ts';

/** What traces of words begin with, which tell what a sentence says. */
export const SAID = 'said ';

/** Title of a note with what it is about. */
export interface Title {
  name: string;
  prompt: string;
}

/** How nearly something is so, in steps that are told apart. */
const step = (name: string, share: number, steps: number) =>
  `${name} ${Math.min(steps - 1, Math.floor(share * steps))}`;

const SALARY = subjectAt('Salary');

/** Least chance with which a title asks for a subject. */
const ASKED = 0.3;

/** What tells of each sentence of a talk whether a note should hold it: how it was read, beside what the title asks for. */
export function trailsOfPick(
  sentences: Sentence[],
  sorted: Sorted[],
  { name, prompt }: Title,
  side: Side | undefined,
): WordTrail[] {
  const { subjects, overview } = readCategory(name, prompt, side);
  // What somebody earns says nothing of a company car or a uniform.
  if (thingsIn(name).size > 0 && !namesPay(`${name} ${prompt}`)) subjects[SALARY] = 0;
  const words = wordsIn(`${name} ${prompt}`);
  const asked = subjects.flatMap((chance, subject) =>
    chance > ASKED ? [`asks for ${SUBJECTS[subject]!.label}`] : [],
  );
  const ofTitle = [...asked, step('overview', overview, 3), `subjects ${Math.min(asked.length, 4)}`];
  const likeness = likenessOf(
    words,
    sentences.map(({ text }) => wordsIn(text)),
  );
  const isTeamKnown = sentences.some(({ isTeam }) => isTeam);
  return sentences.map(({ line, text, speaker, isTeam }, index) => {
    const { shares, worth, isQuestion, tie } = sorted[index]!;
    const [most, next] = [...shares.keys()].sort((a, b) => shares[b]! - shares[a]!) as [number, number];
    const fit = shares.reduce((sum, share, subject) => sum + share * subjects[subject]!, 0);
    const before = sentences[index - 1];
    const traces = [
      ...ofTitle,
      step('fit', fit, 8),
      `is ${SUBJECTS[most]!.label}`,
      step(`is ${SUBJECTS[most]!.label}, asked`, subjects[most]!, 3),
      step('next asked', shares[next]! > 0.15 ? subjects[next]! : 0, 3),
      step('sure', shares[most]!, 4),
      step('some', worth[0], 5),
      step('much', worth[1], 5),
      step('most', worth[2], 4),
      step('tied', tie, 4),
      step('like', likeness[index]!, 8),
      isQuestion ? 'asks' : 'tells',
      line === before?.line ? 'same line' : 'new line',
      ...tracesIn(text, SAID),
    ];
    if (speaker && before) traces.push(speaker === before.speaker ? 'same voice' : 'other voice');
    if (speaker && isTeamKnown) traces.push(isTeam ? 'by the team' : 'by a guest');
    return { traces, words };
  });
}
