import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { formatTime } from '../../src/ui/dates.ts';
import { askModel, FAITHFUL } from './ask-model.ts';
import type { Models } from './model-server.ts';
import {
  findSentences,
  isAboutSomething,
  type MeetingTexts,
  notesOf,
  notesText,
  speechOf,
  transcriptText,
  type WrittenSentence,
} from './passages.ts';

const MOST_LINES = 8;

const NOTHING_FOUND =
  'Nothing in the notes or the transcript of this meeting shares a word with your question. Try it with the words that were used in the meeting.';

/** Escapes signs of Markdown and HTML, so that they are shown as they were said. */
const escapeMarkdown = (text: string) =>
  text.replace(/[\\`*_[\]<>&|~#]/g, '\\$&').replace(/^(\d+)([.)])|^([-+])/, '$1\\$2$3');

const SUMMARY = /\b(?:summar(?:y|i[sz]e)|overview)\b/i;

/** Summary of a meeting: its own note of that name, or else the first sentence of each note. */
function summarise(notes: WrittenSentence[]): WrittenSentence[] {
  const summary = notes.filter(({ category }) => SUMMARY.test(category));
  const isFirst = ({ category }: WrittenSentence, index: number) =>
    notes.findIndex((note) => note.category === category) === index;
  return summary.length > 0 ? summary : notes.filter(isFirst);
}

/** Lines of the talk on a question. One that asks brings its answer along, which may share no word with it. */
function findSpeech(speech: TranscriptSegment[], question: string): TranscriptSegment[] {
  const matches = new Set(findSentences(speech, question));
  let asker: string | undefined;
  const found = speech.filter((segment) => {
    const isAnswer = asker !== undefined && asker !== segment.speaker;
    const isMatch = matches.has(segment);
    if (isMatch && segment.text.trim().endsWith('?')) asker = segment.speaker;
    else if (!isAnswer) asker = undefined;
    return isAnswer || isMatch;
  });
  return found.slice(0, MOST_LINES);
}

export interface Question {
  question: string;
  /** Conversation before this question. */
  history: { role: string; text: string }[];
}

/**
 * Answer made of the sentences in notes and transcript that share words with the question. A question without a word of
 * its own, such as "And then?", goes on with the one before.
 */
export function findAnswer(meeting: MeetingTexts, { question, history }: Question): string {
  const before = history.filter(({ role }) => role === 'user').map(({ text }) => text);
  const isAboutAll = SUMMARY.test(question) && !isAboutSomething(question);
  const asked = isAboutAll ? '' : ([...before, question].findLast(isAboutSomething) ?? '');
  const written = notesOf(meeting);
  const notes = (isAboutAll ? summarise(written) : findSentences(written, asked)).slice(0, MOST_LINES);
  const speech = findSpeech(speechOf(meeting), asked);
  const categories = [...new Set(notes.map(({ category }) => category))].map((name) => {
    const lines = notes.filter(({ category }) => category === name);
    return [`**${escapeMarkdown(name)}**`, '', ...lines.map(({ text }) => `- ${escapeMarkdown(text)}`)];
  });
  const rows = speech.map(
    ({ start, speaker, text }) =>
      `| ${formatTime(start / 1000)} | ${escapeMarkdown(speaker)} | ${escapeMarkdown(text.replace(/\s+/g, ' '))} |`,
  );
  const transcript = rows.length > 0 ? [['| Time | Speaker | Said |', '| --- | --- | --- |', ...rows]] : [];
  const parts = [...categories, ...transcript].map((lines) => lines.join('\n'));
  return parts.join('\n\n') || NOTHING_FOUND;
}

const TASK = `You answer a recruiter's questions about one meeting, from its notes and its transcript. Answer in short,
as Markdown, and say so when neither holds the answer. ${FAITHFUL} <conversation> is what was asked and answered before.`;

/** Answers a question about a meeting, as Markdown. `stopped` ends the work on it. */
export async function answerQuestion(
  models: Models,
  meeting: MeetingTexts,
  asked: Question,
  stopped?: AbortSignal,
): Promise<string> {
  if (!models.settings.languageModel) return findAnswer(meeting, asked);
  const conversation = asked.history.map(
    ({ role, text }) => `${role === 'user' ? 'Question' : 'Answer'}: ${text}`,
  );
  const material = {
    notes: notesText(meeting),
    transcript: transcriptText(meeting),
    conversation: conversation.join('\n\n'),
  };
  return askModel(models, `${TASK}\nThe question is: ${asked.question}`, material, stopped);
}
