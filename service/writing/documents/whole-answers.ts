import { standsAlone } from '../notes/quote.ts';
import { ASKS_WEAKNESS } from '../reading/read-question.ts';
import { LEAST_FIT, LEAST_WORTH, lengthOf, type Remark, shareOf, worthOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Share of a subject with which a sentence still belongs to an answer on it. */
const LEAST_SHARE = 0.2;
/** Most answers on a subject, and words of each. */
const [MOST_ANSWERS, MOST_WORDS] = [3, 50];

/** Subjects on which a profile speaks for somebody. */
const GOOD_SIDES = new Set(
  (['Current job', 'Career', 'Skills', 'Qualifications', 'Results', 'Strengths'] as const).map(subjectAt),
);

/** Signs that somebody tells what they can't do or lack. */
const WEAKNESS =
  /(?:\b(?:bad at|cannot|fail\w*|mistakes?|nervous|never|no|not|rusty|slow|struggl\w+|weak\w*|worst)|n['’]t)\b(?! (?:only|just|one|a single|once|lost|missed|cancelled|late)\b)/i;
/** Share of the weaknesses from which on a sentence tells of one. */
const SHARE_OF_WEAKNESS = 0.3;
const tellsWeakness = (remark: Remark) =>
  WEAKNESS.test(remark.text) ||
  ASKS_WEAKNESS.test(remark.question) ||
  shareOf(remark, [subjectAt('Weaknesses')]) > SHARE_OF_WEAKNESS;

/**
 * The answers that tell most on some subjects, in the order in which they were given. Each is what somebody said in one go, from
 * the first sentence that tells of them and is understood without its question to the last one, as far as there is room. Where a
 * profile speaks for somebody, no answer tells a weakness.
 */
export function bestAnswers(remarks: Remark[], subjects: Set<number>, isNamed: boolean): Remark[][] {
  const speaksFor = [...subjects].every((subject) => GOOD_SIDES.has(subject));
  const weak = new Set(speaksFor ? remarks.filter(tellsWeakness).map(({ lines }) => lines[1]) : []);
  const tells = (remark: Remark) => remark.worth[1] >= LEAST_WORTH && shareOf(remark, subjects) > LEAST_FIT;
  const answers: Remark[][] = [];
  for (const remark of remarks.filter(({ lines }) => !weak.has(lines[1]))) {
    const last = answers.at(-1);
    if (shareOf(remark, subjects) < LEAST_SHARE) continue;
    if (last?.at(-1)?.lines[1] === remark.lines[1]) last.push(remark);
    else if (tells(remark) && standsAlone(remark.text, isNamed)) answers.push([remark]);
  }
  const bestWorth = (answer: Remark[]) => Math.max(...answer.map(worthOf));
  return answers
    .map((answer) => answer.filter((_, at) => lengthOf(answer.slice(0, at + 1)) <= MOST_WORDS))
    .filter(({ length }) => length > 0)
    .sort((a, b) => bestWorth(b) - bestWorth(a))
    .slice(0, MOST_ANSWERS)
    .sort(([a], [b]) => a!.place - b!.place);
}
