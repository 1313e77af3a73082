/*
 * Pins down which pay, notice and start are taken from typed notes and from transcripts, and just
 * as much when nothing may be proposed. One test measures error rates over a whole set of talks;
 * the others hold short conversations to an exact outcome. They enter at three levels:
 * `saidValuesOf` gives values by role, `findValues` by record field, and `proposeAfter` as a list
 * of proposals. Most conversations alternate between recruiter and guest, so a string's position
 * decides who says it.
 */
import { expect, test } from 'vitest';
import type { Money } from '../../../src/fields/fields.ts';
import { EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { RECORD_FIELDS } from '../../integrations/record-fields.ts';
import { findValues } from './fill-fields.ts';
import { saidValuesOf } from './from-talk.ts';
import type { ValueTalk } from './marked-talks.ts';
import { countOutcomes, proposeAfter, readUnseenValues } from './measure.ts';

test.each(['nothing', 'voices', 'names'] as const)(
  'values are proposed rightly or not at all, with speakers told apart by %s',
  (teller) => {
    // Outcomes of all talks are joined before counting, so a talk with many values weighs more
    // than one with few.
    const { proposed, wrong, said, right } = countOutcomes(
      readUnseenValues().flatMap((talk) => proposeAfter(talk, teller)),
    );
    // The two limits pull against each other: proposing less makes fewer mistakes but misses more
    // of what was said. The first is strict, so 2 wrong of 100 pass and 3 fail. With nothing
    // proposed, 0 / 0 is NaN, which fails too.
    expect(wrong / proposed).toBeLessThan(0.03);
    expect(right / said).toBeGreaterThan(0.75);
  },
);

const FIELDS = RECORD_FIELDS.candidate.filter(({ id }) =>
  ['salary', 'desiredSalary', 'noticePeriod', 'dateAvailable'].includes(id),
);
// The category's name decides what bare words mean: “95,000” under a salary heading is the desired
// salary, and “Two weeks” under “Availability” is a date, not a notice. Words beside an amount
// outweigh its position, so “95k expected, 85k now” still gives 85,000 as the salary.
test.each([
  ['Salary and Notice', '95,000', { desiredSalary: 95_000 }],
  [
    'Salary and Notice',
    'Earns 85k, wants 95k. 4 weeks',
    { salary: 85_000, desiredSalary: 95_000, noticePeriod: '4 weeks' },
  ],
  [
    'Salary and Notice',
    '95k expected, 85k now. Free from 1 May',
    { salary: 85_000, desiredSalary: 95_000, dateAvailable: 'From 1 May' },
  ],
  ['Salary and Notice', '85k, 10% bonus, wants 95k', { desiredSalary: 95_000 }],
  ['Salary and Notice', '85k now / 25 days holiday', { salary: 85_000 }],
  ['Salary and Notice', 'Earns 18,000 durhams a month', {}],
  ['Salary and Notice', 'At most 95k for us', {}],
  ['Availability', 'Two weeks', { dateAvailable: 'Two weeks' }],
  ['Experience', 'Saved 95,000 a year. At Dunmore from May', {}],
])('typed under “%s”, “%s” is proposed as %o', (name, text, expected) => {
  const note = { ...EMPTY_CATEGORY, $id: '1', name, manualNote: null, combinedNote: `<p>${text}</p>` };
  const talk = { meetingNotes: [note], speechData: [], teamNames: [], countries: ['GB'] };
  // Pay is an object and is reduced to its amount; a notice or date is a string without `amount`,
  // so `??` keeps it whole. Currency and timeframe go unchecked here.
  const found = Object.entries(findValues(FIELDS, talk)).map(([id, value]) => [
    id,
    (value as Money).amount ?? value,
  ]);
  expect(Object.fromEntries(found)).toEqual(expected);
});

/**
 * “US” makes dollars the currency of pay for which none is named, unless a test overrides the
 * country.
 */
const talk = (...said: string[]): ValueTalk => ({
  title: '',
  isClient: false,
  country: 'US',
  lines: said.map((text, line) => ({ by: line % 2 === 0 ? 'R' : 'G', text })),
  values: {},
});
test.each([
  ['Thirty eight thousand, euros of course.', 'EUR'],
  ['Thirty eight thousand. Euros.', 'EUR'],
  ['Thirty eight thousand.', 'USD'],
])('pay has the currency that is named for it, wherever that stands: %s', (answer, currency) => {
  // “Forty two.” names no currency, so it has to take over that of the first answer.
  const [now, wanted] = proposeAfter(
    talk('What do you earn?', answer, 'And what would you want?', 'Forty two.'),
    'names',
  );
  expect([now?.proposed, wanted?.proposed]).toMatchObject([{ currency }, { currency }]);
});

test('pay is not taken for the country’s money where another is named later', () => {
  const earned = talk(
    'What do you earn?',
    'Sixty thousand.',
    'And what would you want?',
    'Seventy thousand euros.',
  );
  // Arrays have to match in length too, so the sixty thousand must be left out: neither guessed as
  // dollars nor turned into euros.
  expect(proposeAfter(earned, 'names')).toMatchObject([{ proposed: { amount: 70_000, currency: 'EUR' } }]);
});

// An unknown word where a currency would stand, such as “burns”, also rules out the plain “Twenty
// two thousand.” after it. “Dear hams” passes in “AE”, where it sounds like the country's dirhams.
test.each([
  ['GB', 'Eighteen thousand burns a month.', []],
  ['US', 'I’m on 45,000 random months.', []],
  ['GB', 'It’s 14,000 real amounts at the moment.', []],
  ['AE', 'Eighteen thousand dear hams a month.', [18_000, 22_000]],
])('in %s, “%s” is pay only where its currency is known', (country, answer, amounts) => {
  const said = talk('What do you earn?', answer, 'And what would you want?', 'Twenty two thousand.');
  const found = proposeAfter({ ...said, country }, 'names').map(({ proposed }) => proposed as Money);
  expect(found.map(({ amount }) => amount)).toEqual(amounts);
});

test('pay of which nothing tells the currency is proposed only in the one that the record has', () => {
  const said = ['What are you on at the moment?', 'Ninety two.', 'And your notice?', 'Three months.'];
  const speechData = said.map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: line % 2 === 0 ? 'Rita' : 'Gail',
    text,
  }));
  // Without `countries`, “Ninety two.” is dropped while the notice stays. Further down, the GBP of
  // the desired salary is enough to bring it back as 92,000.
  const heard = { meetingNotes: [], speechData, teamNames: ['Rita'] };
  expect(findValues(FIELDS, heard)).toEqual({ noticePeriod: 'Three months' });
  const desired = { amount: 99_000, currency: 'GBP', timeframe: 'yearly' };
  // Copies the field, as `FIELDS` is shared and a value written into it would reach other tests.
  const record = FIELDS.map((field) => (field.id === 'desiredSalary' ? { ...field, value: desired } : field));
  expect(findValues(record, heard)).toMatchObject({ salary: { amount: 92_000, currency: 'GBP' } });
});

const [CANDIDATE, CLIENT] = [false, true];
test.each([
  [CANDIDATE, ['The job starts on the tenth of May.', 'What are the trucks like?'], {}],
  [CANDIDATE, ['Could you start on the tenth of May?', 'Okay, I’d have to ask my wife.'], {}],
  [CANDIDATE, ['How much notice do you have?', 'Three weeks?'], {}],
  [
    CANDIDATE,
    ['How much notice do you have?', 'Six weeks to the quarter’s end.'],
    { notice: /^six weeks to the quarter’s end$/ },
  ],
  [CANDIDATE, ['How much notice do you have?', 'Three months. But only to the end of a quarter.'], {}],
  [CANDIDATE, ['How much notice do you have?', 'A weeks notice.'], { notice: /^a week$/ }],
  [
    CANDIDATE,
    ['How much notice do you have?', 'It was a month, but since the merger it’s two.'],
    { notice: /^two months$/ },
  ],
  [CANDIDATE, ['Could you start on the tenth of May?', 'Yes, that works for me.'], { start: /tenth of May/ }],
  [CANDIDATE, ['What do you earn?', 'Forty two thousand. My wife gets fifty.'], { now: 42_000 }],
  [
    CANDIDATE,
    ['What notice do you have?', 'Eight weeks. It says twelve here.', 'Twelve weeks, okay.', 'Yes.'],
    {},
  ],
  // What was misheard is too far from the rest.
  [
    CANDIDATE,
    ['What do you earn?', 'Fifteen an hour.', 'And what would you want?', 'A hundred and sixteen thousand.'],
    {},
  ],
  [
    CANDIDATE,
    ['How long is your notice?', 'Three months.', 'No, that’s fine.'],
    { notice: /^three months$/ },
  ],
  [CANDIDATE, ['And the notice is eight weeks?', 'It is, but I’d like to get it down to four.'], {}],
  [CANDIDATE, ['What would you want?', 'I’d want 38.', 'They’ve got 37 and overtime.'], { wanted: 38_000 }],
  // The first may be what somebody else gets.
  [CLIENT, ['What do you pay?', 'Sixty thousand. For the right person I’d go to seventy.'], { pays: 70_000 }],
  [CLIENT, ['What do you pay?', 'Thirty one thousand. We did pay twenty nine, but nobody came.'], {}],
  [CLIENT, ['What do you pay?', 'The foreman gets sixty thousand, and the clerk forty five.'], {}],
  [
    CLIENT,
    [
      'What do you pay?',
      'Twenty nine to thirty thousand.',
      'You will need to go to thirty three for somebody good.',
      '[unclear]',
    ],
    { pays: 29_000 },
  ],
  [
    CLIENT,
    ['What does it pay?', 'As last year.', 'So it pays seventy to eighty thousand.', 'Yes, exactly.'],
    { pays: 70_000 },
  ],
  [CLIENT, ['When would they start?', 'Till the end of April.'], {}],
  [CANDIDATE, ['Your notice is three months.', 'Correct.'], { notice: /^three months$/ }],
  [CLIENT, ['We take twenty five.', 'Your fee was twenty last time.', 'Twenty, then.', 'Perfect.'], {}],
  [CANDIDATE, ['The client pays fifty thousand.', 'That’s great.'], {}],
  [CANDIDATE, ['When could you start?', 'May I think about it?'], {}],
  // Nobody knows what the answer was.
  [CANDIDATE, ['What are you on?', '[unclear]', 'We sell sixty thousand boxes, by the way.', 'Nice.'], {}],
  [CANDIDATE, ['When are you free to see the site?', 'Tomorrow at seven.'], {}],
  [CANDIDATE, ['What would you like to earn?', 'A million dollars and a pony.'], {}],
])('a value counts for whom it is: %s %j', (isClient, said, expected) => {
  const lines = said.map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: line % 2 === 0 ? 'Rita' : 'Gail',
    text,
  }));
  // No country is given, yet pay is expected: an amount without a currency is kept at this level,
  // and held back only in what `findValues` returns.
  const found = saidValuesOf({ meetingNotes: [], speechData: lines, teamNames: ['Rita'] }, isClient);
  const told = Object.entries(found).flatMap(([role, value]) =>
    value ? [[role, typeof value === 'string' ? value : value.from]] : [],
  );
  // Notice patterns are anchored at both ends, so “A weeks notice.” has to come back as exactly “a
  // week”.
  expect(Object.fromEntries(told)).toEqual(
    Object.fromEntries(
      Object.entries(expected).map(([role, value]) => [
        role,
        value instanceof RegExp ? expect.stringMatching(value) : value,
      ]),
    ),
  );
});

test.each([
  ['', ''],
  ['Speaker 1', 'Speaker 2'],
  ['Speaker 1', 'Gail'],
  ['Rita', 'Speaker 1'],
])('what a job pays, and when it starts, is no candidate’s value where “%s” speaks with “%s”', (...names) => {
  const said = [
    'The job pays fourteen twenty an hour, and they need somebody from the first of June.',
    'Right. And what are the hours?',
    'Six till two. What do you earn today?',
    'Thirteen an hour.',
  ];
  const speechData = said.map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: names[line % 2]!,
    text,
  }));
  const found = saidValuesOf({ meetingNotes: [], speechData, teamNames: ['Rita'], countries: ['GB'] }, false);
  // One value may remain: neither the job's hourly pay nor the first of June gets through.
  // `Object.values` drops the role, so that isn't checked.
  expect(Object.values(found).filter(Boolean)).toEqual([{ from: 13, period: 'hourly', currency: 'GBP' }]);
});

test('what somebody else tells beside a candidate is none of the candidate’s values', () => {
  const said = [
    ['Rita', 'What do you earn?'],
    ['Gail', 'Fifty thousand.'],
    ['Rita', 'And what would you want?'],
    ['Hugo', 'I’d want sixty thousand.'],
  ] as const;
  const speechData = said.map(([speaker, text], line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker,
    text,
  }));
  const talk = { meetingNotes: [], speechData, teamNames: ['Rita'], countries: ['GB'] };
  // Only the guest's name changes between calls. Without it the third voice passes for the
  // candidate and 60,000 is wanted; with it, that role stays empty.
  const tell = (guestName?: string) => {
    const { now, wanted } = saidValuesOf({ ...talk, guestName }, false);
    return [now?.from, wanted?.from];
  };
  expect(tell()).toEqual([50_000, 60_000]);
  expect(tell('Gail')).toEqual([50_000, undefined]);
});

test.each([
  ['Speaker 2', ['salary', 'noticePeriod']],
  ['Gail', ['salary', 'noticePeriod']],
  ['Hugo', []],
])('what %s tells is proposed for Gail, unless the voice has another’s name', (speaker, expected) => {
  const said = ['What do you earn at the moment?', 'Forty two thousand.', 'And your notice?', 'Four weeks.'];
  const speechData = said.map((text, line) => ({
    start: line * 9000,
    end: line * 9000 + 8000,
    speaker: line % 2 ? speaker : 'Rita',
    text,
  }));
  const talk = { meetingNotes: [], speechData, teamNames: ['Rita'], guestName: 'Gail', countries: ['GB'] };
  // Compares field names in order, not their values. A label like “Speaker 2” names nobody, so it
  // may be the guest.
  expect(Object.keys(findValues(RECORD_FIELDS.candidate, talk))).toEqual(expected);
});
