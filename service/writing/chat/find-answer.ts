import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import { STILL_LISTENING } from '../../transcripts/notices.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { forbids } from '../reading/forbids.ts';
import { notesOf, sentencesIn, speechOf, type TeamTexts, type WrittenSentence } from '../reading/passages.ts';
import { askedWords, isOfSubject, namesSubject, partsIn, thingsIn } from '../reading/read-question.ts';
import { LANGUAGE, readRequest } from '../reading/read-request.ts';
import { readRemarks, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory, sortTalk } from '../sorting/sort-talk.ts';
import { kinOf, namedSubjects, SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { layOutNotes, layOutSpeech } from './as-markdown.ts';
import { SUMMARY, summarise } from './summarise.ts';

/** Part of the notes, the documents or the talk. */
interface Passage<Place> {
  place: Place;
  words: Set<string>;
  /** How much of it is about each subject. */
  shares: number[];
}

/** How much a subject in common counts beside a word that stands nowhere else, and from which share on. */
const [WORTH_OF_SUBJECT, LEAST_SHARE] = [0.8, 0.1];
/** How near a passage has to be beside the nearest one, and how many are shown at most: of one thing, and of each of several. */
const [LEAST_NEAR, MOST_PASSAGES, MOST_OF_EACH] = [0.4, 5, 3];

/** Most subjects of a question that surely is about them. */
const FEW_SUBJECTS = 2;

const SMALL_TALK = subjectAt('Small talk');

/** Subjects of clients' talks whose names candidates use, too, for a "job" or "company" of their own. */
const SHARED = [subjectAt('Position'), subjectAt('Team and company')];

/**
 * Subjects that a question asks for: those that it names, or else the likeliest. In "Did we talk about the commute?", only the word
 * that tells says which one.
 */
function subjectsOf(question: string): Set<number> {
  const words = question.match(/[\p{L}\p{N}]+/gu)?.filter((word) => tellingWords(word).size > 0) ?? [];
  const telling = words.join(' ');
  const named = [...namedSubjects(telling)];
  const asked =
    named.length === 0 || named.some((subject) => SHARED.includes(subject)) ? askedSubjects(question) : [];
  const kin = named.flatMap((subject) => [...(kinOf.get(subject) ?? [])]);
  const subjects = [...named, ...kin, ...asked].filter((subject) => subject !== SMALL_TALK);
  return subjects.length > 0 ? new Set(subjects) : askedSubjects(telling);
}

/**
 * The passages that have most in common with a question: its subject, and what else it names. A rare word counts more than a common
 * one.
 */
function nearest<Place>(passages: Passage<Place>[], question: string, most: number): Place[] {
  const subjects = subjectsOf(question);
  const words = [...askedWords(question)].filter((word) => subjects.size === 0 || !isOfSubject(word));
  const worthOf = new Map(
    words.map((word) => {
      const count = passages.filter(({ words }) => words.has(word)).length;
      return [word, 1 - Math.log(Math.max(1, count)) / Math.log(1 + passages.length)];
    }),
  );
  const near = passages.map((passage) => {
    const shared = [...worthOf].reduce(
      (sum, [word, worth]) => sum + (passage.words.has(word) ? worth : 0),
      0,
    );
    const share = shareOf(passage, subjects);
    return { passage, nearness: shared + (share > LEAST_SHARE ? share * WORTH_OF_SUBJECT : 0) };
  });
  const ranked = near.toSorted((a, b) => b.nearness - a.nearness).slice(0, most);
  const least = LEAST_NEAR * (ranked[0]?.nearness ?? 0);
  return ranked
    .filter(({ nearness }) => nearness > 0 && nearness >= least)
    .map(({ passage }) => passage.place);
}

/** Sentences of the notes and the attached documents. */
function writtenIn(meeting: TeamTexts): Passage<WrittenSentence>[] {
  const attached = (meeting.attached ?? []).flatMap((document) =>
    sentencesIn(document).map(({ text }) => ({ category: document.name, text })),
  );
  // What notes quote stands in the transcript, too, with whoever said it.
  const isHeard = speechOf(meeting).length > 0;
  const noted = notesOf(meeting).filter(({ text }) => !isHeard || !text.includes('“'));
  const written = [...noted, ...attached];
  const sorted = sortTalk(written.map(({ text }, line) => ({ line, text })));
  return written.map((place, at) => {
    const named = askedSubjects(place.category);
    return {
      place,
      words: tellingWords(`${place.category} ${place.text}`),
      shares: sorted[at]!.shares.map((share, subject) => (named.has(subject) ? 1 : share)),
    };
  });
}

/** Lines of the talk, each with the one in which it was asked for. */
function saidIn(meeting: TeamTexts): Passage<number[]>[] {
  const { remarks } = readRemarks(meeting);
  const byLine = Map.groupBy(remarks, ({ lines }) => lines[1]);
  const speech = speechOf(meeting);
  return speech.map(({ text }, line) => {
    const own = byLine.get(line) ?? [];
    const first = Math.min(line, ...own.map(({ lines }) => lines[0]));
    // A question says little without what follows.
    const last = text.endsWith('?') && line + 1 < speech.length ? line + 1 : line;
    return {
      place: Array.from({ length: last - first + 1 }, (_, at) => first + at),
      words: new Set([...tellingWords(text), ...own.flatMap(({ words }) => [...words])]),
      shares: SUBJECTS.map((_, subject) => Math.max(0, ...own.map(({ shares }) => shares[subject]!))),
    };
  });
}

/** Words of those who want something written, and no answer. */
const WANTS_TEXT =
  /^\W*(?:(?:can|could|will|would) you |please )*(?:compose|create|draft|prepare|rank|rate|score|translate|write)\b/i;

const LANGUAGES = new RegExp(`\\b${LANGUAGE}\\b`, 'gi');

/** Words that tell how an answer should look, or that all of the meeting is meant, and others that nobody looks for. */
const OF_FORM = new RegExp(
  `\\b(?:(?:${NUMBER_WORD}|\\d+)|accept|away|brief(?:ly)?|bullets?|call|coming|conversation|discuss(?:ed|ion)?|elsewhere|everything|fit|got|interview|key|lines?|main|off|paragraphs?|planned|points?|quick(?:ly)?|required|send|sentences?|short(?:ly)?|straight|title|whole|whom|words)\\b`,
  'gi',
);

/** Things that a question names beside subjects, by their stems. */
const thingsOf = (question: string) => thingsIn(question.replace(OF_FORM, ' '));

const CANT_WRITE = `Noterra can’t write this by itself: here it quotes what was noted and said. Emails and other documents are written from the templates of the meeting’s type, under “Follow-Up Material”. ${MODEL_HELPS}`;
const NEAREST = 'What comes nearest to your question:';
const PLACES = 'in the notes, the transcript or the attachments';
const NOTHING_NEAR = `Noterra only quotes by itself, and nothing ${PLACES} has a word of your question. ${MODEL_HELPS}`;
const OTHER_WORDS = `By itself, it can’t tell what was said in other words. ${MODEL_HELPS}`;
const NOT_ALL_HEARD = 'Noterra is still listening to the recording, so there may be more.';

/** Whether a question asks for all of a meeting, and for nothing by its name. */
function isAboutAll(question: string): boolean {
  const rest = question.replace(SUMMARY, ' ').replace(LANGUAGES, ' ').replace(OF_FORM, ' ');
  const isWhole = SUMMARY.test(question) || readCategory(question).overview > 0.5;
  return isWhole && thingsIn(rest).size === 0 && !namesSubject(rest);
}

/** Question without the names of those who speak or are spoken of, which say nothing of what was said. */
function withoutNames({ contactName = '', guestName = '', ...meeting }: TeamTexts, question: string): string {
  const speakers = speechOf(meeting).map(({ speaker }) => speaker);
  const names = new Set(
    [...speakers, contactName, guestName]
      .join(' ')
      .toLowerCase()
      .split(/[^\p{L}]+/u),
  );
  const rest = question.replace(/\p{L}+/gu, (word) => (names.has(word.toLowerCase()) ? '' : word));
  return tellingWords(rest).size > 0 ? rest : question;
}

/** Most things that are looked for one by one. */
const MOST_THINGS = 5;

/** The things that a question asks for: "the salary, the notice period and the reason for leaving" are three. */
function partQuestion(question: string): string[] {
  const parts = question.split(/[,;?]|\b(?:and|or)\b/i).filter((part) => tellingWords(part).size > 0);
  return parts.length > 1 && parts.length <= MOST_THINGS ? parts : [question];
}

/** Most characters of a question that are read for what it asks. */
const LONGEST_READING = 1000;

export interface Question {
  question: string;
  /** Conversation before this question. */
  history: { role: string; text: string }[];
}

/** What a meeting has on one thing that is asked for. */
function lookFor(
  wanted: string,
  most: number,
  written: Passage<WrittenSentence>[],
  said: Passage<number[]>[],
) {
  const things = thingsOf(wanted);
  const named = [...things, ...partsIn(wanted)];
  const isTold = ([stem]: [stem: string, word: string]) =>
    [written, said].some((passages) => passages.some(({ words }) => words.has(stem)));
  const told = named.filter(isTold).map(([stem]) => stem);
  const missing = named.filter((one) => !isTold(one)).map(([, word]) => word);
  // "Red flags" are one thing.
  const phrase = missing.join(' ');
  const untold = phrase && wanted.includes(phrase) ? [phrase] : missing;
  const isOnSubject = namesSubject(wanted);
  // "Does she speak German?" asks for nothing else that was said of her work, while "fast" says little in "How fast can they decide?"
  const { size } = askedSubjects(wanted);
  const isClear = isOnSubject || (size > 0 && size <= FEW_SUBJECTS);
  if (things.size > 0 && told.length === 0 && !isClear) return { notes: [], lines: [], untold };
  const look = <Place>(passages: Passage<Place>[]) => {
    const own = passages.filter(({ words }) => told.some((stem) => words.has(stem)));
    return nearest(told.length === 0 || isOnSubject ? passages : own, wanted, most);
  };
  return { notes: look(written), lines: look(said).flat(), untold };
}

/** Quotes what comes nearest to each thing that is asked for, and names those that nobody has mentioned. */
function quoteNearest(meeting: TeamTexts, question: string): string[] {
  const [written, said] = [writtenIn(meeting), saidIn(meeting)];
  const parts = partQuestion(question);
  const most = parts.length > 1 ? MOST_OF_EACH : MOST_PASSAGES;
  const found = parts.map((part) => {
    const { notes, lines, untold } = lookFor(part, most, written, said);
    const isNothing = parts.length > 1 && notes.length + lines.length + untold.length === 0;
    return { notes, lines, untold: isNothing ? [part.trim()] : untold };
  });
  const notes = new Set(found.flatMap((one) => one.notes));
  const lines = new Set(found.flatMap((one) => one.lines));
  const untold = new Set(found.flatMap((one) => one.untold));
  const quoted = [
    ...layOutNotes(written.map(({ place }) => place).filter((place) => notes.has(place))),
    ...layOutSpeech(speechOf(meeting).filter((_, line) => lines.has(line))),
  ];
  const denial = `Noterra found nothing on “${[...untold].join('” or “')}” ${PLACES}.`;
  if (quoted.length > 0) return [...(untold.size > 0 ? [denial] : []), NEAREST, ...quoted];
  return [untold.size > 0 ? `${denial} ${OTHER_WORDS}` : NOTHING_NEAR];
}

/** Whether a question wants something written that quotes can't give. */
function wantsText(question: string): boolean {
  const isSummary = SUMMARY.test(question);
  if (WANTS_TEXT.test(question) && !isSummary) return true;
  // "No notice period?" forbids nothing.
  if (readRequest(question).needsModel && (isSummary || !forbids(question))) return true;
  return isAboutAll(question) && question.search(LANGUAGES) >= 0;
}

/** Sums a meeting up, or quotes what was said. A question without a word of its own, such as "And then?", goes on with the one before. */
export function findAnswer(meeting: TeamTexts, { question: typed, history }: Question): string {
  const asked = history.filter(({ role }) => role === 'user').map(({ text }) => text);
  const questions = [...asked, typed].map((text) => text.slice(0, LONGEST_READING));
  const question = questions.at(-1)!;
  if (wantsText(question)) return CANT_WRITE;
  const last = questions.findLast((text) => tellingWords(text).size > 0) ?? question;
  const told = isAboutAll(question)
    ? layOutNotes(summarise(meeting, readRequest(question).most))
    : quoteNearest(meeting, withoutNames(meeting, last));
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
