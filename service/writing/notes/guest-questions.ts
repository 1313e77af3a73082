import { plainText } from '../../texts/html.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Remark, readRemarks } from '../reading/remarks.ts';
import type { Category } from './categories.ts';

const GUEST = '(?:he|she|they|(?:the|our|your) \\w+|applicants?|candidates?|clients?)';

/** Titles and prompts that want what the guest asked: "Questions the candidate had", "What did they want to know?" */
const WANTS_QUESTIONS = new RegExp(
  [
    `\\bquestions? (?:that )?${GUEST} (?:ask|had|have|put|raise)`,
    `\\b(?:his|her|their|(?:applicant|candidate|client)s?['’]?s?) (?:own )?questions?\\b`,
    `\\bquestions? (?:by|for us|from|to us)\\b`,
    `\\bwhat (?:all )?(?:did |does |do )?${GUEST} (?:ask|want(?:ed)? to know)`,
  ].join('|'),
  'i',
);

/** Whether a note is for the questions of guests alone. A summary with their questions is for more. */
export const wantsQuestions = ({ name, prompt }: Category): boolean =>
  WANTS_QUESTIONS.test(name) ||
  (/\bq(?:uestion)?s?\b/i.test(name) && WANTS_QUESTIONS.test(plainText(prompt)));

/** What guests asked. Where nobody of the team is known, whoever asks most leads the talk. Empty where voices aren't told apart. */
export function questionsOfGuests(meeting: TeamTexts): Remark[] {
  const { questions } = readRemarks(meeting);
  const counts = Map.groupBy(questions, ({ speaker }) => speaker);
  const [leader] = [...counts.keys()].sort((a, b) => counts.get(b)!.length - counts.get(a)!.length);
  const isLed = ({ isTeam, speaker }: Remark) =>
    questions.some((one) => one.isTeam) ? isTeam : speaker === leader;
  return questions.filter((question) => question.speaker !== '' && !isLed(question));
}
