import { SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { tellingWords } from './telling-words.ts';

/** Words with which people ask for money. */
const OF_PAY = tellingWords(
  `${SUBJECTS[subjectAt('Salary')]!.names} allowance benefits bonus budget ctc dollars euros income money ote package perks
  pounds price`,
);

/** Words with which people ask for a subject, whatever words were used in its place. */
const OF_SUBJECTS = new Set([
  ...OF_PAY,
  ...tellingWords(
    `${SUBJECTS.map(({ names }) => names).join()} apply available begin charge commute cost earn free hire interview join
  leave live look move promise quit relocate rent study`,
  ),
]);

/** Words of questions that name nothing. */
const OF_QUESTIONS = tellingWords(
  `able again agree allow already always answer anybody anyone anything ask back believe before best big boss bring call care chance come currently day days did document else enjoy ever
  exactly example expect feel find first get go good great happen happy hate hear help hope idea information interested
  jobs keep know last learn let long look make may maybe mind need new next note notes now number often okay old open own person people point
  possible prefer problem question quick ready really recording resume right see show somebody someone something sort speak still such
  sure take thing think there time today told topic transcript try use used very wait way well where whole why willing won word work wrong yes yet`,
);

/** Words with which people ask for anything: no answer is found by them. */
const ASKING = tellingWords(
  `anybody anyone anything ask decide detail discuss enough feel get issue ll made make matter mean mention question reason says seem
  sound topic`,
);

/** Words of a text by their stems, without those of questions such as "don't". */
const wordsByStem = (text: string): [stem: string, word: string][] =>
  (text.match(/(?<![\p{L}\p{N}]['’]?)[\p{L}\p{N}]+(?![\p{L}\p{N}]|['’]t\b)/gu) ?? []).flatMap((word) =>
    [...tellingWords(word)].map((stem): [string, string] => [stem, word]),
  );

/**
 * Things that only this question is about, as "German" in "Does she speak German?": their stems, with the words as they were
 * written. Where nobody mentions any, what was said on the subject is no answer.
 */
export function thingsIn(question: string): Map<string, string> {
  return new Map(
    wordsByStem(question).filter(
      ([stem]) => !OF_SUBJECTS.has(stem) && !OF_QUESTIONS.has(stem) && !ASKING.has(stem),
    ),
  );
}

/** Things of which people ask by their own names, as parts of a subject: who says something of pay tells of no bonus. */
const PARTS_OF_SUBJECTS = tellingWords(
  `agency allowance benefits bonus budget certificates cv degree fee guarantee interview languages licence overtime perks permit relocation remote
  shifts travel visa`,
);

/** Parts of subjects that a question names, by their stems. */
export const partsIn = (question: string): Map<string, string> =>
  new Map(wordsByStem(question).filter(([stem]) => PARTS_OF_SUBJECTS.has(stem)));

/** Whether a question names a whole subject, whatever else it is about: "the pay in Munich", but not "Does she speak German?" */
export const namesSubject = (question: string): boolean =>
  [...tellingWords(question)].some((stem) => isOfSubject(stem) && !OF_QUESTIONS.has(stem));

/** Stems of the words by which an answer is found. "Why did anybody ask?" has none but those of any question. */
export function askedWords(question: string): Set<string> {
  const words = [...tellingWords(question)].filter((stem) => !ASKING.has(stem));
  const own = words.filter(
    (stem) => OF_SUBJECTS.has(stem) || PARTS_OF_SUBJECTS.has(stem) || !OF_QUESTIONS.has(stem),
  );
  return new Set(own.length > 0 ? own : words);
}

/** Whether a word names a whole subject. Such a word finds little by itself: a "job" stands in half of what people say. */
export const isOfSubject = (stem: string): boolean => OF_SUBJECTS.has(stem) && !PARTS_OF_SUBJECTS.has(stem);

/** Whether a title names money by one of its usual words. */
export const namesPay = (title: string): boolean => [...tellingWords(title)].some((stem) => OF_PAY.has(stem));

/** Words of questions for what somebody does badly, or what speaks against them. */
export const ASKS_WEAKNESS =
  /\b(?:concerns?|difficult|do(?:ne)? better|go wrong|hard|improve|not (?:so )?good at|struggle|weak\w*|work on|worr\w+|worse|worst)\b/i;
