import { splitSentences } from '../../texts/html.ts';
import { quote } from '../notes/quote.ts';
import { bestOnSubjects, lengthOf, type Remark, shareOf, worthOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Whether a remark surely tells of some subjects. Documents ask for more than notes, since they are written for others. */
export const surelyTells = (remark: Remark, subjects: Iterable<number>): boolean =>
  worthOf(remark) > 0.5 && shareOf(remark, subjects) > 0.8;

/** Most remarks on a subject. What a reference tells is the whole document. */
const [MOST_REMARKS, MOST_OF_REFERENCE] = [2, 3];
/** Most words of each, so that there is room for a long answer. */
const MOST_WORDS = 200;

/** Subjects on which a document speaks for somebody, or for a position. */
const GOOD_SIDES = new Set(
  (
    [
      ...(['Current job', 'Career', 'Skills', 'Qualifications', 'Results', 'Strengths'] as const),
      ...(['Position', 'Team and company', 'Requirements', 'Process'] as const),
    ] as const
  ).map(subjectAt),
);

/** Chance from which on a remark is none for a client: it tells a weakness, a secret, a complaint and the like. */
export const SECRET = 0.4;

/** Remark without some sentences. Undefined where nothing is left of what its speaker told. */
export function withoutSentences(remark: Remark, sentences: string[]): Remark | undefined {
  const isLeft = (text: string) => !sentences.some((sentence) => text.includes(sentence));
  const leave = (text: string) => splitSentences(text).filter(isLeft).join(' ');
  const [text, turns] = [
    leave(remark.text),
    remark.turns.map((turn) => ({ ...turn, text: leave(turn.text) })),
  ];
  const isWhole = turns.every((turn) => turn.text !== '');
  return isWhole && text !== '' ? { ...remark, text, turns } : undefined;
}

/** Quotes of what tells most on some subjects, by whom. Where a profile speaks for somebody, nothing tells a weakness. */
export function bestQuotes(
  remarks: Remark[],
  subjects: Set<number>,
  isReference: boolean,
): { remark: Remark; words: string }[] {
  const most = isReference ? MOST_OF_REFERENCE : MOST_REMARKS;
  const speaksFor = !isReference && [...subjects].every((subject) => GOOD_SIDES.has(subject));
  const fitting = remarks.filter(
    (remark) =>
      worthOf(remark) > 0.5 &&
      !(speaksFor && remark.secrecy > SECRET) &&
      lengthOf(remark.turns) <= MOST_WORDS,
  );
  return bestOnSubjects(fitting, subjects, most).map((remark) => {
    const [asked, ...others] = remark.turns;
    return { remark, words: quote(remark.isClear && asked!.isQuestion ? others : remark.turns, false) };
  });
}
