import { PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { asList, escapeHtml, plainText } from './html.ts';
import { FROM_SAMPLE, NOTHING_FOUND, type TeamTexts, tellingWords } from './passages.ts';
import { joinNeighbours, quote, type Remark, remarksOf, worthOf } from './remarks.ts';
import { askedSubjects } from './sort-talk.ts';
import { NEXT_STEPS } from './subjects.ts';

/** Limits with which all notes of a meeting are read in a minute or so, however long the talk was. */
const MOST_WORDS_IN_ALL = 350;
const MOST_WORDS = 100;
const MOST_QUOTES = 6;
/** An overview has room for as much as this many other notes. */
const OVERVIEW_SIZE = 2;

const MOST_ENTRIES = 50;

const OVERVIEW =
  /\b(?:at a glance|highlights|in (?:a few|short|brief)|key (?:facts|points)|main points|overview|profile|recap|short version|summar(?:y|i[sz]e)|who (?:is this|they are|this is))\b/i;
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
    isOverview: OVERVIEW.test(name) || (named.size === 0 && (OVERVIEW.test(prompt) || REST.test(name))),
    words: tellingWords(name),
  };
}

/** Least share of a category's subjects, compared with the likeliest other subject. */
const LEAST_FIT = 0.4;
/** Least value of a remark in an overview. */
const LEAST_VALUE = 2;

/** How well a remark fits a category, up to 1. */
function suit({ shares, question, text }: Remark, { subjects, words }: Wanted): number {
  const said = tellingWords(`${question} ${text}`);
  const shared = [...words].filter((word) => said.has(word)).length;
  if (words.size > 0 && shared * 2 >= words.size) return 1;
  let [own, other] = [0, 0];
  for (const [subject, share] of shares.entries()) {
    if (subjects.has(subject)) own += share;
    else other = Math.max(other, share);
  }
  return own / (own + other);
}

type Ranking = Map<Remark, number>;

function rankForCategory(remarks: Remark[], wanted: Wanted): Ranking {
  const fitting = remarks.map((remark) => [remark, suit(remark, wanted)] as const);
  return new Map(
    fitting.flatMap(([remark, value]) => (value < LEAST_FIT ? [] : [[remark, value * worthOf(remark)]])),
  );
}

/** Ranks for an overview: what fits no other category belongs there, and the best of each subject. */
function rankForOverview(remarks: Remark[], { subjects }: Wanted, others: Wanted[]): Ranking {
  const taken = new Set(others.flatMap((other) => (other.isOverview ? [] : [...other.subjects])));
  const counts = new Map<number, number>();
  const ranking: Ranking = new Map();
  for (const remark of remarks
    .filter((remark) => worthOf(remark) > LEAST_VALUE)
    .sort((a, b) => worthOf(b) - worthOf(a))) {
    const subject = remark.shares.indexOf(Math.max(...remark.shares));
    const count = counts.get(subject) ?? 0;
    counts.set(subject, count + 1);
    const rest = (taken.has(subject) ? 0.5 : 0.85) ** count;
    ranking.set(remark, worthOf(remark) * rest * (subjects.has(subject) ? 1.5 : 1));
  }
  return ranking;
}

/** The best remarks that have room, in the order in which they were made. */
function chooseBest(ranking: Ranking, mostWords: number, mostQuotes: number): Remark[] {
  const chosen: Remark[] = [];
  let words = 0;
  for (const [remark] of [...ranking].sort(([, a], [, b]) => b - a)) {
    if (chosen.length === mostQuotes) break;
    const length = quote(remark).split(' ').length;
    if (chosen.length > 0 && words + length > mostWords) continue;
    chosen.push(remark);
    words += length;
  }
  return chosen.sort((a, b) => a.place - b.place);
}

function findRemarks(remarks: Remark[], note: Category, { meetingNotes }: TeamTexts): Remark[] {
  const wanted = readCategory(note);
  const all = (meetingNotes ?? []).filter(({ manualOnly }) => !manualOnly).map(readCategory);
  const size = all.reduce((sum, { isOverview }) => sum + (isOverview ? OVERVIEW_SIZE : 1), 0);
  const mostWords = Math.min(MOST_WORDS_IN_ALL / Math.max(size, 1), MOST_WORDS);
  return wanted.isOverview
    ? chooseBest(
        rankForOverview(remarks, wanted, all),
        mostWords * OVERVIEW_SIZE,
        MOST_QUOTES * OVERVIEW_SIZE,
      )
    : chooseBest(rankForCategory(remarks, wanted), mostWords, MOST_QUOTES);
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found; empty without a
 * transcript.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  const remarks = remarksOf(meeting).filter(({ isTeam, shares }) => !isTeam || shares[NEXT_STEPS]! > 0.5);
  if (remarks.length === 0) return '';
  const found = joinNeighbours(findRemarks(remarks, note, meeting));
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
