import { findSentences } from './find-passages.ts';
import { type MeetingTexts, notesOf, speechOf } from './passages.ts';

const QUESTIONS = [
  'Which salary was mentioned?',
  'What was said about the start date?',
  'What are the next steps?',
  'Which skills were mentioned?',
  'What are the reasons for a change?',
  'What was said about the team?',
  'What was said about the location?',
];

const MOST_QUESTIONS = 4;

/** Questions that this meeting answers. */
export async function suggestQuestions(meeting: MeetingTexts): Promise<string[]> {
  const sentences = [...notesOf(meeting), ...speechOf(meeting)];
  return QUESTIONS.filter((question) => findSentences(sentences, question).length > 0).slice(
    0,
    MOST_QUESTIONS,
  );
}
