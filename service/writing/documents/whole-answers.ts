import { splitSentences } from '../../texts/html.ts';
import { quote, withoutFillers } from '../notes/quote.ts';
import { ASKS_WEAKNESS } from '../reading/read-question.ts';
import { bestOnSubjects, lengthOf, type Remark, shareOf, worthOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Whether a remark surely tells of some subjects. Documents ask for more than notes, since they are written for others. */
export const surelyTells = (remark: Remark, subjects: Iterable<number>): boolean =>
  worthOf(remark) > 0.5 && shareOf(remark, subjects) > 0.8;

/** Most remarks on a subject. What a reference tells is the whole document. */
const [MOST_REMARKS, MOST_OF_REFERENCE] = [2, 3];
/** Most words of each, so that there is room for a long answer. */
const MOST_WORDS = 200;

/** Subjects on which a profile speaks for somebody. */
const GOOD_SIDES = new Set(
  (['Current job', 'Career', 'Skills', 'Qualifications', 'Results', 'Strengths'] as const).map(subjectAt),
);

/** Signs that somebody tells what they can't do or lack. */
const WEAKNESS =
  /(?:\b(?:bad at|cannot|fail\w*|mistakes?|nervous|never|no|not|rusty|slow|struggl\w+|weak\w*|worst)|n['’]t)\b(?! (?:only|just|one|a single|once|lost|missed|cancelled|late)\b)/i;
const tellsWeakness = ({ turns, speaker, question }: Remark) =>
  turns.some((turn) => turn.speaker === speaker && WEAKNESS.test(turn.text)) || ASKS_WEAKNESS.test(question);

/** Beginning of what somebody wants next. What drives them away is for the recruiter, unless a template asks for it. */
const WISH =
  /^I(?:(?:['’]m| am) looking for|(?:['’]d| would) (?:also |just |really )?(?:like|love|prefer|rather|want)| (?:also |do |just |really )?want)\b/i;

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

const wishesIn = ({ text }: Remark): string =>
  splitSentences(text)
    .map(withoutFillers)
    .filter((sentence) => WISH.test(sentence))
    .join(' ');

/** Quotes of what tells most on some subjects, by whom. Where a profile speaks for somebody, nothing tells a weakness. */
export function bestQuotes(
  remarks: Remark[],
  subjects: Set<number>,
  isReference: boolean,
): { remark: Remark; words: string }[] {
  const most = isReference ? MOST_OF_REFERENCE : MOST_REMARKS;
  const speaksFor = !isReference && [...subjects].every((subject) => GOOD_SIDES.has(subject));
  const areWishes = subjects.size === 1 && subjects.has(subjectAt('Motivation'));
  const fitting = remarks.filter(
    (remark) =>
      worthOf(remark) > 0.5 && !(speaksFor && tellsWeakness(remark)) && lengthOf(remark.turns) <= MOST_WORDS,
  );
  return bestOnSubjects(fitting, subjects, most).flatMap((remark) => {
    const wishes = areWishes ? wishesIn(remark) : '';
    if (areWishes) return wishes ? { remark, words: `“${wishes}”` } : [];
    const [asked, ...others] = remark.turns;
    return { remark, words: quote(remark.isClear && asked!.isQuestion ? others : remark.turns, false) };
  });
}
