import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { plainText } from '../../texts/html.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { namesPay, thingsIn } from '../reading/read-question.ts';
import { type Remark, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { readCategory } from '../sorting/read-talk.ts';
import { kinOf, SIDES, type Side, SUBJECTS, subjectAt } from '../sorting/subjects.ts';

export type Category = Pick<MeetingNote, '$id' | 'name' | 'prompt' | 'detailLevel'>;

/** What a category asks for. */
export interface Wanted {
  name: string;
  subjects: number[];
  overview: number;
  /** Words of what is said in the way that it asks for. */
  tone?: RegExp;
  /** Things that its title names and no subject covers, as "Uniform" or "Safety". */
  things: Set<string>;
  /** Whether it asks for such a thing alone: its title is one word, as "Parking", or asks for none of the subjects. */
  isOfThings: boolean;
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

/** How well a remark fits under a title that names a thing that it is about. */
const FIT_OF_THING = 0.7;
/** Least probability with which a category asks for a subject. */
const ASKED = 0.3;
/** The same where a title is well understood. */
const WELL_READ = 0.8;

/** How well a category suits a remark: by itself, and compared with others that ask for its subject, too. */
export interface Fit {
  alone: number;
  compared: number;
}

/** Whether words name a thing that a title names. */
export const namesThing = ({ things }: Wanted, words: Set<string>): boolean =>
  [...things].some((word) => words.has(word));

/** How well a remark fits in each of some categories. */
export function fitsOf(
  { shares, words, question, text }: Pick<Remark, 'question' | 'shares' | 'text' | 'words'>,
  categories: Wanted[],
): Fit[] {
  const asked = shares.map((_, place) => categories.reduce((sum, { subjects }) => sum + subjects[place]!, 0));
  const asksFor = tellingWords(question);
  return categories.map((category) => {
    if (isOverview(category)) return { alone: 0, compared: 0 };
    const { subjects, tone, isOfThings } = category;
    // Where a title asks for a subject, too, a thing counts that somebody asked about: "How did the inspection go?"
    if (namesThing(category, isOfThings ? words : asksFor))
      return { alone: FIT_OF_THING, compared: FIT_OF_THING };
    const ofTone = tone && (tone.test(`${question} ${text}`) ? IN_TONE : OUT_OF_TONE);
    const suits = (weigh: (place: number) => number) => {
      const sum = shares.reduce((all, share, place) => all + share * subjects[place]! * weigh(place), 0);
      return sum * (ofTone ?? 1);
    };
    return { alone: suits(() => 1), compared: suits((place) => 1 / (asked[place]! || 1)) };
  });
}

/** Whose talk it is, by the subjects of what is said. */
export function sideOf(remarks: Remark[]): Side {
  const sizes = SIDES.map((side) => {
    const subjects = [...SUBJECTS.keys()].filter(
      (place) => 'side' in SUBJECTS[place]! && SUBJECTS[place].side === side,
    );
    return remarks.reduce((sum, remark) => sum + shareOf(remark, subjects), 0);
  });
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

/** What a category asks for. Each of several questions asks for subjects of its own, which together would hide each other. */
function readPrompt(name: string, prompt: string, side: Side): Pick<Wanted, 'subjects' | 'overview'> {
  const whole = readCategory(name, prompt, side);
  const questions = prompt.split(/\n|(?<=[?;])\s+/).filter((line) => line.includes(' '));
  if (questions.length < 2) return whole;
  const each = questions.map((question) => readCategory('', question, side).subjects);
  const subjects = whole.subjects.map((chance, place) => Math.max(chance, ...each.map((own) => own[place]!)));
  return { ...whole, subjects };
}

/** Chances of subjects, with those of a title that is hardly understood raised: it asks for something, most likely for them. */
function raise(subjects: number[]): number[] {
  const most = Math.max(...subjects);
  return most > ASKED && most < WELL_READ ? subjects.map((chance) => (chance * WELL_READ) / most) : subjects;
}

const SALARY = subjectAt('Salary');

/** What the categories of a meeting ask for, that of a note first. */
export function readAll(note: Category, { meetingNotes }: TeamTexts, remarks: Remark[]): Wanted[] {
  const side = sideOf(remarks);
  const read = ({ name, prompt }: Category): Wanted => {
    const things = new Set(thingsIn(name).keys());
    const { overview, ...read } = readPrompt(name, plainText(prompt), side);
    const subjects = isOverview({ overview }) ? read.subjects : raise(read.subjects);
    // What somebody earns says nothing of a company car or a uniform.
    if (things.size > 0 && !namesPay(`${name} ${plainText(prompt)}`)) subjects[SALARY] = 0;
    return {
      overview,
      subjects,
      name,
      things,
      isOfThings:
        !subjects.some((chance) => chance > ASKED) || (things.size === 1 && tellingWords(name).size === 1),
      tone: TONES.find(([title]) => title.test(name))?.[1],
    };
  };
  const others = (meetingNotes ?? []).filter(({ $id, manualOnly }) => $id !== note.$id && !manualOnly);
  return adopt([note, ...others].map(read));
}
