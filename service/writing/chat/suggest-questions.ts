import type { TeamTexts } from '../reading/passages.ts';
import { type Label, subjectAt } from '../sorting/subjects.ts';
import { findSubjects } from './find-answer.ts';

/** Questions to be suggested, each with the subjects that answer it. */
const QUESTIONS: [question: string, subjects: Label[]][] = [
  ['Which salary was mentioned?', ['Salary']],
  ['What was said about the start date?', ['Availability', 'Notice period']],
  ['What are the next steps?', ['Next steps']],
  ['Which skills were mentioned?', ['Skills', 'Current job', 'Requirements']],
  ['What are the reasons for a change?', ['Motivation']],
  ['What was said about the team?', ['Team and company', 'Current job']],
  ['What was said about the location?', ['Place of work']],
];

const MOST_QUESTIONS = 4;

/** Questions that this meeting answers. */
export async function suggestQuestions(meeting: TeamTexts): Promise<string[]> {
  const told = await findSubjects(meeting);
  return QUESTIONS.filter(([, subjects]) => subjects.some((label) => told.has(subjectAt(label))))
    .map(([question]) => question)
    .slice(0, MOST_QUESTIONS);
}
