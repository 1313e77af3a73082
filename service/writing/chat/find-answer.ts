import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import { STILL_LISTENING } from '../../transcripts/notices.ts';
import { forbids } from '../reading/forbids.ts';
import { notesOf, sentencesIn, speechOf, type TeamTexts, type WrittenSentence } from '../reading/passages.ts';
import { LANGUAGE } from '../reading/read-request.ts';
import { readTalk, shareOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory, sortTalk } from '../sorting/read-talk.ts';
import { SUBJECTS } from '../sorting/subjects.ts';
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
/** How near a passage has to be beside the nearest one, and how many are shown at most. */
const [LEAST_NEAR, MOST_PASSAGES] = [0.35, 5];

/** The passages that have most in common with a question, in their own order. A rare word counts more than a common one. */
function nearest<Place>(passages: Passage<Place>[], question: string): Place[] {
  const subjects = askedSubjects(question);
  const worthOf = new Map(
    [...tellingWords(question)].map((word) => {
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
  const ranked = near.toSorted((a, b) => b.nearness - a.nearness).slice(0, MOST_PASSAGES);
  const least = LEAST_NEAR * (ranked[0]?.nearness ?? 0);
  const chosen = ranked.filter(({ nearness }) => nearness > 0 && nearness >= least);
  return near.filter((one) => chosen.includes(one)).map(({ passage }) => passage.place);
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
  const { remarks } = readTalk(meeting);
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

const NAMES_LANGUAGE = new RegExp(`\\b${LANGUAGE}\\b`, 'i');

const CANT_WRITE = `Noterra can’t write this by itself: here it quotes what was noted and said. Emails and other documents are written from the templates of the meeting’s type, under “Follow-Up Material”. ${MODEL_HELPS}`;
const NEAREST = 'What comes nearest to your question:';
const NOTHING_NEAR = `Noterra only quotes by itself, and nothing in the notes, the transcript or the attachments has a word of your question. ${MODEL_HELPS}`;
const NOT_ALL_HEARD = 'Noterra is still listening to the recording, so there may be more.';

const isAboutAll = (question: string) =>
  (SUMMARY.test(question) || readCategory(question).overview > 0.5) && askedSubjects(question).size === 0;

/** Question without the names of those who speak, which stand before each of their lines. */
function withoutSpeakers(meeting: TeamTexts, question: string): string {
  const names = new Set(speechOf(meeting).flatMap(({ speaker }) => speaker.split(' ')));
  const rest = question.replace(/\p{L}+/gu, (word) => (names.has(word) ? '' : word));
  return tellingWords(rest).size > 0 ? rest : question;
}

/** Most characters of a question that are read for what it asks. */
const LONGEST_READING = 1000;

export interface Question {
  question: string;
  /** Conversation before this question. */
  history: { role: string; text: string }[];
}

/** Quotes what comes nearest to a question. One without a word of its own, such as "And then?", goes on with the one before. */
export function findAnswer(meeting: TeamTexts, { question, history }: Question): string {
  const isSummary = isAboutAll(question);
  if (WANTS_TEXT.test(question) || (SUMMARY.test(question) && forbids(question))) return CANT_WRITE;
  if (isSummary && NAMES_LANGUAGE.test(question)) return CANT_WRITE;
  const before = history.filter(({ role }) => role === 'user').map(({ text }) => text);
  const last = [...before, question].findLast((text) => tellingWords(text).size > 0) ?? question;
  const asked = withoutSpeakers(meeting, last.slice(0, LONGEST_READING));
  const notes = isSummary ? summarise(meeting) : nearest(writtenIn(meeting), asked);
  const lines = new Set(isSummary ? [] : nearest(saidIn(meeting), asked).flat());
  const speech = speechOf(meeting).filter((_, line) => lines.has(line));
  const told = [...layOutNotes(notes), ...layOutSpeech(speech)];
  const lead = told.length > 0 ? NEAREST : NOTHING_NEAR;
  const isHearing = meeting.speechData?.at(-1)?.text === STILL_LISTENING;
  return [...(isSummary ? [] : [lead]), ...told, ...(isHearing ? [NOT_ALL_HEARD] : [])].join('\n\n');
}

/** Subjects on which notes or transcript say something. */
export const findSubjects = (meeting: TeamTexts): Set<number> =>
  new Set(
    [...writtenIn(meeting), ...saidIn(meeting)].flatMap(({ shares }) =>
      shares.flatMap((share, subject) => (share > 0.5 ? [subject] : [])),
    ),
  );
