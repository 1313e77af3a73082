import type { TeamTexts } from '../reading/passages.ts';
import { askedSubjects } from '../sorting/sort-talk.ts';
import { findSubjects } from './find-answer.ts';

const QUESTIONS = [
  'Which salary was mentioned?',
  'What was said about the start date?',
  'What are the next steps?',
  'What experience do they have?',
  'What are the requirements?',
  'What are the reasons for a change?',
  'What was said about the location?',
];

const MOST_QUESTIONS = 4;

/** Questions that this meeting answers: it tells of a subject for which the chat takes them. */
export async function suggestQuestions(meeting: TeamTexts): Promise<string[]> {
  const told = findSubjects(meeting);
  const isTold = (question: string) =>
    [...askedSubjects(question).keys()].some((subject) => told.has(subject));
  return QUESTIONS.filter(isTold).slice(0, MOST_QUESTIONS);
}
