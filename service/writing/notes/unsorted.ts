import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { UNSORTED } from '../reading/empty-notes.ts';
import { isPromise } from '../reading/find-promises.ts';
import { chooseBest, type Remark, shareOf } from '../reading/remarks.ts';
import { isSummary, namedSubjects, type Side, subjectAt } from '../sorting/subjects.ts';
import type { Category } from './categories.ts';

// Talks of an unknown kind, such as exit talks and rounds among colleagues, are not sorted, since two of five remarks would
// stand in the wrong note. The first note has them all, and the others point there.

/** Whether notes have the talk in its own order, as its kind isn't known. */
export const areUnsorted = (notes: MeetingNote[] | null): boolean =>
  (notes ?? []).some(({ combinedNote }) => combinedNote?.includes(UNSORTED));

const NEXT_STEPS = subjectAt('Next steps');
/** Subjects that are the same in any talk. */
const IN_ANY_TALK = new Set(
  (['Salary', 'Notice period', 'Availability', 'Place of work', 'Working hours', 'Next steps'] as const).map(
    subjectAt,
  ),
);

/** Subjects that a title names: "Salary and Notice" has two. */
const subjectsOf = (title: string) => title.split(/,|&|\band\b/i).flatMap((part) => [...namedSubjects(part)]);

/** Subjects that a title names, and that are the same in any talk. */
const knownSubjects = (title: string) =>
  new Set(subjectsOf(title).filter((subject) => IN_ANY_TALK.has(subject)));

/** Titles of notes on what the team offers: "The Offer", but not "Other offers". */
const OFFERS = /^(?!.*\b(?:any|competing|counter|other|rival)[ -]?offers?\b).*\boffer(?:ed|ing)?\b/i;

/** How much the titles of notes speak for a talk that can be sorted, from -1 to 1. Those of interviews name their subjects. */
export function titlesSpeakFor(notes: { name: string }[], side: Side): number {
  const titles = notes.map(({ name }) => name);
  // What a client offers is the pay.
  if (side !== 'client' && titles.some((title) => OFFERS.test(title))) return -1;
  const others = titles.filter((title) => knownSubjects(title).size === 0 && !isSummary(title));
  return others.filter((title) => subjectsOf(title).length > 0).length / Math.max(1, others.length);
}

/** The note that has what isn't sorted: the first whose title isn't understood anyway. Undefined where all are. */
export function findHome(note: Category, notes: Category[]): Category | undefined {
  const isOpen = ({ name }: Category) => knownSubjects(name).size === 0;
  return notes.some(({ $id }) => $id === note.$id) ? notes.find(isOpen) : note;
}

/** Limit in words for all remarks of a talk. No other note repeats them. */
const MOST_WORDS = 900;

/** What is worth most of a talk, in its order. */
export const listAll = (remarks: Remark[]): Remark[] => chooseBest(remarks, MOST_WORDS);

/** What belongs under a title whatever kind of talk it is. */
export function findKnown({ name }: Category, remarks: Remark[]): Remark[] {
  const subjects = knownSubjects(name);
  const isTask = ({ text }: Remark) => subjects.has(NEXT_STEPS) && isPromise(text);
  const isOn = (shares: number[]) => shareOf({ shares }, subjects) > 0.5;
  return remarks.filter((remark) => isTask(remark) || isOn(remark.shares) || isOn(remark.mentions));
}
