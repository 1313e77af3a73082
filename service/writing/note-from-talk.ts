import { PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { asList, escapeHtml, plainText } from './html.ts';
import { FROM_SAMPLE } from './kept-parts.ts';
import { NOTHING_FOUND, type TeamTexts } from './passages.ts';
import { joinNeighbours, quote } from './quote.ts';
import { type Remark, remarksOf, worthOf } from './remarks.ts';
import { askedSubjects, namedSubjects } from './sort-talk.ts';
import { JOB_ON_OFFER, NEXT_STEPS, SIDES, type Side, SUBJECTS } from './subjects.ts';
import { tellingWords } from './telling-words.ts';

/** Limits in words with which notes are read in a minute or so, however long the talk was: for all but the overview. */
const MOST_WORDS_IN_ALL = 260;
/** Limits for one note. */
const [MOST_WORDS, MOST_QUOTES] = [120, 10];
/** Limits for what matters most in an overview, and for what stands nowhere else. */
const [MOST_WORDS_OF_BEST, MOST_WORDS_OF_REST] = [100, 80];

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
  /** Subjects, as places in `SUBJECTS`, and those of them that stand in the title. */
  subjects: Set<number>;
  named: Set<number>;
  isOverview: boolean;
  /** Words of the title, for subjects that nobody has thought of. */
  words: Set<string>;
}

function readCategory({ name, prompt }: Pick<Category, 'name' | 'prompt'>, side: Side): Wanted {
  const entries = plainText(prompt)
    .split(/[,.;:?!•\n]| and /)
    .slice(0, MOST_ENTRIES);
  const named = namedSubjects(name, side);
  // A title that names its subject says more than what a prompt may mean.
  const read = named.size > 0 ? namedSubjects : askedSubjects;
  const asked = new Set(entries.flatMap((entry) => [...read(entry, side)]));
  return {
    named,
    subjects: named.size + asked.size > 0 ? new Set([...named, ...asked]) : askedSubjects(name, side),
    isOverview:
      OVERVIEW.test(name) ||
      ASKS_FOR_OVERVIEW.test(prompt) ||
      (named.size === 0 && (OVERVIEW.test(prompt) || REST.test(name))),
    words: tellingWords(name),
  };
}

/** Whose talk it is, by the subjects of what is said. */
function sideOf(remarks: Remark[]): Side {
  const sizes = SIDES.map((side) =>
    remarks.reduce(
      (sum, { shares }) =>
        sum + shares.reduce((own, share, subject) => own + (SUBJECTS[subject]!.side === side ? share : 0), 0),
      0,
    ),
  );
  return SIDES[sizes.indexOf(Math.max(...sizes))]!;
}

/** How well a remark fits a category, up to 1: the share of its subjects, compared with the likeliest other one. */
function suit({ shares, words }: Remark, category: Wanted, side: Side): number {
  const shared = [...category.words].filter((word) => words.has(word)).length;
  if (category.words.size > 0 && shared * 2 >= category.words.size) return 1;
  const lead = SUBJECTS.findIndex((subject) => subject.side === side);
  let [own, other] = [0, 0];
  for (const [subject, share] of shares.entries()) {
    const its = SUBJECTS[subject]!.side;
    if (category.subjects.has(its && its !== side ? lead : subject)) own += share;
    else other = Math.max(other, share);
  }
  const likeliest = shares.indexOf(Math.max(...shares));
  // Of two categories with the same subject, the one with it in its title is meant, or else the one that is about less.
  return own / (own + other) + (category.named.has(likeliest) ? 0.1 : 0) - category.subjects.size / 100;
}

/** Remarks with their ranks. */
type Ranking = [remark: Remark, rank: number][];

const [LEAST_FIT, LEAST_FIT_OF_NEAREST] = [0.4, 0.3];
/** How much better a remark has to fit another category to be left to it. */
const CLEARLY = 1.1;

function rankForCategory(
  remarks: Remark[],
  wanted: Wanted,
  others: Wanted[],
  least: number,
  taken: Set<Remark>,
  side: Side,
): Ranking {
  return remarks.flatMap((remark): Ranking => {
    const fit = suit(remark, wanted, side);
    const isElsewhere = others.some((other) => suit(remark, other, side) > fit * CLEARLY);
    const room = taken.has(remark) ? 0.5 : 1;
    return fit < least || isElsewhere ? [] : [[remark, fit * worthOf(remark) * room]];
  });
}

/** Least worth of a remark in a note, and its least rank compared with the best one. */
const LEAST_WORTH = 1;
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

/** Remarks for a note. All notes of the meeting are chosen one after the other, so that each holds what the others lack. */
function chooseRemarks(all: Remark[], note: Category, { meetingNotes }: TeamTexts): Remark[] {
  const isNote = ({ name, prompt }: Category) => name === note.name && prompt === note.prompt;
  const written = (meetingNotes ?? []).filter(({ manualOnly }) => !manualOnly);
  const notes = written.some(isNote) ? written : [...written, note];
  const side = sideOf(all);
  const wanted = readCategory(note, side);
  const categories = notes.map((one) => (isNote(one) ? wanted : readCategory(one, side)));
  const others = categories.filter(({ isOverview }) => !isOverview);
  // What recruiters tell of the job on offer says nothing of the candidate.
  const isOfferAsked = others.some(({ subjects }) => subjects.has(JOB_ON_OFFER));
  const remarks = isOfferAsked ? all : all.filter(({ shares }) => shares[JOB_ON_OFFER]! < 0.4);
  // Where no overview takes what is left, a remark goes to the nearest category.
  const hasRest = others.length < notes.length || notes.length === 1;
  const least = hasRest ? LEAST_FIT : LEAST_FIT_OF_NEAREST;
  const taken = new Set<Remark>();
  let left = notes.length;
  // What one note leaves of its share is for the next ones.
  const share = () => (MOST_WORDS_IN_ALL - lengthOf([...taken])) / left--;
  for (const category of others) {
    const rest = others.filter((other) => other !== category);
    const ranking = rankForCategory(remarks, category, rest, least, taken, side);
    const chosen = chooseBest(ranking, Math.min(share(), MOST_WORDS));
    if (category === wanted) return chosen;
    for (const remark of chosen) taken.add(remark);
  }
  // An overview tells what matters most, wherever else it stands, and what stands nowhere else.
  const rank = (some: Remark[]): Ranking => some.map((remark) => [remark, worthOf(remark)]);
  const best = chooseBest(rank(remarks), MOST_WORDS_OF_BEST);
  const rest = remarks.filter((remark) => !taken.has(remark) && !best.includes(remark));
  const room = MOST_WORDS_IN_ALL - lengthOf([...taken]);
  const more = chooseBest(rank(rest), Math.max(room, MOST_WORDS_OF_REST));
  return [...best, ...more].sort((a, b) => a.place - b.place);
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
