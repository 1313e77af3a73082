import type { TeamTexts } from './passages.ts';
import { besideTalk } from './talk-threads.ts';

const { hasAnswers } = besideTalk<typeof import('./find-passages.ts')>(
  new URL('./find-passages.ts', import.meta.url),
);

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
export async function suggestQuestions(meeting: TeamTexts): Promise<string[]> {
  const answered = await hasAnswers(meeting, QUESTIONS);
  return QUESTIONS.filter((_, index) => answered[index]).slice(0, MOST_QUESTIONS);
}
