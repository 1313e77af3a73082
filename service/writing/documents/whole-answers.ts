import { standsAlone } from '../notes/quote.ts';
import { ASKS_WEAKNESS } from '../reading/read-question.ts';
import { LEAST_FIT, LEAST_WORTH, lengthOf, type Remark, shareOf, worthOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Share of a subject with which a sentence still belongs to an answer on it. */
const LEAST_SHARE = 0.2;

/** Most answers on a subject, and words of all together. */
const [MOST_ANSWERS, MOST_WORDS] = [3, 70];

/** Subjects on which a profile speaks for somebody. */
const GOOD_SIDES = new Set(
  (['Current job', 'Career', 'Skills', 'Qualifications', 'Results', 'Strengths'] as const).map(subjectAt),
);

/** Signs that somebody tells what they can't do or lack, or was asked for it. */
const WEAKNESS =
  /(?:\b(?:bad at|basics|broke down|cannot|fail(?:ed|s)?|forget|hopeless|impatient|learning curve|little experience|mistakes?|need help|nervous|never|no|not|ran out|rusty|slow|struggl\w+|too (?:long|much)|weak\w*|worst)|n['’]t)\b(?! (?:only|just|one|a single|once|lost|missed|cancelled|late)\b)/i;

const WEAKNESSES = [subjectAt('Weaknesses')];
/** Share of the weaknesses from which on a sentence tells of one. */
const SHARE_OF_WEAKNESS = 0.3;
const tellsWeakness = (remark: Remark) =>
  WEAKNESS.test(remark.text) ||
  ASKS_WEAKNESS.test(remark.question) ||
  shareOf(remark, WEAKNESSES) > SHARE_OF_WEAKNESS;

/**
 * The answers that tell most on some subjects, in the order in which they were given. Each is what somebody said in one go, from
 * the first sentence on that is understood without its question, as far as there is room.
 */
export function bestAnswers(
  remarks: Remark[],
  subjects: Set<number>,
  kin: Set<number>,
  isNamed: boolean,
): Remark[][] {
  const answers: Remark[][] = [];
  for (const [place, remark] of remarks.entries()) {
    const [last, before] = [answers.at(-1), remarks[place - 1]];
    if (shareOf(remark, kin) < LEAST_SHARE) continue;
    if (last && last.at(-1) === before && before?.lines[1] === remark.lines[1]) last.push(remark);
    else if (standsAlone(remark.text, isNamed)) answers.push([remark]);
  }
  const tells = (remark: Remark) => remark.worth[1] >= LEAST_WORTH && shareOf(remark, subjects) > LEAST_FIT;
  const bestWorth = (answer: Remark[]) => Math.max(...answer.map(worthOf));
  let room = MOST_WORDS;
  const hasRoom = (remark: Remark) => {
    room -= lengthOf([remark]);
    return room >= 0;
  };
  return answers
    .filter((answer) => answer.some(tells))
    .sort((a, b) => bestWorth(b) - bestWorth(a))
    .slice(0, MOST_ANSWERS)
    .map((answer) => answer.filter(hasRoom))
    .filter(({ length }) => length > 0)
    .sort(([a], [b]) => a!.place - b!.place);
}

/** Remarks for a profile on some subjects. Where it speaks for somebody, no answer that tells a weakness is among them. */
export function speakingFor(remarks: Remark[], subjects: Set<number>): Remark[] {
  if (subjects.size === 0 || ![...subjects].every((subject) => GOOD_SIDES.has(subject))) return remarks;
  const weak = new Set(remarks.filter(tellsWeakness).map(({ lines }) => lines[1]));
  return remarks.filter(({ lines }) => !weak.has(lines[1]));
}
