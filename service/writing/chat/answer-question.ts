import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { askForText, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { STILL_LISTENING } from '../../transcripts/notices.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { withoutKeptParts } from '../reading/kept-parts.ts';
import { leaveOut, readLeftOut } from '../reading/leave-out.ts';
import {
  notesOf,
  notesText,
  sentencesIn,
  speechOf,
  type TeamTexts,
  type WrittenSentence,
} from '../reading/passages.ts';
import { isOnSubject } from '../reading/read-question.ts';
import { type Request, readRequest, spellOut } from '../reading/read-request.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { besideTalk } from '../talk-threads.ts';
import { layOutNotes, layOutSpeech } from './as-markdown.ts';
import { findSentences, findSpeech, isAboutSomething, mentions } from './find-passages.ts';
import { askedTerms, askedThings, isJudgement, questionsIn, spokenWords } from './read-asked.ts';
import { SUMMARY, summarise } from './summarise.ts';
import { findPromised, withoutNames } from './who-is-meant.ts';

const thread = besideTalk<typeof import('./answer-question.ts')>(new URL(import.meta.url));

const MOST_LINES = 8;

const NO_ANSWER =
  'Nothing in the notes, the transcript or the attachments of this meeting surely answers your question. Try it with the words that were used in the meeting.';

const YOURS_TO_JUDGE = 'Judging this is up to you. What was noted and said on the subject:';
const OTHER_WORDS = 'It may have been said in other words:';
const CANT_JUDGE =
  'Judging this is up to you: Noterra only finds what was noted and said. Ask for a subject, as in “What was said about the salary?”';

const NOT_ALL_HEARD = 'Noterra is still listening to the recording, so there may be more.';

/** Words that tell how a summary should look and who reads it, or that all of the meeting is meant. */
const SUMMARY_FORM = new RegExp(
  `\\b(?:${NUMBER_WORD}|\\d+|brief(?:ly)?|short(?:ly)?|quick(?:ly)?|key|main|bullets?|points?|lines?|sentences?|paragraphs?|call|conversation|discussion|interview|meeting|talk|whole|entire|for (?:me|(?:my|our|the) (?:boss|colleagues?|manager|team)))\\b`,
  'gi',
);

const isAboutAll = (question: string) =>
  SUMMARY.test(question) && !isAboutSomething(question.replace(SUMMARY_FORM, '').replace(SUMMARY, ''));

/** Whether a question is about the attached documents as such, and not about a subject. */
const isAboutDocuments = (question: string) => [...tellingWords(question)].join() === 'document';

/** Sentences of the notes and the attached documents, without what the notes repeat from these. */
function writtenIn(meeting: TeamTexts): WrittenSentence[] {
  const meetingNotes = withoutKeptParts(meeting.meetingNotes);
  const attached = (meeting.attached ?? []).flatMap((document) =>
    sentencesIn(document).map(({ text }) => ({ category: document.name, text })),
  );
  return [...notesOf({ ...meeting, meetingNotes }), ...attached];
}

interface Question {
  question: string;
  /** Conversation before this question. */
  history: { role: string; text: string }[];
}

/** Says that nobody speaks of the things in a question; undefined where somebody does, or may have in other words. */
function denyThings(meeting: TeamTexts, written: WrittenSentence[], question: string): string | undefined {
  const things = askedThings(question);
  const texts = [
    ...written.map(({ category, text }) => `${category} ${text}`),
    ...speechOf(meeting).map(({ text }) => text),
  ];
  const spoken = spokenWords(question);
  const isTold = (text: string) => mentions(text, things) || !!spoken?.test(text);
  if (things.size === 0 || texts.some(isTold)) return undefined;
  const names = [...things.values()].map((word) => `“${word}”`).join(' or ');
  return `Nothing in the notes, the transcript or the attachments of this meeting mentions ${names}.`;
}

const CANT_WRITE = `Noterra can’t write this by itself: here it answers with what was noted and said. Emails and other documents are written from the templates of the meeting’s type, under Follow-up Material. ${MODEL_HELPS}`;

/** Says why a question can't be answered as it asks to be; undefined where it can. */
function refuse({ isBeyondRules, isLetter, excluded, unread }: Request): string | undefined {
  if (isBeyondRules || isLetter) return CANT_WRITE;
  const unknown = [...readLeftOut(excluded).unknown, ...(unread ? [unread] : [])];
  if (unknown.length === 0) return undefined;
  return `Noterra doesn’t know what is meant by “${unknown.join('”, “')}”. Please name what is to be left out, as in “without salary and health”. ${MODEL_HELPS}`;
}

/** Answer to a question, without what it leaves out. */
export function findAnswer(meeting: TeamTexts, { question, history }: Question): string {
  const request = readRequest(question);
  const refusal = refuse(request);
  if (refusal) return refusal;
  const asked = request.excluded.length > 0 ? request.wanted : spellOut(question);
  return answerFrom(leaveOut(meeting, request.excluded), { question: asked, history });
}

interface Found {
  denial?: string;
  notes: WrittenSentence[];
  speech: TranscriptSegment[];
}

/** What was noted and said on one question. */
function findOn(meeting: TeamTexts, written: WrittenSentence[], question: string): Found {
  const promised = findPromised(meeting, question);
  const asked = withoutNames(meeting, question);
  const denial = denyThings(meeting, written, asked);
  // Of something else on the same subject, nobody has asked.
  const closest = denial && !isOnSubject(asked) ? '' : asked;
  const speech = promised ?? findSpeech(meeting, closest);
  // What notes quote stands in the transcript, too, with whoever said it.
  const isHeard = speech.length > 0 || askedTerms(closest) !== undefined;
  const notes = findSentences(written, closest).filter(({ text }) => !isHeard || !text.includes('“'));
  return { denial, notes, speech };
}

/** The first that were found on each question, in their own order. */
function join<Thing>(all: Thing[], found: Thing[][]): Thing[] {
  const most = Math.ceil(MOST_LINES / found.length);
  const chosen = new Set(found.flatMap((things) => things.slice(0, most)));
  return all.filter((thing) => chosen.has(thing));
}

/**
 * Answer made of the sentences in notes, attached documents and transcript that share words with the question. A question
 * without a word of its own, such as "And then?", goes on with the one before.
 */
function answerFrom(meeting: TeamTexts, { question, history }: Question): string {
  const isHearing = meeting.speechData?.at(-1)?.text === STILL_LISTENING;
  const toText = (parts: string[]) => [...parts, ...(isHearing ? [NOT_ALL_HEARD] : [])].join('\n\n');
  if (isAboutAll(question)) return toText(layOutNotes(summarise(meeting, readRequest(question).most)));
  const before = history.filter(({ role }) => role === 'user').map(({ text }) => text);
  const last = [...before, question].findLast(isAboutSomething) ?? '';
  // The notes sum the documents up already.
  const written = isAboutDocuments(last) ? notesOf(meeting) : writtenIn(meeting);
  const found = questionsIn(last).map((one) => findOn(meeting, written, one));
  const speech = join(
    speechOf(meeting),
    found.map((one) => one.speech),
  );
  const notes = join(
    written,
    found.map((one) => one.notes),
  );
  const told = [...layOutNotes(notes), ...layOutSpeech(speech)];
  const isTold = told.length > 0;
  if (isJudgement(last)) return toText([isTold ? YOURS_TO_JUDGE : CANT_JUDGE, ...told]);
  const denials = found.flatMap(({ denial }) => denial ?? []);
  if (isTold) return toText([...denials, ...(denials.length > 0 ? [OTHER_WORDS] : []), ...told]);
  return toText(denials.length > 0 ? denials : [NO_ANSWER]);
}

const TASK = `Answer the recruiter's question about this meeting, from its transcript, its notes and the documents in <attached>, in
short and as Markdown. Say so when none of them holds the answer. ${FAITHFUL} <conversation> is what was asked and answered
before.`;

/** Answers a question about a meeting, as Markdown. `stopped` ends the work on it. */
export async function answerQuestion(
  models: Models,
  meeting: TeamTexts,
  asked: Question,
  stopped?: AbortSignal,
): Promise<string> {
  if (!models.settings.languageModel) return thread.findAnswer(meeting, asked);
  const conversation = asked.history.map(
    ({ role, text }) => `${role === 'user' ? 'Question' : 'Answer'}: ${text}`,
  );
  const material = {
    ...talkMaterial(meeting),
    notes: notesText(meeting),
    conversation: conversation.join('\n\n'),
  };
  const task = `${TASK}\nThe question is: ${asked.question}`;
  return askForText(models, task, material, { stopped, language: 'Write in the language of the question.' });
}
