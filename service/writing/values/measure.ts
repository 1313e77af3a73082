/*
 * Checks the values proposed by `findValues` against those written under marked talks. Each talk
 * is turned into a meeting three times, with its speakers told apart by nothing, by voices and by
 * names, and `proposeAfter` pairs every proposal with what the talk's `>` rows expect.
 * `countOutcomes` sums up these pairs, and with `--why`, `explain` weighs the same meeting once
 * more to show which sentences were involved. The part that prints runs only when the module is
 * started directly, so that `proposeAfter` and `countOutcomes` can also be imported.
 */
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import type { FieldValue, Money, RecordField, Salary } from '../../../src/fields/fields.ts';
import { RECORD_FIELDS } from '../../integrations/record-fields.ts';
import { findCurrency } from '../amounts/name-currency.ts';
import { isMentionOf, isReadAs, isSameTime, ROLES, type Role } from '../amounts/roles.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { findValues } from './fill-fields.ts';
import { LEAST_CHANCE, sentencesWithValues, weighMentions } from './from-talk.ts';
import { RECRUITER, readValueTalks, speechOfTalk, type Teller, type ValueTalk } from './marked-talks.ts';

// Shows which values the plain rules propose wrongly, and which they miss, in talks from which nothing was learned:
// `npx node service/writing/values/measure.ts`, or with the path of a folder that holds other talks. With `--why` it tells
// of each how its amount or time was read, and what decided.

/** Fields of the records, by what they ask for. */
const FIELDS: Record<string, Role> = {
  salary: 'now',
  desiredSalary: 'wanted',
  noticePeriod: 'notice',
  dateAvailable: 'start',
  salaryLow: 'pays',
  salaryHigh: 'pays',
  fee: 'fee',
  startDate: 'start',
};

/** Values that will do for a field; none where nothing is to be proposed. */
function expectedFor(
  { id, schema }: RecordField,
  { values, country }: ValueTalk,
): (Partial<Salary> | string)[] {
  // A day rate has no entry in `FIELDS`, because it may come from two roles: what somebody gets
  // now or what they want.
  const rates = id === 'dayRate' ? [...(values.now ?? []), ...(values.wanted ?? [])] : values[FIELDS[id]!];
  return (rates ?? []).flatMap((value) => {
    if (FIELDS[id] === 'notice' || FIELDS[id] === 'start') return value;
    // "13.50 GBP hourly" becomes the amount 13.5 with the words "GBP" and "hourly". "45000-52000"
    // becomes 45000 and 52000, is taken as yearly, and gets the currency of the guest's country.
    const [amounts = '', ...words] = value.split(' ');
    const [from = 0, to] = amounts.split('-').map(Number);
    const timeframe = words.find((word) => /ly$|^other$/.test(word)) ?? 'yearly';
    const currency = words.find((word) => /^[A-Z]{3}$/.test(word)) ?? findCurrency(undefined, [country]);
    // A currency that the field doesn't offer leaves nothing to expect, so that any proposal for
    // it counts as wrong.
    if (!currency || !schema.properties?.currency.enum.includes(currency)) return [];
    // A single amount belongs to the upper field alone: 50000 expects nothing as `salaryLow` and
    // 50000 as `salaryHigh`, while 45000-52000 fills both.
    if (id === 'salaryLow' && !to) return [];
    if (/weekly|other/.test(timeframe) || (id === 'dayRate' && timeframe !== 'daily')) return [];
    return { amount: id === 'salaryHigh' ? (to ?? from) : from, currency, timeframe };
  });
}

function isRight(proposed: FieldValue, expected: Partial<Salary> | string): boolean {
  if (typeof expected === 'string') return isSameTime(String(proposed), expected);
  // Amounts have to match exactly. Fields without a timeframe propose none, and then the period
  // isn't compared.
  const { amount, currency, timeframe } = proposed as Money & Partial<Salary>;
  return (
    amount === expected.amount &&
    currency === expected.currency &&
    (timeframe === undefined || timeframe === expected.timeframe)
  );
}

/** Meeting with a talk, where speakers are told apart so well. */
const toMeeting = (talk: ValueTalk, teller: Teller): TeamTexts => ({
  meetingNotes: [],
  speechData: speechOfTalk(talk, teller).map((line, index) => ({
    ...line,
    start: index * 9000,
    end: index * 9000 + 8000,
  })),
  teamNames: [RECRUITER],
  countries: [talk.country],
});

/** What is proposed after a talk, and what should be, for each field of its record that has either. */
export function proposeAfter(talk: ValueTalk, teller: Teller) {
  const fields = RECORD_FIELDS[talk.isClient ? 'contact' : 'candidate'].filter(
    ({ id }) => id in FIELDS || id === 'dayRate',
  );
  const values = findValues(fields, toMeeting(talk, teller));
  return fields.flatMap((field) => {
    const { id, schema } = field;
    const expected = expectedFor(field, talk);
    const proposed = values[id];
    // A field left empty with good reason is dropped here and doesn't improve the counts.
    if (proposed === undefined && expected.length === 0) return [];
    // One fitting value is enough, as several in a role are alternatives. Where none is expected,
    // `some` is false and the proposal is wrong.
    const isFine = proposed !== undefined && expected.some((value) => isRight(proposed, value));
    const roles: Role[] = id === 'dayRate' ? ['now', 'wanted'] : [FIELDS[id]!];
    return [{ field: schema.description, roles, proposed, expected, isRight: isFine }];
  });
}

type Outcome = ReturnType<typeof proposeAfter>[number];

/**
 * The slash at the end matters: without it, file names would be resolved beside the folder and not
 * in it.
 */
export const readUnseenValues = (folder = new URL('./unseen/', import.meta.url)) => readValueTalks(folder);

/** How many proposals are wrong, and how many of the values that were said are proposed. */
export function countOutcomes(outcomes: Outcome[]) {
  const proposed = outcomes.filter((one) => one.proposed !== undefined);
  const said = outcomes.filter(({ expected }) => expected.length > 0);
  const right = outcomes.filter((one) => one.isRight);
  // What is right was both proposed and said, so both shares use the same number. With 10
  // proposed, 12 said and 8 right, 2 proposals are wrong and 8 of 12 values are found.
  return {
    proposed: proposed.length,
    wrong: proposed.length - right.length,
    said: said.length,
    right: right.length,
  };
}

const percent = (chance: number) => `${Math.round(100 * chance)} %`;

/** Why a value is wrong or missing: the sentences that decided on it, and how their amounts and times were read. */
function explain({ roles, proposed }: Outcome, talk: ValueTalk, teller: Teller) {
  const { values, isClient } = talk;
  const meeting = toMeeting(talk, teller);
  const sentences = sentencesWithValues(meeting, isClient);
  // Proposals don't tell where they came from, so the mentions are weighed again from the same
  // meeting.
  const { weighed, inMoney } = weighMentions(sentences, isClient, meeting.countries);
  return weighed.flatMap((mention) => {
    const { place, pay, time, chances } = mention;
    // With `() => true` this asks only whether the mention stands for a marked value. Without an
    // argument it also asks whether it was read correctly, and the difference between both is what
    // "misread" means below.
    const tells = (isRead = isReadAs) =>
      roles.some((role) =>
        values[role]?.some((value) => isMentionOf(mention, role, value) && isRead(mention, role, value)),
      );
    // `NaN` stands for a missing proposal. With `undefined`, each mention without an upper end
    // would seem to be proposed, as its `to` is undefined too.
    const isProposed =
      typeof proposed === 'string'
        ? isSameTime(time?.text ?? '', proposed)
        : [pay?.from, pay?.to].includes((proposed as Money | undefined)?.amount ?? Number.NaN);
    if (!tells(() => true) && !isProposed) return [];
    // Pay without a clear currency is still shown, as that alone can keep it from being proposed.
    const paid = inMoney(pay) ?? { ...pay, currency: 'in an unclear currency' };
    const { from, to, period, currency = '' } = paid;
    const told = pay ? `${to ? `${from}-${to}` : from} ${period} ${currency}`.trim() : `“${time!.text}”`;
    // Roles of 5 % or less are left out; if none remains, the line says "no role".
    const chance = ROLES.filter((role) => chances[role] > 0.05).map(
      (role) => `${role} ${percent(chances[role])}`,
    );
    const cause = [
      tells(() => true) && !tells() && 'misread',
      !mention.isHeld() && 'the recruiter names it, and nobody agrees',
    ].filter(Boolean);
    return `“${sentences[place]!.text}” ${[told, ...(chance.length > 0 ? chance : ['no role']), ...cause].join(', ')}`;
  });
}

/** What helps against each cause. */
const CURES = `Not listed, or misread: mend the rules in service/writing/amounts.
Another role, or less than ${percent(LEAST_CHANCE)}: add talks with such ones to service/writing/values/talks.
Probable enough, and missing: another value came later, or nobody agreed.`;

function nameValue(value: FieldValue | Partial<Salary>): string {
  const { amount, currency, timeframe = '' } = value as Partial<Salary>;
  return typeof value === 'string' ? `“${value}”` : `${amount} ${currency} ${timeframe}`.trim();
}

// True only for the module that Node was started with, not for an imported one.
if (import.meta.main) {
  const { values, positionals } = parseArgs({
    options: { why: { type: 'boolean' } },
    allowPositionals: true,
  });
  const [folder] = positionals;
  // `path.resolve` drops a slash at the end, so it is added again for the file names. Without an
  // argument, `undefined` selects the default folder.
  const talks = readUnseenValues(folder ? pathToFileURL(`${path.resolve(folder)}/`) : undefined);
  for (const teller of ['nothing', 'voices', 'names'] as const) {
    // Each outcome keeps its talk, which the messages and `explain` need after the list is
    // flattened.
    const all = talks.flatMap((talk) => proposeAfter(talk, teller).map((outcome) => ({ ...outcome, talk })));
    for (const outcome of all) {
      const { talk, field, proposed, expected } = outcome;
      if (outcome.isRight) continue;
      const words = proposed === undefined ? 'missing' : `wrong: ${nameValue(proposed)}`;
      const wanted = expected.map(nameValue).join(' or ') || 'nothing';
      console.log(`${talk.title}: ${field} ${words}, expected ${wanted}`);
      if (values.why) for (const line of explain(outcome, talk, teller)) console.log(`    ${line}`);
    }
    const { proposed, wrong, said, right } = countOutcomes(all);
    console.log(
      `\nSpeakers told apart by ${teller}: ${wrong} of ${proposed} proposals are wrong, ${right} of ${said} values are proposed.\n`,
    );
  }
  if (values.why) console.log(CURES);
}
