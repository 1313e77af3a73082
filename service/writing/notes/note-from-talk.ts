import { PARAGRAPH } from '../../../src/meeting-types/note-category.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { NOTHING_FOUND, notMadeOut, UNSURE, withPointer } from '../reading/empty-notes.ts';
import { holdsFact } from '../reading/holds-fact.ts';
import { FROM_SAMPLE } from '../reading/kept-parts.ts';
import type { TeamTexts } from '../reading/passages.ts';
import type { Request } from '../reading/read-request.ts';
import {
  chooseBest,
  LEAST_FIT,
  LEAST_WORTH,
  lengthOf,
  type Remark,
  readTalk,
  shareOf,
} from '../reading/remarks.ts';
import { MAIN_SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { FROM_TRANSCRIPT, tellSource } from './attributions.ts';
import { chooseMost } from './best-lines.ts';
import {
  type Category,
  type Fit,
  fitsOf,
  isOverview,
  namesThing,
  readAll,
  type Wanted,
} from './fit-notes.ts';
import { tellNumbersApart } from './foreign-numbers.ts';
import { questionsOfGuests, wantsQuestions } from './guest-questions.ts';
import { joinNeighbours, quoteAll } from './quote.ts';
import { findHome, findKnown, listAll, titlesSpeakFor, UNSORTED } from './unsorted.ts';

/**
 * Limits in words for the remarks in all notes together. A short talk has room for nearly all that matters, and the notes of
 * an hour are read in three minutes.
 */
const [MOST_WORDS, MOST_WORDS_OF_LONG_TALK] = [450, 500];
/** Words that an overview has for who somebody is. */
const MOST_WORDS_OF_MAIN = 25;
/** Number of remarks up to which all are taken for notes. */
const FEW_REMARKS = 6;
/** Number of remarks from which on notes get more room, and words that each one adds. Half an hour has some hundred. */
const [LONG_TALK, MORE_WORDS] = [60, 3];
/** Limit for what an overview repeats of the other notes. */
const MOST_REPEATED_WORDS = 90;
/** Least probability with which a remark should stand in an overview that fits in no other note. */
const LEAST_WORTH_OF_REST = 0.3;
/** Least fit of a remark in a note where no overview takes what fits nowhere. */
const LEAST_FIT_OF_NEAREST = 0.35;
/** How nearly a remark has to fit another note as well as the best one to stand in both. */
const AS_GOOD = 0.9;
/** Fit with which a note asks for a remark, whatever the others do, and how much of such it may lack. */
const [ASKED_FOR, MOST_LACKED] = [0.6, 1 / 3];
/** Least fit of what a note without anything surer has, and most such remarks. */
const [LEAST_FIT_OF_UNSURE, MOST_UNSURE] = [0.15, 3];
/** How much has to speak for a talk that can be sorted. Interviews have 0.75 and more. */
const LEAST_KNOWN = 0.7;
/** Least certainty of a talk's subjects for an overview of it. Other kinds of talks have 0.25. */
const LEAST_ALONE = 0.35;
/** Fit below which a remark may well belong elsewhere, so that an overview tells it, too. */
const SURE_FIT = 0.8;

/** What matters most of what stands in other notes: who it is about, what may have been sorted wrongly, and then the best. */
function repeatBest(unsure: Remark[], sure: Remark[]): Remark[] {
  const main = [...unsure, ...sure].filter((remark) => shareOf(remark, MAIN_SUBJECTS) > 0.5);
  const repeated = chooseBest(main, MOST_WORDS_OF_MAIN);
  let room = MOST_REPEATED_WORDS;
  for (const some of [unsure, sure]) {
    const more = chooseBest(
      some.filter((remark) => !repeated.includes(remark)),
      room,
    );
    room -= lengthOf(more);
    repeated.push(...more);
  }
  return repeated;
}

/** Share of small talk with which a remark still opens an overview. */
const MOST_SMALL_TALK = 0.3;

/** Remarks without the small talk before the first that tells something. */
function withoutChat(remarks: Remark[]): Remark[] {
  const smallTalk = [subjectAt('Small talk')];
  const first = remarks.findIndex((remark) => shareOf(remark, smallTalk) < MOST_SMALL_TALK);
  return remarks.slice(Math.max(first, 0));
}

/** Subjects on which the team's own words count: what it will do, and what it charges. */
const OF_TEAM = [subjectAt('Next steps'), subjectAt('Our terms')];

/** Remarks that may stand in notes. Where the team is by itself, all do. */
const remarksForNotes = (all: Remark[]): Remark[] =>
  all.every(({ isTeam }) => isTeam)
    ? all
    : all.filter((remark) => !remark.isTeam || shareOf(remark, OF_TEAM) > 0.5);

/** Remarks by the notes in which they fit, that of the first category first. */
interface Sorting {
  /** How well those that are worth a note fit in each, and what is needed. */
  fits: Map<Remark, Fit[]>;
  leastFit: number;
  byNote: Remark[][];
  /** What fits in some note, and what fits there without a doubt. */
  unsure: Remark[];
  sure: Remark[];
  /** What fits in none but an overview. */
  rest: Remark[];
}

/** Remarks that speak of a thing that a title names, and those that go on with them. */
function findNamed(remarks: Remark[], category: Wanted): Set<Remark> {
  const named = new Set<Remark>();
  let last: Remark | undefined;
  for (const remark of remarks) {
    const goesOn = last?.place === remark.place - 1 && last.lines[1] === remark.lines[1];
    if (!goesOn && !namesThing(category, remark.words)) continue;
    named.add(remark);
    last = remark;
  }
  return named;
}

/** Notes whose titles name a thing of which somebody spoke, as "Safety", without all else that other notes have, too. */
function withoutCopies(byNote: Remark[][], categories: Wanted[]): Remark[][] {
  const named = byNote.map((own, place) => findNamed(own, categories[place]!));
  const all = byNote.map((own) => new Set(own));
  const stays = (remark: Remark, place: number) =>
    all[place]!.has(remark) && (named[place]!.size === 0 || named[place]!.has(remark));
  return byNote.map((own, place) =>
    own.filter(
      (remark) => stays(remark, place) || !byNote.some((_, other) => other !== place && stays(remark, other)),
    ),
  );
}

/** Sorts remarks into notes, each where it fits best. */
function sortIntoNotes(all: Remark[], categories: Wanted[]): Sorting {
  const least = categories.some(isOverview) ? LEAST_FIT : LEAST_FIT_OF_NEAREST;
  const byNote = categories.map((): Remark[] => []);
  const sorting: Sorting = { fits: new Map(), leastFit: least, byNote, unsure: [], sure: [], rest: [] };
  // Whoever says hardly a word means it.
  const isTry = all.length <= FEW_REMARKS;
  for (const remark of isTry ? all : all.filter(({ worth }) => worth[1] >= LEAST_WORTH)) {
    const fits = fitsOf(remark, categories);
    sorting.fits.set(remark, fits);
    const [best] = fits.toSorted((a, b) => b.compared - a.compared) as [Fit];
    if (best.alone > least) {
      // Notes that ask for the same, as "Pay" and "Compensation" do, both hold it.
      for (const [place, { compared }] of fits.entries())
        if (compared > best.compared * AS_GOOD) sorting.byNote[place]!.push(remark);
      sorting[best.alone < SURE_FIT ? 'unsure' : 'sure'].push(remark);
    } else if (isTry || remark.worth[1] > LEAST_WORTH_OF_REST) sorting.rest.push(remark);
  }
  // A note that others would leave with a part of what it asks for has all of it, as "Remote work" beside "Place of work".
  for (const [place, own] of byNote.entries()) {
    const asked = [...sorting.fits].flatMap(([remark, fits]) => {
      // What fits another twice as well was said in the way that only that one asks for.
      const best = Math.max(1, ...fits.map(({ alone }) => alone));
      return fits[place]!.alone > ASKED_FOR * best ? [remark] : [];
    });
    if (own.length < asked.length * (1 - MOST_LACKED))
      byNote[place] = [...new Set([...own, ...asked])].sort((a, b) => a.place - b.place);
  }
  return { ...sorting, byNote: withoutCopies(byNote, categories) };
}

function mostWordsFor(all: Remark[]): number {
  const more = MORE_WORDS * Math.max(0, all.length - LONG_TALK);
  return Math.min(MOST_WORDS + more, MOST_WORDS_OF_LONG_TALK);
}

/** Most words of a remark that stands beside others of the same answer, however little it tells by itself. */
const MOST_WORDS_BESIDE = 8;

/** Remarks of a note with what else was said in the same breath and suits it: "Cat and Komatsu mostly" before "Eleven years now". */
function withRestOfAnswers(
  own: Remark[],
  all: Remark[],
  categories: Wanted[],
  leastFit = LEAST_FIT_OF_NEAREST,
): Remark[] {
  const belongs = (remark: Remark, other: Remark) =>
    Math.abs(remark.place - other.place) === 1 &&
    remark.question !== '' &&
    remark.question === other.question &&
    remark.lines[1] === other.lines[1] &&
    holdsFact(remark.text);
  return all.filter(
    (remark) =>
      own.includes(remark) ||
      (lengthOf([remark]) <= MOST_WORDS_BESIDE &&
        own.some((other) => belongs(remark, other)) &&
        fitsOf(remark, categories)[0]!.alone > leastFit),
  );
}

/** Remarks for the first of some categories. An overview also has what matters most in the others. */
function chooseForNote(all: Remark[], categories: Wanted[], { byNote, rest, unsure, sure }: Sorting) {
  const left = categories.some(isOverview) ? rest : [];
  const chosen = new Set(chooseBest([...new Set([...byNote, left].flat())], mostWordsFor(all)));
  const choose = (remarks: Remark[]) => remarks.filter((remark) => chosen.has(remark));
  if (!isOverview(categories[0]!)) return withRestOfAnswers(choose(byNote[0]!), all, categories);
  const overview = [...choose(rest), ...repeatBest(choose(unsure), choose(sure))];
  return withoutChat(overview.sort((a, b) => a.place - b.place));
}

/** What comes nearest to what a note asks for, where nothing surely belongs there. */
const findNearest = ({ fits }: Sorting): Remark[] =>
  [...fits]
    .filter(([, [own]]) => own!.alone > LEAST_FIT_OF_UNSURE)
    .sort(([, [one]], [, [other]]) => other!.alone - one!.alone)
    .slice(0, MOST_UNSURE)
    .map(([remark]) => remark)
    .sort((a, b) => a.place - b.place);

/** Remarks as lines of a note, under words that tell from where they are, and whose. */
function writeLines(
  remarks: Remark[],
  { detailLevel }: Category,
  { isSample = false, ...about }: TeamTexts,
  { lead = '', most = {} as Request['most'] } = {},
): string {
  if (remarks.length === 0) return '';
  const found = chooseMost(joinNeighbours(remarks), most);
  const speakers = [...new Set(found.map(({ speaker }) => speaker))];
  const lines = quoteAll(found, speakers.length > 1 || isSample, lead !== UNSORTED).map(escapeHtml);
  const source = tellSource(speakers, about);
  // Other words that lead to quotes say as much.
  const isTold = isSample || (lead !== '' && source === FROM_TRANSCRIPT);
  const content = detailLevel === PARAGRAPH ? lines.map((line) => `<p>${line}</p>`).join('') : asList(lines);
  return (isSample ? FROM_SAMPLE : '') + lead + (isTold ? '' : `<p>${escapeHtml(source)}</p>`) + content;
}

/**
 * Whether a talk is of a kind that can be sorted: by how certain its subjects are, how much of it finds a note, and the titles
 * of the notes.
 */
function isOfKnownKind(
  all: Remark[],
  certainty: number,
  { sure, unsure }: Sorting,
  titles: string[],
): boolean {
  const worthy = all.filter(({ worth }) => worth[1] >= LEAST_WORTH).length;
  const placed = (sure.length + unsure.length) / Math.max(1, worthy);
  return certainty + placed / 3 + titlesSpeakFor(titles) / 5 > LEAST_KNOWN;
}

/** How a talk is shared out among its notes, a given one first. */
export function shareOut(note: Category, meeting: TeamTexts) {
  const { remarks: said, certainty, unclear } = readTalk(meeting);
  const all = tellNumbersApart(said, meeting);
  const remarks = remarksForNotes(all);
  const categories = readAll(note, meeting, remarks);
  const sorting = sortIntoNotes(remarks, categories);
  const titles = [note, ...(meeting.meetingNotes ?? [])].map(({ name }) => name);
  // An overview alone needs no sorting.
  const isAlone = categories.length === 1 && isOverview(categories[0]!);
  const isKnown = isOfKnownKind(remarks, certainty, sorting, titles) || (isAlone && certainty > LEAST_ALONE);
  return { all, remarks, categories, sorting, isKnown, unclear };
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found, or an answer could not
 * be made out; empty without a transcript. Talks of an unknown kind are not sorted: the first note has all that is worth one, and the others point there.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts, most: Request['most'] = {}): string {
  const { all, remarks, categories, sorting, isKnown, unclear } = shareOut(note, meeting);
  if (all.length === 0) return '';
  const home = isKnown ? undefined : findHome(note, meeting.meetingNotes);
  if (home?.$id === note.$id) return writeLines(listAll(all), note, meeting, { lead: UNSORTED, most });
  const isOfQuestions = wantsQuestions(note);
  const sorted = () => (home ? findKnown(note, all) : chooseForNote(remarks, categories, sorting));
  const found = isOfQuestions ? questionsOfGuests(meeting) : sorted();
  const isAnyClear = found.some((remark) => remark.text !== UNCLEAR);
  const text = isAnyClear ? writeLines(found, note, meeting, { most }) : '';
  if (text && !home) return text;
  if (isOfQuestions) return text || NOTHING_FOUND;
  if (home) return withPointer(text, home.name);
  const asked = unclear.filter((one) => fitsOf(one, categories)[0]!.alone > sorting.leastFit);
  if (asked.length > 0) return notMadeOut(asked);
  const nearest = withRestOfAnswers(findNearest(sorting), remarks, categories, LEAST_FIT_OF_UNSURE);
  return writeLines(nearest, note, meeting, { lead: UNSURE }) || NOTHING_FOUND;
}
