import { standsAlone, withoutFillers } from '../notes/quote.ts';
import { ASKS_WEAKNESS } from '../reading/read-question.ts';
import { lengthOf, type Remark, shareOf, worthOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Whether a sentence surely tells of some subjects. Documents ask for more than notes, since they are written for others. */
export const surelyTells = (remark: Remark, subjects: Iterable<number>): boolean =>
  worthOf(remark) > 0.5 && shareOf(remark, subjects) > 0.8;

/** Share of a subject with which a sentence still belongs to an answer on it. */
const LEAST_SHARE = 0.2;
/** Most answers on a subject, and words of each. */
const [MOST_ANSWERS, MOST_WORDS] = [2, 50];

/** Subjects on which a profile speaks for somebody. */
const GOOD_SIDES = new Set(
  (['Current job', 'Career', 'Skills', 'Qualifications', 'Results', 'Strengths'] as const).map(subjectAt),
);

/** Signs that somebody tells what they can't do or lack. */
const WEAKNESS =
  /(?:\b(?:bad at|cannot|fail\w*|mistakes?|nervous|never|no|not|rusty|slow|struggl\w+|weak\w*|worst)|n['’]t)\b(?! (?:only|just|one|a single|once|lost|missed|cancelled|late)\b)/i;
const tellsWeakness = ({ text, question }: Remark) => WEAKNESS.test(text) || ASKS_WEAKNESS.test(question);

/** Beginning of what somebody wants next. What drives them away is for the recruiter, unless a template asks for it. */
const WISH = /^I(?:['’]m looking for|(?:['’]d| would)? (?:also |just |really )?(?:like|love|want))\b/i;

/**
 * The answers that tell most on some subjects, in the order in which they were given. Each is what somebody said in one go, from
 * the first sentence that tells of them and is understood without its question to the last one, as far as there is room. Where a
 * profile speaks for somebody, no answer tells a weakness.
 */
export function bestAnswers(remarks: Remark[], subjects: Set<number>, isNamed: boolean): Remark[][] {
  const speaksFor = [...subjects].every((subject) => GOOD_SIDES.has(subject));
  const weak = new Set(speaksFor ? remarks.filter(tellsWeakness).map(({ lines }) => lines[1]) : []);
  const areWishes = subjects.size === 1 && subjects.has(subjectAt('Motivation'));
  const canStand = ({ lines, text }: Remark) =>
    !weak.has(lines[1]) && (!areWishes || WISH.test(withoutFillers(text)));
  const answers: Remark[][] = [];
  for (const remark of remarks.filter(canStand)) {
    const last = answers.at(-1);
    if (shareOf(remark, subjects) < LEAST_SHARE) continue;
    if (last?.at(-1)?.lines[1] === remark.lines[1]) last.push(remark);
    else if (surelyTells(remark, subjects) && standsAlone(remark.text, isNamed)) answers.push([remark]);
  }
  const bestWorth = (answer: Remark[]) => Math.max(...answer.map(worthOf));
  return answers
    .map((answer) => answer.filter((_, at) => lengthOf(answer.slice(0, at + 1)) <= MOST_WORDS))
    .filter(({ length }) => length > 0)
    .sort((a, b) => bestWorth(b) - bestWorth(a))
    .slice(0, MOST_ANSWERS)
    .sort(([a], [b]) => a!.place - b!.place);
}
