import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { UNCLEAR } from '../../transcripts/notices.ts';
import { pickPlaces, sideOf } from '../picking/pick.ts';
import type { Title } from '../picking/trails.ts';
import { NEEDS_MODEL, NOTHING_FOUND, notMadeOut, UNSORTED, withPointer } from '../reading/empty-notes.ts';
import { FROM_SAMPLE } from '../reading/kept-parts.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { ASKS_WEAKNESS, thingsIn } from '../reading/read-question.ts';
import { readRequest } from '../reading/read-request.ts';
import {
  chooseBest,
  lengthOf,
  type Remark,
  readRemarks,
  shareOf,
  type Talk,
  toRemark,
  worthOf,
} from '../reading/remarks.ts';
import { readCategory } from '../sorting/sort-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { FROM_TRANSCRIPT, tellSource } from './attributions.ts';
import { chooseMost } from './best-lines.ts';
import type { Category } from './categories.ts';
import { questionsOfGuests, wantsQuestions } from './guest-questions.ts';
import { quote } from './quote.ts';
import { joinInStyle } from './restyle.ts';
import { findHome, findKnown, listAll, titlesSpeakFor } from './unsorted.ts';

/** Limits in words for what a note quotes, and for one that sums up: a short talk has room for nearly all that matters. */
const [MOST_WORDS, MOST_OF_SUMMARY] = [450, 600];
/** Words below which a summary lacks nearly all, and limit for one that is to be short. */
const [LEAST_OF_SUMMARY, MOST_OF_SHORT] = [80, 150];
/** How much has to speak for a talk that can be sorted. Nearly all interviews have more, and others less. */
const LEAST_KNOWN = 0.6;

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
export const isOfKnownKind = (talk: Talk, notes: Category[]): boolean =>
  talk.certainty + titlesSpeakFor(notes, sideOf(talk)) / 5 > LEAST_KNOWN;

/** Notes that share a talk. Those that only a model can write keep nothing from the others. */
const notesWritten = ({ meetingNotes }: TeamTexts): MeetingNote[] =>
  (meetingNotes ?? []).filter((note) => !note.manualOnly && !requestOf(note).needsModel);

/** Least share of what a title asks for in a remark that comes near it, and most remarks that do. */
const [LEAST_NEAR, MOST_NEAR] = [0.5, 2];

const [SKILLS, CURRENT_JOB] = [subjectAt('Skills'), subjectAt('Current job')];

/** What comes near a title to which nothing surely belongs. */
function findNearest({ name, prompt }: Title, remarks: Remark[]): Remark[] {
  const things = [...thingsIn(name).keys()];
  const isAsked = (question: string) => [name, question].every((text) => ASKS_WEAKNESS.test(text));
  // "Parking" was at least mentioned beside the pay, and "Delegating" is a concern where it was asked for as one.
  const named = remarks.filter(
    ({ words, question }) => things.some((thing) => words.has(thing)) || isAsked(question),
  );
  if (named.length > 0 || things.length > 0) return named;
  const { subjects } = readCategory(name, prompt);
  const asked = subjects.flatMap((chance, subject) => (chance > 0.5 ? [subject] : []));
  // Who tells of their job tells of their skills.
  if (asked.includes(SKILLS)) asked.push(CURRENT_JOB);
  return remarks
    .filter((remark) => !remark.isTeam && shareOf(remark, new Set(asked)) > LEAST_NEAR)
    .sort((a, b) => worthOf(b) - worthOf(a))
    .slice(0, MOST_NEAR);
}

/** What of a talk belongs in a note, in the order in which it was said. */
function findFor(note: Category, talk: Talk): Remark[] {
  const { sentences, sorted, remarks } = talk;
  const title = { name: note.name, prompt: plainText(note.prompt) };
  const isOverview = readCategory(title.name, title.prompt).overview > 0.5;
  if (isOverview && talk.isMessage) return remarks;
  const pick = (wanted: Title) =>
    pickPlaces(talk, wanted).map((places) => toRemark(sentences, sorted, places));
  const found = pick(title);
  // Where a few sentences are to tell all, none of them is sure to be meant.
  if (isOverview && lengthOf(found) < LEAST_OF_SUMMARY)
    return chooseBest(pick({ name: 'Summary', prompt: '' }), MOST_OF_SHORT);
  return chooseBest(
    found.length > 0 ? found : findNearest(title, remarks),
    isOverview ? MOST_OF_SUMMARY : MOST_WORDS,
  );
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found, or an answer could not
 * be made out; empty without a transcript. Talks of an unknown kind are not sorted: the first note has all that is worth one, and the others point there.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  const talk = readRemarks(meeting);
  if (talk.remarks.length === 0) return '';
  if (requestOf(note).needsModel) return NEEDS_MODEL;
  const notes = notesWritten(meeting);
  const home = isOfKnownKind(talk, [note, ...notes]) ? undefined : findHome(note, notes);
  if (home?.$id === note.$id) return writeLines(listAll(talk.remarks), note, meeting, UNSORTED);
  if (wantsQuestions(note)) return writeLines(questionsOfGuests(meeting), note, meeting) || NOTHING_FOUND;
  if (home) return withPointer(writeLines(findKnown(note, talk.remarks), note, meeting), home.name);
  const found = findFor(note, talk);
  const isMadeOut = ({ text }: Remark) => text !== UNCLEAR;
  if (found.length > 0 && !found.some(isMadeOut))
    return notMadeOut(
      talk.unclear.filter(({ place }) => found.some(({ span }) => span[0] <= place && place <= span[1])),
    );
  return writeLines(found.filter(isMadeOut), note, meeting) || NOTHING_FOUND;
}
