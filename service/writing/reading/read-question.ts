import { SUBJECTS, subjectAt } from '../sorting/subjects.ts';
import { tellingWords } from './telling-words.ts';

/** Words with which people ask for money. */
const OF_PAY = tellingWords(
  `${SUBJECTS[subjectAt('Salary')]!.names} allowance benefits bonus budget ctc dollars euros income money ote package perks
  pounds price`,
);

/** Things of which people ask by their own names, as parts of a subject: who says something of pay tells of no bonus. */
const PARTS_OF_SUBJECTS = tellingWords(
  `agency allowance benefits bonus budget certificates cv degree fee guarantee interview languages licence overtime perks permit relocation remote
  shifts travel visa`,
);

/** Words with which people ask for a whole subject, whatever words were used in its place. */
const OF_SUBJECTS = new Set(
  [
    ...OF_PAY,
    ...tellingWords(
      `${SUBJECTS.map(({ names }) => names).join()} apply available begin charge commute cost earn free hire join leave live look
      move promise quit relocate rent study where why`,
    ),
  ].filter((stem) => !PARTS_OF_SUBJECTS.has(stem)),
);

/** Words of questions that name nothing, or only how an answer should look. */
const OF_QUESTIONS = tellingWords(
  `able accept again agree allow already always answer anybody anyone anything ask away back before believe best big boss brief briefly
  bring bullets call care chance come coming conversation currently day days decide describe detail discuss discussion document eight
  elsewhere enjoy enough ever everything exactly example expect explain far feel find first fit five four get go good got great happen happy
  hate hear help hope hundred idea information interested issue jobs keep key last learn let lines ll look made main make
  matter may maybe mean mind moment need new next nine no not note now number off often okay old one open own paragraph people
  person planned point possible prefer problem question quick quickly quote ready really reason recap recording remind required right says see seem send
  seven short shortly show six somebody someone something sort sound speak still straight such sure take ten think
  time title today told topic transcript try understand use used very wait way well where whole whom whose why won word work worried wrong yes yet`,
);

/** Words of a text by their stems, without numbers, and without those of questions such as "don't". */
export const wordsByStem = (text: string): [stem: string, word: string][] =>
  (text.match(/(?<![\p{L}\p{N}]['’]?)\p{L}[\p{L}\p{N}]*(?![\p{L}\p{N}]|['’]t\b)/gu) ?? []).flatMap((word) =>
    [...tellingWords(word)].map((stem): [string, string] => [stem, word]),
  );

/**
 * Things that only this question is about, as "German" in "Does she speak German?": their stems, with the words as they were
 * written. Where nobody mentions any, what was said on the subject is no answer.
 */
export function thingsIn(question: string): Map<string, string> {
  return new Map(wordsByStem(question).filter(([stem]) => !OF_SUBJECTS.has(stem) && !OF_QUESTIONS.has(stem)));
}

/** Whether a question names a whole subject, whatever else it is about: "the pay in Munich", but not "Does she speak German?" */
export const namesSubject = (question: string): boolean =>
  [...tellingWords(question)].some((stem) => OF_SUBJECTS.has(stem) && !OF_QUESTIONS.has(stem));

/** Whether a word names a whole subject, and finds little by itself: a "job" stands in half of what people say, a "team" doesn't. */
export const isOfSubject = (stem: string): boolean => OF_SUBJECTS.has(stem) && stem !== 'team';

/** Whether a title names money by one of its usual words. */
export const namesPay = (title: string): boolean => [...tellingWords(title)].some((stem) => OF_PAY.has(stem));

/** Words of questions for what somebody does badly, or what speaks against them. */
export const ASKS_WEAKNESS =
  /\b(?:concerns?|difficult|do(?:ne)? better|go wrong|hard|improve|(?:less|not(?: so)?) good at|struggle|weak\w*|work on|worr\w+|worse|worst)\b/i;
