import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { plainText } from '../../texts/html.ts';
import { namesPay, thingsIn } from '../reading/read-question.ts';
import { type Remark, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { readCategory } from '../sorting/sort-talk.ts';
import { kinOf, SIDES, type Side, SUBJECTS, subjectAt } from '../sorting/subjects.ts';

export type Category = Pick<MeetingNote, '$id' | 'name' | 'prompt' | 'detailLevel'>;

/** Note on which nothing is written yet. */
export const emptyNote = ({ name, prompt }: Pick<MeetingNote, 'name' | 'prompt'>): MeetingNote => ({
  ...EMPTY_CATEGORY,
  $id: name,
  name,
  prompt,
  manualNote: null,
  combinedNote: null,
});

/** What a category asks for. */
export interface Wanted {
  name: string;
  subjects: number[];
  overview: number;
  /** Words of what is said in the way that it asks for. */
  tone?: RegExp;
  /** Things that its title names, as "Safety", by their stems. */
  things: ReadonlyMap<string, string>;
}

/** Titles that ask only for what is said in a certain way, with the words of those who say it so. */
const TONES: [title: RegExp, said: RegExp][] = [
  [
    /\b(?:bonus|desirables?|extras?|nice|on top|optional|plus|pluses|preferred|wish ?list|would (?:help|love))\b/i,
    /\b(?:advantage|bonus|gold|great|handy|help|helps|ideally|love|nice|plus|prefer)\b/i,
  ],
  [
    /\b(?:deal ?breakers?|don['’]t|knock ?outs?|never|no[ -]?gos?|rules? out|won['’]t)\b/i,
    /\b(?:anybody who|can['’]t|don['’]t want|never|no|nobody|not|say no|won['’]t)\b/i,
  ],
];
/** How much better or worse a remark fits where its tone is asked for. */
const [IN_TONE, OUT_OF_TONE] = [2, 0.3];

/** Least probability with which a category asks for a subject. */
const ASKED = 0.3;
/** The same of what a title asks for that is well understood. */
const WELL_READ = 0.85;

/** How well a category suits a remark: by itself, and compared with others that ask for its subject, too. */
export interface Fit {
  alone: number;
  compared: number;
}

/** Whether words name one of some things. */
export const namesAny = (things: ReadonlyMap<string, string>, words: Set<string>) =>
  [...things.keys()].some((word) => words.has(word));

/** How well a remark fits in each of some categories. */
export function fitsOf(
  { shares, question, text }: Pick<Remark, 'question' | 'shares' | 'text'>,
  categories: Wanted[],
): Fit[] {
  const asked = shares.map((_, place) => categories.reduce((sum, { subjects }) => sum + subjects[place]!, 0));
  return categories.map((category) => {
    if (isOverview(category)) return { alone: 0, compared: 0 };
    const { subjects, tone } = category;
    const ofTone = tone && (tone.test(`${question} ${text}`) ? IN_TONE : OUT_OF_TONE);
    const suits = (weigh: (place: number) => number) => {
      const sum = shares.reduce((all, share, place) => all + share * subjects[place]! * weigh(place), 0);
      return sum * (ofTone ?? 1);
    };
    return { alone: suits(() => 1), compared: suits((place) => 1 / (asked[place]! || 1)) };
  });
}

/** Subjects that belong to each side. */
export const OF_SIDES = SIDES.map((side) =>
  [...SUBJECTS.keys()].filter((place) => 'side' in SUBJECTS[place]! && SUBJECTS[place].side === side),
);

/** Whose talk it is, by the subjects of what is said. */
function sideOf(remarks: Remark[]): Side {
  const sizes = OF_SIDES.map((own) => remarks.reduce((sum, remark) => sum + shareOf(remark, own), 0));
  return SIDES[sizes.indexOf(Math.max(...sizes))]!;
}

/** Has categories also take what belongs to their subjects and no other category asks for. */
function adopt(categories: Wanted[]): Wanted[] {
  const isAsked = (subject: number) => categories.some(({ subjects }) => subjects[subject]! > ASKED);
  return categories.map((category) => {
    const subjects = [...category.subjects];
    for (const [subject, others] of kinOf)
      for (const other of others)
        if (!isAsked(other)) subjects[other] = Math.max(subjects[other]!, category.subjects[subject]!);
    return { ...category, subjects };
  });
}

/** Whether a category asks for all of a talk. */
export const isOverview = ({ overview }: Pick<Wanted, 'overview'>) => overview > 0.5;

const SALARY = subjectAt('Salary');

/** What the categories of a meeting ask for, that of a note first. */
export function readAll(note: Category, notes: Category[], remarks: Remark[]): Wanted[] {
  const side = sideOf(remarks);
  const read = ({ name, prompt }: Category): Wanted => {
    const things = thingsIn(name);
    const asked = readCategory(name, plainText(prompt), side);
    const { overview } = asked;
    // "Which ones does the reference name?" hides what "Weaknesses" asks for.
    const isRead = overview > ASKED || asked.subjects.some((chance) => chance > ASKED);
    const chances = isRead ? asked.subjects : readCategory(name, '', side).subjects;
    // A title asks for something, and most likely for what is likeliest.
    const most = Math.max(...chances);
    const subjects = chances.map((chance) => (most > ASKED ? (chance * WELL_READ) / most : chance));
    // What somebody earns says nothing of a company car or a uniform.
    if (things.size > 0 && !namesPay(`${name} ${plainText(prompt)}`)) subjects[SALARY] = 0;
    // Where somebody asked about "Safety", that alone is meant, and otherwise what is most like it.
    const isOfThings =
      !name.includes(' ') && remarks.some(({ question }) => namesAny(things, tellingWords(question)));
    return {
      overview,
      subjects: isOfThings ? subjects.map(() => 0) : subjects,
      name,
      things,
      tone: TONES.find(([title]) => title.test(name))?.[1],
    };
  };
  return adopt([note, ...notes.filter(({ $id }) => $id !== note.$id)].map(read));
}
