import { PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { asList, escapeHtml, plainText } from './html.ts';
import { FROM_SAMPLE, NOTHING_FOUND, type TeamTexts, tellingWords } from './passages.ts';
import { joinNeighbours, quote, type Remark, remarksOf, worthOf } from './remarks.ts';
import { askedSubjects } from './sort-talk.ts';
import { JOB_ON_OFFER, NEXT_STEPS, SIDES, SUBJECTS } from './subjects.ts';

/** Limit with which all notes of a meeting are read in a minute or so, however long the talk was. */
const MOST_WORDS_IN_ALL = 320;
/** Limits for one note. */
const [MOST_WORDS, MOST_QUOTES] = [100, 10];
const MOST_WORDS_IN_OVERVIEW = 150;

const MOST_ENTRIES = 50;

const OVERVIEW =
  /\b(?:at a glance|big picture|gist|highlights|in (?:a few|short|brief)|key (?:facts|points)|main points|nutshell|overview|profile|recap|short version|snapshot|summar(?:y|i[sz]e)|about (?:her|him|them)|first impression|in their own words|who (?:are|is) (?:he|it|she|they|this)|who (?:he|it|she|this) is|who they are)\b/i;
/** Prompts that ask for an overview, whatever the title. */
const ASKS_FOR_OVERVIEW =
  /\b(?:(?:few|short|some|three|two) (?:lines|sentences|words)|who (?:he|it|she|this) is|who they are)\b/i;
/** Titles of notes for whatever the others don't hold. */
const REST =
  /\b(?:additional|anything else|comments|everything else|general|miscellaneous|notes|other|remarks)\b/i;

type Category = Pick<MeetingNote, 'name' | 'prompt' | 'detailLevel'>;

/** What a category is about. */
interface Wanted {
  /** Subjects, as places in `SUBJECTS`. */
  subjects: Set<number>;
  isOverview: boolean;
  /** Words of the title, for subjects that nobody has thought of. */
  words: Set<string>;
}

function readCategory({ name, prompt }: Pick<Category, 'name' | 'prompt'>): Wanted {
  const entries = plainText(prompt)
    .split(/[,.;:?!•\n]| and /)
    .slice(0, MOST_ENTRIES);
  const named = askedSubjects(name);
  return {
    subjects: new Set([...named, ...entries.flatMap((entry) => [...askedSubjects(entry)])]),
    isOverview:
      OVERVIEW.test(name) ||
      ASKS_FOR_OVERVIEW.test(prompt) ||
      (named.size === 0 && (OVERVIEW.test(prompt) || REST.test(name))),
    words: tellingWords(name),
  };
}

/** How well a remark fits a category, up to 1: the share of its subjects, compared with the likeliest other one. */
function suit({ shares, words }: Remark, category: Wanted): number {
  const shared = [...category.words].filter((word) => words.has(word)).length;
  if (category.words.size > 0 && shared * 2 >= category.words.size) return 1;
  let [own, other] = [0, 0];
  for (const [subject, share] of shares.entries()) {
    if (category.subjects.has(subject)) own += share;
    else other = Math.max(other, share);
  }
  return own / (own + other);
}

/** Remarks with their ranks. */
type Ranking = [remark: Remark, rank: number][];

const [LEAST_FIT, LEAST_FIT_OF_NEAREST] = [0.4, 0.3];
/** How much better a remark has to fit another category to be left to it. */
const CLEARLY = 1.1;

function rankForCategory(remarks: Remark[], wanted: Wanted, others: Wanted[], least: number): Ranking {
  return remarks.flatMap((remark): Ranking => {
    const fit = suit(remark, wanted);
    const isElsewhere = others.some((other) => suit(remark, other) > fit * CLEARLY);
    return fit < least || isElsewhere ? [] : [[remark, fit * worthOf(remark)]];
  });
}

/** What somebody does, what there is to do, and who speaks of whom: the first subject of each side. */
const LEADS = new Set(SIDES.map((side) => SUBJECTS.findIndex((subject) => subject.side === side)));
/** Value of each further remark on a subject, compared with the one before it. */
const FURTHER = 0.85;

/** Ranks for an overview, which begins with what it is all about, and holds what stands in no other note. */
function rankForOverview(remarks: Remark[], { subjects }: Wanted, taken: Set<Remark>): Ranking {
  const counts = new Map<number, number>();
  return remarks
    .map((remark) => ({ remark, worth: worthOf(remark) }))
    .sort((a, b) => b.worth - a.worth)
    .flatMap(({ remark, worth }): Ranking => {
      const subject = remark.shares.indexOf(Math.max(...remark.shares));
      const count = counts.get(subject) ?? 0;
      counts.set(subject, count + 1);
      const isLead = count === 0 && LEADS.has(subject);
      if (subject === JOB_ON_OFFER || (taken.has(remark) && !isLead)) return [];
      return [[remark, worth * FURTHER ** count * (subjects.has(subject) ? 1.5 : 1)]];
    });
}

/** Least worth of a remark in a note, and its least rank compared with the best one. */
const LEAST_WORTH = 3;
const LEAST_RANK = 0.05;

const lengthOf = (remarks: Remark[]) =>
  remarks.reduce((sum, remark) => sum + quote(remark).split(' ').length, 0);

/** The best remarks that have room, in the order in which they were made. A short note is better than a filled one. */
function chooseBest(ranking: Ranking, mostWords: number): Remark[] {
  const chosen: Remark[] = [];
  const sorted = ranking
    .filter(([remark]) => worthOf(remark) >= LEAST_WORTH)
    .toSorted(([, a], [, b]) => b - a);
  for (const [remark, rank] of sorted) {
    if (chosen.length === MOST_QUOTES || rank < sorted[0]![1] * LEAST_RANK) break;
    if (chosen.length === 0 || lengthOf([...chosen, remark]) <= mostWords) chosen.push(remark);
  }
  return chosen.sort((a, b) => a.place - b.place);
}

/** Remarks for a note. The meeting's other notes are chosen too: an overview holds what has no place in any of them. */
function chooseRemarks(remarks: Remark[], note: Category, { meetingNotes }: TeamTexts): Remark[] {
  const wanted = readCategory(note);
  const others = (meetingNotes ?? [])
    .filter(({ manualOnly, name, prompt }) => !manualOnly && (name !== note.name || prompt !== note.prompt))
    .map(readCategory);
  const categories = [wanted, ...others].filter(({ isOverview }) => !isOverview);
  // Where no overview takes what is left, a remark goes to the nearest category.
  const hasOverview = categories.length <= others.length;
  const least = hasOverview || others.length === 0 ? LEAST_FIT : LEAST_FIT_OF_NEAREST;
  const share = MOST_WORDS_IN_ALL / (others.length + 1);
  const choose = (category: Wanted) => {
    const rest = categories.filter((other) => other !== category);
    return chooseBest(rankForCategory(remarks, category, rest, least), Math.min(share, MOST_WORDS));
  };
  if (!wanted.isOverview) return choose(wanted);
  const taken = categories.flatMap(choose);
  const room = Math.max(MOST_WORDS_IN_ALL - lengthOf(taken), share);
  return chooseBest(rankForOverview(remarks, wanted, new Set(taken)), Math.min(room, MOST_WORDS_IN_OVERVIEW));
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found; empty without a
 * transcript.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  const remarks = remarksOf(meeting).filter(({ isTeam, shares }) => !isTeam || shares[NEXT_STEPS]! > 0.5);
  if (remarks.length === 0) return '';
  const found = joinNeighbours(chooseRemarks(remarks, note, meeting));
  if (found.length === 0) return NOTHING_FOUND;
  const speakers = new Set(found.map(({ speaker }) => speaker));
  const [only] = speakers.size === 1 && !meeting.isSample ? speakers : [];
  const lines = found.map((remark) => {
    const source = only === undefined && remark.speaker ? `${remark.speaker}: ` : '';
    return escapeHtml(source + quote(remark));
  });
  const title = only ? `<p>In the words of ${escapeHtml(only)}:</p>` : '<p>From the transcript:</p>';
  const content =
    note.detailLevel === PARAGRAPH ? lines.map((line) => `<p>${line}</p>`).join('') : asList(lines);
  return (meeting.isSample ? FROM_SAMPLE : title) + content;
}
