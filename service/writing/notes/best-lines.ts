import { splitSentences } from '../../texts/html.ts';
import { findAmounts } from '../amounts/amounts.ts';
import type { Request } from '../reading/read-request.ts';
import { shareOf, worthOf } from '../reading/remarks.ts';
import { type Sorted, sortTalk } from '../sorting/sort-talk.ts';
import { MAIN_SUBJECTS, namedSubjects, subjectAt } from '../sorting/subjects.ts';

type WeighedLine = Pick<Sorted, 'shares' | 'worth'> & { text: string };

export const isQuote = ({ text }: { text: string }): boolean => text.includes('“');

/** Lines as they are worth by themselves. Of several quotes, the one that tells most counts. */
export const weigh = <Line extends { text: string }>(lines: Line[]): (Line & WeighedLine)[] =>
  lines.map((line) => {
    const quotes = line.text.match(/[^“”]+(?=”)/g) ?? [line.text];
    const [best] = sortTalk(quotes.map((text, place) => ({ line: place, text }))).toSorted(
      (a, b) => worthOf(b) - worthOf(a),
    );
    return { ...line, shares: best!.shares, worth: best!.worth };
  });

const SALARY = subjectAt('Salary');

/** How much of a sentence may be on a subject that isn't to be told. */
const MOST_TOLD = 0.3;

/** Whether a text tells of the subject that a name stands for: "you earn 62k" is the salary, too. */
export function tellsOf(name: string, text: string): boolean {
  const subjects = namedSubjects(name);
  // Within a sentence on something else, an amount may be one.
  const isPaid = findAmounts(text).some(({ isSure, period }) => isSure || period);
  if (subjects.has(SALARY) && isPaid) return true;
  const sentences = text.split(/[“”\n]/).flatMap(splitSentences);
  const sorted = sortTalk(sentences.map((sentence, line) => ({ line, text: sentence })));
  return sorted.some((sentence) => shareOf(sentence, subjects) > MOST_TOLD);
}

const SMALL_TALK = subjectAt('Small talk');

/** How much a line matters: what it is worth, and how surely it is about something. */
const weightOf = (line: WeighedLine) => worthOf(line) + Math.max(...line.shares.toSpliced(SMALL_TALK, 1));

/**
 * The lines that matter most, as many as are asked for, in their own order. First of all comes who somebody is, and each tells of
 * another subject as long as there are any. What people typed comes before quotes, which stand in the transcript.
 */
export function chooseMost<Line extends WeighedLine>(
  lines: Line[],
  { lines: mostLines, words: mostWords = Number.POSITIVE_INFINITY }: Request['most'],
): Line[] {
  const best = lines.toSorted((a, b) => weightOf(b) - weightOf(a));
  const main = best.filter((line) => shareOf(line, MAIN_SUBJECTS) > 0.5).slice(0, 1);
  const bySubject = Map.groupBy(best, ({ shares }) => shares.indexOf(Math.max(...shares)));
  const first = [...bySubject.values()].map(([line]) => line!);
  const ranked = [...new Set([...main, ...first, ...best])].toSorted(
    (a, b) => Number(isQuote(a)) - Number(isQuote(b)),
  );
  let room = mostWords;
  const chosen = new Set(
    ranked.slice(0, mostLines).filter(({ text }, place) => {
      room -= text.split(/\s+/).length;
      return room >= 0 || place === 0;
    }),
  );
  return lines.filter((line) => chosen.has(line));
}
