import { TOPICS } from '../reading/left-out-topics.ts';
import { askedWords, namesPay, thingsIn } from '../reading/read-question.ts';
import { askedSubjects, readCategory } from '../sorting/read-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Things of which people ask with one word, and speak with another: who is asked for weaknesses is "not good at" something. */
const SAME_THINGS = [
  'bad at|not (?:so |that |very )?good at|red flags?|struggl\\w+|weak\\w*|worst',
  'best at|better at|good at|proud|strengths?|strong points?',
  'lead|leading|leads|led|manages?|report to me|under me',
  'by (?:bike|bus|car|train)|commut\\w*|minutes (?:away|by|from)',
  'baby|boys|child|children|daughters?|girls|kids?|sons?|toddler|twins',
  'away|holidays?|on leave|vacation|wedding',
  'accommodation|apartment|flat|housing|lodging|room',
  'boss|manager',
  'cars?|drives?',
  'calls at night|on call|standby',
  'citizen\\w*|passport|permits?|right to work|visas?',
  'commission|fees?|per ?cent|terms',
  'hear(?:d|ing)? (?:anything|back|from)|other (?:offers?|talks)|(?:seeing|talking to) any\\w+',
  'concerns?|depends|doubts?|hesitat\\w+|(?:hold|keep)\\w* \\w+ (?:back|from)|not sure|reservations|(?:have|need) to think|worried',
].map((words) => new RegExp(`\\b(?:${words})\\b`, 'i'));

/** Most characters of a question that are read for what it means. */
const LONGEST_READING = 1000;

/** How people may speak of what a question asks for, beside its own words. */
export function spokenWords(question: string): RegExp | undefined {
  const start = question.slice(0, LONGEST_READING);
  const isNamed = ({ names, subjects }: (typeof TOPICS)[number]) =>
    !subjects && (start.match(/\p{L}+/gu) ?? []).some((word) => names.test(word));
  return SAME_THINGS.find((words) => words.test(start)) ?? TOPICS.find(isNamed)?.said;
}

/** Names of what is asked for, by their stems. */
export const askedThings = (question: string): Map<string, string> =>
  new Map([...thingsIn(question)].filter(([, word]) => !/^\d+$/.test(word)));

/** Questions for what somebody should think of what was said. */
const JUDGES =
  /\b(?:do|did|would) you (?:feel|get the|hire|rate|recommend|think|trust)\b|\byour (?:gut|impression|opinion|take|view)\b|\b(?:should|shall) (?:i|we)\b|\bwill (?:he|she|they) (?:accept|leave|sign|stay|take)\b|\b(?:did|do|does) (?:he|she|they) (?:come across|look(?! (?:after|for))|seem|sound)\b|\b(?:bluffing|chances|confident|convincing|enough|fit|genuine|honest|keen|likely|lying|match|motivated|nervous|overqualified|realistic|red flags?|reliable|right (?:for|one|person)|serious|suitable|trustworthy|worth)\b/i;

/** Chance from which a subject may be meant beside the likeliest. */
const LIKELY = 0.3;

/** Subjects that a question is about. An amount alone is money: "Is 38 enough for her?" */
export function subjectsOf(question: string): Set<number> {
  const likely = readCategory(question).subjects.flatMap((chance, place) => (chance > LIKELY ? [place] : []));
  const subjects = new Set([...askedSubjects(question), ...likely]);
  const isPay = namesPay(question) || /\d\d/.test(question);
  return subjects.size === 0 && isPay ? new Set([SALARY]) : subjects;
}

const SALARY = subjectAt('Salary');
const TERMS = new Set([SALARY, subjectAt('Notice period'), subjectAt('Availability')]);
const ASKS_PAY = /\b(?:how much|what|which)\b.*\b(?:earn\w*|paid|pays?|salary|wages?)\b(?! for\b)/i;

/** The terms for which a question asks, whatever else it names; undefined for other questions. Only what tells of them answers it. */
export function askedTerms(question: string): Set<number> | undefined {
  if (ASKS_PAY.test(question.slice(0, LONGEST_READING))) return new Set([SALARY]);
  const subjects = subjectsOf(question);
  const isOnTerms = subjects.size > 0 && [...subjects].every((subject) => TERMS.has(subject));
  return isOnTerms && askedThings(question).size === 0 ? subjects : undefined;
}

/** Whether a question is for a judgement, which nobody has spoken. */
export const isJudgement = (question: string): boolean => JUDGES.test(question.slice(0, LONGEST_READING));

const ASKS =
  "(?:are|can|could|did|do|does|had|has|have|how|is|should|was|were|what|when|where|which|who|why|will|would)(?:n['’]t|['’]s)?";
const NEXT = new RegExp(`(?:[,;?]|[,;?]? (?:and|but|or)) (?:(?:also|if so|then),? )?(?=${ASKS}\\b)`, 'i');

/** Most questions that are answered one by one. */
const MOST_QUESTIONS = 4;

/** The questions that somebody asks at once. */
export function questionsIn(question: string): string[] {
  if (question.length > LONGEST_READING) return [question];
  const parts: string[] = [];
  for (const part of question.split(NEXT)) {
    const isAlone = parts.length === 0 || askedWords(part).size > 0;
    if (isAlone) parts.push(part);
    else parts.push(`${parts.pop()}, ${part}`);
  }
  return parts.length > MOST_QUESTIONS ? [question] : parts;
}
