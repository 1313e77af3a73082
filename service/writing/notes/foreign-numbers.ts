import { findNumbers } from '../amounts/numbers.ts';
import { ROLES } from '../amounts/roles.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Remark, sentencesOf, shareOf } from '../reading/remarks.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { weighMentions } from '../values/from-talk.ts';
import { sideOf } from './fit-notes.ts';

// A bare number looks like pay or notice, whatever it counts: "How big was your team?" "Five."

const ON_TERMS = (['Salary', 'Notice period', 'Availability'] as const).map(subjectAt);

/** Most words of an answer that says nothing without its question. */
const LONGEST_ANSWER = 7;
/** Share of pay, notice and start from which an answer and its question are surely about these. */
const SURELY_ON_TERMS = 0.85;
/** Chance from which a number may be a value of a field. */
const LEAST_CHANCE = 0.3;

/** Questions for a number that may be large, and is no pay of a candidate. */
const OF_SIZE = /\bhow (?:big|large|many)\b|\b(?:budget|revenue|spend|turnover)\b/i;

/** Talks that were read last, since all notes of a meeting are made of the same. */
const read = new WeakMap<Remark[], Remark[]>();

/** Remarks of a talk, where numbers that are neither pay nor notice nor a start no longer count as such. */
export function tellNumbersApart(remarks: Remark[], meeting: TeamTexts): Remark[] {
  const known = read.get(remarks);
  if (known) return known;
  const isClient = meeting.contactType ? meeting.contactType === 'contact' : sideOf(remarks) === 'client';
  const isUnsure = ({ text, question, shares, asked }: Remark) =>
    asked !== undefined &&
    text.split(' ').length <= LONGEST_ANSWER &&
    findNumbers(text).length > 0 &&
    (OF_SIZE.test(question) ||
      [shares, asked].some((own) => shareOf({ shares: own }, ON_TERMS) < SURELY_ON_TERMS));
  const unsure = new Set(remarks.filter(isUnsure));
  const { weighed } =
    unsure.size > 0 ? weighMentions(sentencesOf(meeting), isClient, meeting.countries) : { weighed: [] };
  const values = new Set(
    weighed.flatMap(({ place, chances }) =>
      ROLES.some((role) => chances[role] >= LEAST_CHANCE) ? [place] : [],
    ),
  );
  const found = remarks.map((remark) => {
    if (!unsure.has(remark) || values.has(remark.place)) return remark;
    return { ...remark, shares: remark.shares.map((share, at) => (ON_TERMS.includes(at) ? 0 : share)) };
  });
  read.set(remarks, found);
  return found;
}
