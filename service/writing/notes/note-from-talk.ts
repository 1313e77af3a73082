import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { NEEDS_MODEL, NOTHING_FOUND, notMadeOut, UNSORTED, withPointer } from '../reading/empty-notes.ts';
import { FROM_SAMPLE } from '../reading/kept-parts.ts';
import { isGuestHeard, type TeamTexts } from '../reading/passages.ts';
import { ASKS_WEAKNESS } from '../reading/read-question.ts';
import { readRequest } from '../reading/read-request.ts';
import { chooseBest, LEAST_WORTH, type Remark, readRemarks, shareOf, worthOf } from '../reading/remarks.ts';
import { OF_GUESTS, subjectAt } from '../sorting/subjects.ts';
import { FROM_TRANSCRIPT, tellSource } from './attributions.ts';
import { chooseMost } from './best-lines.ts';
import { type Category, type Fit, fitsOf, isOverview, namesAny, readAll, type Wanted } from './fit-notes.ts';
import { questionsOfGuests, wantsQuestions } from './guest-questions.ts';
import { quote } from './quote.ts';
import { joinInStyle } from './restyle.ts';
import { findHome, findKnown, listAll, titlesSpeakFor } from './unsorted.ts';

/**
 * Limit in words for what all notes quote together. A short talk has room for nearly all that matters, and the notes of an hour are
 * read in five minutes.
 */
const MOST_WORDS = 900;
/** Number of remarks up to which all are taken for notes. */
const FEW_REMARKS = 6;
/** Limit for what an overview has that fits in no other note. */
const MOST_WORDS_OF_REST = 500;
/** Least probability with which a remark should stand in an overview that fits in no other note. */
const LEAST_WORTH_OF_REST = 0.2;
/** Most share of small talk in it. */
const [SMALL_TALK, MOST_CHAT] = [[subjectAt('Small talk')], 0.3];
/** Least fit of a remark in a note where an overview takes what fits nowhere, and where none does. */
const [LEAST_FIT, LEAST_FIT_OF_NEAREST] = [0.4, 0.25];
/** Least fit of a sentence for whose sake a note has all that was said with it, and most remarks that are taken so. */
const [LEAST_FIT_OF_MENTION, MOST_MENTIONING] = [0.45, 2];
/** How nearly a remark has to fit another note as well as the best one to stand in both. */
const AS_GOOD = 0.95;
/** How much has to speak for a talk that can be sorted. Nearly all interviews have more than 0.67, and others less than 0.65. */
const LEAST_KNOWN = 0.66;

/** Remarks that may stand in notes. Where the team is by itself, all do. */
const remarksForNotes = (all: Remark[]): Remark[] =>
  all.every(({ isTeam }) => isTeam)
    ? all
    : all.filter((remark) => !remark.isTeam || shareOf(remark, OF_GUESTS) < 0.5);

/** Remarks by the notes in which they fit, that of the first category first. */
interface Sorting {
  /** How well those that are worth a note fit in each, and what is needed. */
  fits: Map<Remark, Fit[]>;
  leastFit: number;
  byNote: Remark[][];
  /** What fits in none but an overview. */
  rest: Remark[];
}

/** Sorts remarks into notes, each where it fits best. */
function sortIntoNotes(all: Remark[], categories: Wanted[], meeting: TeamTexts): Sorting {
  const least = categories.some(isOverview) ? LEAST_FIT : LEAST_FIT_OF_NEAREST;
  const byNote = categories.map((): Remark[] => []);
  const sorting: Sorting = { fits: new Map(), leastFit: least, byNote, rest: [] };
  const isHeard = !meeting.isGuestAbsent && isGuestHeard(meeting);
  /** Whether a client, say, tells of themselves beside the candidate of whom the notes are. */
  const isOfAnother = ({ speaker, ...remark }: Remark) =>
    isHeard && isNamed(speaker) && speaker !== meeting.guestName && shareOf(remark, OF_GUESTS) > 0.5;
  // Whoever says hardly a word means it.
  const areFew = all.length <= FEW_REMARKS;
  const worthy = areFew ? all : all.filter(({ worth }) => worth[1] >= LEAST_WORTH);
  for (const remark of worthy) {
    const fits = fitsOf(remark, categories);
    sorting.fits.set(remark, fits);
    const [best] = fits.toSorted((a, b) => b.compared - a.compared) as [Fit];
    if (best.alone > least && !isOfAnother(remark)) {
      // Notes that ask for the same, as "Pay" and "Compensation" do, both hold it.
      for (const [place, { compared }] of fits.entries())
        if (compared > best.compared * AS_GOOD) byNote[place]!.push(remark);
    } else if (areFew || (remark.worth[1] > LEAST_WORTH_OF_REST && shareOf(remark, SMALL_TALK) < MOST_CHAT))
      sorting.rest.push(remark);
  }
  return sorting;
}

/** Remarks for the first of some categories. An overview also has what matters most in the others. */
function chooseForNote(categories: Wanted[], { byNote, rest }: Sorting) {
  const left = categories.some(isOverview) ? rest : [];
  const chosen = new Set(chooseBest([...new Set([...byNote, left].flat())], MOST_WORDS));
  const choose = (remarks: Remark[]) => remarks.filter((remark) => chosen.has(remark));
  if (!isOverview(categories[0]!)) return choose(byNote[0]!);
  const overview = [
    ...chooseBest(choose(rest), MOST_WORDS_OF_REST),
    // Whoever reads nothing else knows the main things of each.
    ...byNote.flatMap((own) => chooseMost(choose(own), { lines: 2 })),
  ];
  return [...new Set(overview)].sort((a, b) => a.span[0] - b.span[0]);
}

const requestOf = ({ prompt }: Category) => readRequest(plainText(prompt));

/** Remarks as lines of a note, as many as its prompt asks for, under words that tell from where they are, and whose. */
function writeLines(remarks: Remark[], note: Category, meeting: TeamTexts, lead = ''): string {
  if (remarks.length === 0) return '';
  const { isSample = false } = meeting;
  const found = chooseMost(remarks, requestOf(note).most);
  const told = found.flatMap(({ turns }) => turns.filter(({ isQuestion }) => !isQuestion));
  const speakers = [...new Set(told.map(({ speaker }) => speaker))];
  const lines = found.map(({ turns }) => escapeHtml(quote(turns, speakers.length > 1 || isSample)));
  const source = tellSource(speakers, meeting);
  // Other words that lead to quotes say as much.
  const isTold = isSample || (lead !== '' && source === FROM_TRANSCRIPT);
  const from = isTold ? '' : `<p>${escapeHtml(source)}</p>`;
  return (isSample ? FROM_SAMPLE : '') + lead + from + joinInStyle(lines, note.detailLevel);
}

/** Whether a talk is of a kind that can be sorted: by what is asked, and by the titles of its notes. */
const isOfKnownKind = (certainty: number, notes: Wanted[]): boolean =>
  certainty + titlesSpeakFor(notes) / 5 > LEAST_KNOWN;

/** Notes that share a talk. Those that only a model can write keep nothing from the others. */
const notesWritten = ({ meetingNotes }: TeamTexts): MeetingNote[] =>
  (meetingNotes ?? []).filter((note) => !note.manualOnly && !requestOf(note).needsModel);

/** How a talk is shared out among its notes, a given one first. */
export function shareOut(note: Category, meeting: TeamTexts) {
  const { remarks: all, certainty, unclear } = readRemarks(meeting);
  const remarks = remarksForNotes(all);
  const notes = notesWritten(meeting);
  const categories = readAll(note, notes, remarks);
  const sorting = sortIntoNotes(remarks, categories, meeting);
  const isKnown = isOfKnownKind(certainty, categories);
  return { all, remarks, notes, categories, sorting, isKnown, unclear };
}

/** Note on whose subject nothing surely was said: with what was asked or named, or words that say why it is empty. */
function writeNearest(
  note: Category,
  meeting: TeamTexts,
  { remarks, categories, sorting, unclear }: ReturnType<typeof shareOut>,
): string {
  // Among other things, somebody told of it.
  const mentioning = remarks.filter(
    (remark) => fitsOf({ ...remark, shares: remark.mentions }, categories)[0]!.alone > LEAST_FIT_OF_MENTION,
  );
  if (mentioning.length > 0) {
    const best = new Set(mentioning.toSorted((a, b) => worthOf(b) - worthOf(a)).slice(0, MOST_MENTIONING));
    return writeLines(
      mentioning.filter((remark) => best.has(remark)),
      note,
      meeting,
    );
  }
  const asked = unclear.filter((one) => fitsOf(one, categories)[0]!.alone > sorting.leastFit);
  if (asked.length > 0) return notMadeOut(asked);
  // "Parking" was at least mentioned beside the pay, and "Delegating" is a concern where it was asked for as one.
  const named = remarks.filter(
    ({ words, question }) =>
      namesAny(categories[0]!.things, words) ||
      [note.name, question].every((text) => ASKS_WEAKNESS.test(text)),
  );
  return writeLines(named, note, meeting) || NOTHING_FOUND;
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found, or an answer could not
 * be made out; empty without a transcript. Talks of an unknown kind are not sorted: the first note has all that is worth one, and the others point there.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  const shared = shareOut(note, meeting);
  const { all, notes, categories, sorting, isKnown } = shared;
  if (all.length === 0) return '';
  if (requestOf(note).needsModel) return NEEDS_MODEL;
  const home = isKnown ? undefined : findHome(note, notes);
  if (home?.$id === note.$id) return writeLines(listAll(all), note, meeting, UNSORTED);
  const write = (found: Remark[]) =>
    found.some(({ text }) => text !== UNCLEAR) ? writeLines(found, note, meeting) : '';
  if (wantsQuestions(note)) return write(questionsOfGuests(meeting)) || NOTHING_FOUND;
  if (home) return withPointer(write(findKnown(note, all)), home.name);
  return write(chooseForNote(categories, sorting)) || writeNearest(note, meeting, shared);
}
