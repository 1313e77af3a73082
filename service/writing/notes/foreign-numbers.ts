import { findNumbers } from '../amounts/numbers.ts';
import { type Remark, shareOf } from '../reading/remarks.ts';
import { toldSubject } from '../sorting/read-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';

const ON_TERMS = (['Salary', 'Notice period', 'Availability'] as const).map(subjectAt);

/** Most words of an answer that says nothing without its question. */
const LONGEST_ANSWER = 7;

/** Questions for a number that may be large, and is no pay of a candidate. A client's budget is for pay. */
const OF_SIZE = /\bhow (?:big|large|many)\b|\b(?:budget|revenue|spend|turnover)\b/i;

/**
 * Remarks of a talk, where numbers that are neither pay nor notice nor a start no longer count as such. A bare one looks like these,
 * whatever it counts: "How big was your team?" "Five."
 */
export const tellNumbersApart = (remarks: Remark[], isClient: boolean): Remark[] =>
  remarks.map((remark) => {
    const { text, question, shares, asked } = remark;
    const isBare = text.split(' ').length <= LONGEST_ANSWER && findNumbers(text).length > 0;
    if (!asked || !isBare) return remark;
    const isOnTerms =
      shareOf({ shares: asked }, ON_TERMS) > 0.5 || ON_TERMS.includes(toldSubject(text) ?? -1);
    if (isOnTerms && (isClient || !OF_SIZE.test(question))) return remark;
    return { ...remark, shares: shares.map((share, at) => (ON_TERMS.includes(at) ? 0 : share)) };
  });
