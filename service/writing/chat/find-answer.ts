import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import { STILL_LISTENING } from '../../transcripts/notices.ts';
import { notesOf, sentencesIn, speechOf, type TeamTexts, type WrittenSentence } from '../reading/passages.ts';
import { isOfSubject, namesSubject, thingsIn, wordsByStem } from '../reading/read-question.ts';
import { readRequest } from '../reading/read-request.ts';
import { readRemarks } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory, sortTalk } from '../sorting/sort-talk.ts';
import { namedSubjects, SUBJECTS, subjectAt, withKin } from '../sorting/subjects.ts';
import { layOutNotes, layOutSpeech } from './as-markdown.ts';
import { SUMMARY, summarise } from './summarise.ts';

/** Part of the notes, the documents or the talk. */
interface Passage<Place> {
  place: Place;
  words: Set<string>;
  /** How much of it is about each subject. */
  shares: number[];
}

/** Least share of a subject in common that counts. All of it is worth as much as a word that stands nowhere else. */
const LEAST_SHARE = 0.1;
/** How near a passage has to be beside the nearest one, and how many are shown at most of one thing. */
const [LEAST_NEAR, MOST_PASSAGES] = [0.4, 5];

/**
 * Subjects that a question asks for: one that it names, or else all that it may mean. A client's "job" is no candidate's. In "Did we
 * talk about the commute?", only the word that tells says which one.
 */
function subjectsOf(question: string): Map<number, number> {
  const words = question.match(/[\p{L}\p{N}]+/gu)?.filter((word) => tellingWords(word).size > 0) ?? [];
  const [asked, named] = [askedSubjects(question), namedSubjects(words.join(' '))];
  const meant = [...named].filter((subject) => asked.size === 0 || asked.has(subject));
  return meant.length > 0 ? withKin(meant) : asked;
}

const SKILLS = subjectAt('Skills');

/**
 * The passages that have most in common with a question: its subject, and what else it names. A rare word counts more than a common
 * one.
 */
function nearest<Place>(passages: Passage<Place>[], question: string): Place[] {
  const subjects = subjectsOf(question);
  const words = [...tellingWords(question)].filter((word) => subjects.size === 0 || !isOfSubject(word));
  // Where somebody has mentioned French, what was said of other skills is no answer to "Does she speak French?"
  const isOnSkills = readCategory(question).subjects[SKILLS]! > 0.5;
  const things = isOnSkills ? [...thingsIn(question).keys()] : [];
  const naming = passages.filter((passage) => things.some((thing) => passage.words.has(thing)));
  const worthOf = new Map(
    words.map((word) => {
      const count = passages.filter(({ words }) => words.has(word)).length;
      return [word, 1 - Math.log(Math.max(1, count)) / Math.log(1 + passages.length)];
    }),
  );
  const near = (naming.length > 0 ? naming : passages).map((passage) => {
    const shared = [...worthOf].reduce(
      (sum, [word, worth]) => sum + (passage.words.has(word) ? worth : 0),
      0,
    );
    const share = [...subjects].reduce(
      (sum, [subject, weight]) => sum + weight * passage.shares[subject]!,
      0,
    );
    return { passage, nearness: shared + (share > LEAST_SHARE ? share : 0) };
  });
  const ranked = near.toSorted((a, b) => b.nearness - a.nearness).slice(0, MOST_PASSAGES);
  const least = LEAST_NEAR * (ranked[0]?.nearness ?? 0);
  return ranked
    .filter(({ nearness }) => nearness > 0 && nearness >= least)
    .map(({ passage }) => passage.place);
}

/** Sentences of the notes and the attached documents. */
function writtenIn(meeting: TeamTexts): Passage<WrittenSentence>[] {
  const attached = (meeting.attached ?? []).flatMap((document) =>
    sentencesIn(document).map(({ heading, text }) => ({ category: document.name, heading, text })),
  );
  // What notes quote stands in the transcript, too, with whoever said it.
  const isHeard = speechOf(meeting).length > 0;
  const noted = notesOf(meeting).filter(({ text }) => !isHeard || !text.includes('“'));
  const written = [...noted.map((note) => ({ ...note, heading: note.category })), ...attached];
  const sorted = sortTalk(written.map(({ text }, line) => ({ line, text })));
  return written.map((place, at) => {
    const { subjects } = readCategory(place.heading);
    return {
      place,
      words: tellingWords(`${place.category} ${place.text}`),
      shares: sorted[at]!.shares.map((share, subject) => Math.max(share, subjects[subject]!)),
    };
  });
}

/** Exchanges of the talk, and the lines between them. */
function saidIn(meeting: TeamTexts): Passage<number[]>[] {
  const { remarks } = readRemarks(meeting);
  const exchanges = remarks.map(({ lines: [first, last], words, mentions }) => ({
    place: Array.from({ length: last - first + 1 }, (_, at) => first + at),
    words,
    shares: mentions,
  }));
  const told = new Set(exchanges.flatMap(({ place }) => place));
  const others = speechOf(meeting).flatMap(({ text }, line) =>
    told.has(line) ? [] : { place: [line], words: tellingWords(text), shares: SUBJECTS.map(() => 0) },
  );
  return [...exchanges, ...others];
}

/** Words of those who want something written, and no answer. */
const WANTS_TEXT =
  /^\W*(?:(?:can|could|will|would) you |please )*(?:compose|create|draft|prepare|rank|rate|score|translate|write)\b/i;

const CANT_WRITE = `Noterra can’t write this by itself: here it quotes what was noted and said. Emails and other documents are written from the templates of the meeting’s type, under “Follow-Up Material”. ${MODEL_HELPS}`;
const NEAREST = 'What comes nearest to your question:';
const OTHER_WORDS = `By itself, it can’t tell what was said in other words. ${MODEL_HELPS}`;
const NOT_ALL_HEARD = 'Noterra is still listening to the recording, so there may be more.';

/** Whether a question asks for all of a meeting, and for nothing by its name. */
function isAboutAll(question: string): boolean {
  const rest = question.replace(SUMMARY, ' ').replace(/\binterview\b/i, ' ');
  const isWhole = SUMMARY.test(question) || readCategory(question).overview > 0.5;
  return isWhole && thingsIn(rest).size === 0 && !namesSubject(rest);
}

/** Question without the names of those who speak or are spoken of, which say nothing of what was said. */
function withoutNames({ contactName = '', guestName = '', ...meeting }: TeamTexts, question: string): string {
  const speakers = speechOf(meeting).map(({ speaker }) => speaker);
  const people = [...speakers, contactName, guestName].join(' ').toLowerCase();
  const names = new Set(people.match(/\p{L}+/gu));
  const rest = question.replace(/\p{L}+/gu, (word) => (names.has(word.toLowerCase()) ? '' : word));
  return tellingWords(rest).size > 0 ? rest : question;
}

/** The things that a question asks for: "the salary, the notice period and the reason for leaving" are three. */
function partQuestion(question: string): string[] {
  const parts = question.split(/[,;?]|\b(?:and|or)\b/i).filter((part) => tellingWords(part).size > 0);
  return parts.length > 0 ? parts : [question];
}

/** Most characters of a question that are read for what it asks. */
const LONGEST_READING = 1000;

export interface Question {
  question: string;
  history: { role: string; text: string }[];
}

/** What a meeting has on one thing that is asked for, and which words of it nobody used. */
function lookFor(wanted: string, written: Passage<WrittenSentence>[], said: Passage<number[]>[]) {
  const things = [...thingsIn(wanted)];
  const untold = things.filter(([stem]) => ![...written, ...said].some(({ words }) => words.has(stem)));
  const isName = untold.some(([, word]) => /^\p{Lu}/u.test(word));
  // What was said of her skills is no answer to "Does she speak German?"
  const isElsewhere = isName && untold.length === things.length && !namesSubject(wanted);
  const look = <Place>(passages: Passage<Place>[]) => (isElsewhere ? [] : nearest(passages, wanted));
  const [notes, lines] = [look(written), look(said).flat()];
  const isNothing = notes.length + lines.length + untold.length === 0;
  const words = (isNothing ? wordsByStem(wanted) : untold).map(([, word]) => word);
  // "Red flags" are one thing.
  const phrase = words.join(' ');
  return { notes, lines, untold: phrase && wanted.includes(phrase) ? [phrase] : words };
}

/** Quotes what comes nearest to each thing that is asked for, and names those that nobody has mentioned. */
function quoteNearest(meeting: TeamTexts, question: string): string[] {
  const [written, said] = [writtenIn(meeting), saidIn(meeting)];
  const found = partQuestion(question).map((part) => lookFor(part, written, said));
  const notes = new Set(found.flatMap((one) => one.notes));
  const lines = new Set(found.flatMap((one) => one.lines));
  const untold = [...new Set(found.flatMap((one) => one.untold))];
  const quoted = [
    ...layOutNotes(written.map(({ place }) => place).filter((place) => notes.has(place))),
    ...layOutSpeech(speechOf(meeting).filter((_, line) => lines.has(line))),
  ];
  const things = untold.length > 0 ? ` on “${untold.join('” or “')}”` : '';
  const denial = `Noterra found nothing${things} in the notes, the transcript or the attachments.`;
  if (quoted.length === 0) return [`${denial} ${OTHER_WORDS}`];
  return [...(untold.length > 0 ? [denial] : []), NEAREST, ...quoted];
}

/** Whether a question wants something written that quotes can't give. */
function wantsText(question: string): boolean {
  const isSummary = SUMMARY.test(question);
  if (WANTS_TEXT.test(question) && !isSummary) return true;
  // "No notice period?" forbids nothing.
  return (isSummary || !question.endsWith('?')) && readRequest(question).needsModel;
}

/** Sums a meeting up, or quotes what was said. A question without a word of its own, such as "And then?", goes on with the one before. */
export function findAnswer(meeting: TeamTexts, { question: typed, history }: Question): string {
  const asked = history.filter(({ role }) => role === 'user').map(({ text }) => text);
  const questions = [...asked, typed].map((text) => text.trim().slice(0, LONGEST_READING));
  const question = questions.at(-1)!;
  if (wantsText(question)) return CANT_WRITE;
  const last = questions.findLast((text) => tellingWords(text).size > 0);
  // "Tell me about her" names nothing, and neither does "And then?"
  const isOnAll = last ? isAboutAll(question) : question.split(/\s+/).length > 2;
  const summary = isOnAll ? layOutNotes(summarise(meeting, readRequest(question).most)) : [];
  const told = summary.length > 0 ? summary : quoteNearest(meeting, withoutNames(meeting, last ?? question));
  const isHearing = meeting.speechData?.at(-1)?.text === STILL_LISTENING;
  return [...told, ...(isHearing ? [NOT_ALL_HEARD] : [])].join('\n\n');
}

/** Subjects on which notes or transcript say something. */
export const findSubjects = (meeting: TeamTexts): Set<number> =>
  new Set(
    [...writtenIn(meeting), ...saidIn(meeting)].flatMap(({ shares }) =>
      shares.flatMap((share, subject) => (share > 0.5 ? [subject] : [])),
    ),
  );
