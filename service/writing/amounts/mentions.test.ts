/*
 * Checks what is understood of pay, notices and dates in a talk, from plain sentences to the final
 * mentions. Most tables run `findMentions` on a few sentences and a country, then boil its
 * mentions down to short strings or numbers. Sentence order matters, since each one is read in the
 * light of those before it. An empty result is often what is wanted: where words are torn or
 * unclear, no pay is to be reported rather than a wrong one. Half ranges and equal times are
 * checked on their own functions.
 */
import { expect, test } from 'vitest';
import { splitSentences } from '../../texts/html.ts';
import { hasHalfRange } from './amounts.ts';
import { findMentions } from './mentions.ts';
import { isSameTime } from './roles.ts';

/** What was understood of pay, as in "2400000 INR yearly". */
const read = (said: string[], countries: string[]) =>
  findMentions(said, countries).flatMap(({ pay }) =>
    pay ? [[pay.from, pay.currency, pay.period].filter(Boolean).join(' ')] : [],
  );

// Each row holds a country, the pay now, the pay wanted and what is read from both. The first
// amount sets the size for the second: after 2,400,000 INR a year, "thirty two" is 3,200,000. With
// no country, "CTC" alone makes the currency INR.
test.each([
  ['IN', 'I’m on twenty four lakhs.', 'Thirty two.', ['2400000 INR yearly', '3200000 INR yearly']],
  ['', 'My CTC is twenty four.', 'Thirty two.', ['2400000 INR yearly', '3200000 INR yearly']],
  ['IN', 'One point two crore.', 'One point five.', ['12000000 INR yearly', '15000000 INR yearly']],
  ['JP', 'Six million a year.', 'Seven and a half.', ['6000000 yearly', '7500000 yearly']],
  ['SE', 'Forty two thousand.', 'Forty six.', ['42000 monthly', '46000 monthly']],
  ['ZA', 'Nine hundred and fifty thousand a year.', 'One point one.', ['950000 yearly', '1100000 yearly']],
  ['ID', 'Fifteen a month.', 'Twenty.', ['15000000 monthly', '20000000 monthly']],
  ['GB', 'Thirty eight thousand.', 'Forty two.', ['38000 yearly', '42000 yearly']],
  // Nothing tells whether these are lakhs or thousands, and what "thirty" are in Japan.
  ['GB', 'My CTC is twenty four.', 'Thirty two.', []],
  ['JP', 'I’m on thirty.', 'Thirty five.', []],
])('in %s, a short number takes its size from what it stands beside: %s %s', (country, now, wanted, pays) => {
  // An empty country becomes an empty list, not a list with an empty code, because `readMentions`
  // falls back to INR only if no currency is at home.
  expect(read([now, 'And what would you want?', wanted], country ? [country] : [])).toEqual(pays);
});

// Where no time is said, `monthly` of the currency decides. 96,000 PLN is above 50,000 and so
// yearly, 8000 is below and so monthly.
test.each([
  ['MA', 'Nine thousand dirhams a month.', '9000 MAD monthly'],
  ['GB', 'Nine thousand dirhams a month.', '9000 AED monthly'],
  ['SE', 'Thirty nine thousand crowns.', '39000 SEK monthly'],
  ['SE', 'Thirty nine thousand Danish crowns.', '39000 DKK monthly'],
  ['PL', 'Ninety six thousand zloty.', '96000 PLN yearly'],
  ['PL', 'Eight thousand zloty.', '8000 PLN monthly'],
  ['PK', 'Two lakh twenty thousand a month.', '220000 PKR monthly'],
  ['ZA', 'One point two million rand.', '1200000 ZAR yearly'],
  ['JP', '¥8.5 million', '8500000 JPY yearly'],
  ['DE', 'I get 2350 euros.', '2350 EUR monthly'],
  ['GB', 'Wants 65k for 4-day week', '65000 yearly'],
  ['US', 'Can you lift fifty pounds? I’m on sixteen an hour.', '16 hourly'],
])('in %s, %s means %s', (country, said, pay) => {
  // The list must hold exactly one pay, so the fifty pounds to lift would fail the test if they
  // were counted.
  expect(read([said], [country])).toEqual([pay]);
});

// These rows guard what carries over between sentences. After "21 an hour", 2391 gets the time
// `other` and doesn't become the known pay, so 24 is still hourly.
test.each([
  [
    'I’d drive two hours a day. I’m on fifty two thousand and I’d want sixty.',
    ['52000 yearly', '60000 yearly'],
  ],
  ['I run every day. I’d want sixty three, a month’s notice.', ['63000 yearly']],
  ['By the day, two hundred and forty.', ['240 daily']],
  ['Three thousand two a month.', ['3200 monthly']],
  ['Forty four eight hundred.', ['44800 yearly']],
  ['Thirty eight dollars and fifty cents an hour.', ['38.5 USD hourly']],
  // These ask for no time, and name none.
  ['My notice? A week. I’d want forty.', ['40000 yearly']],
  ['What do you do on a normal day? And your pay? Twenty one seventy five.', ['21.75 hourly']],
  // "Sixteen" was misheard, and sixty is no year's pay.
  ['You’re on sixteen an hour? Sixty. Oh, sixty an hour.', ['16 hourly', '60 hourly']],
  // A certificate's number tells nothing of pay.
  ['I’m on 21 an hour. I’ve got the 2391. I’d want 24.', ['21 hourly', '2391 other', '24 hourly']],
  // Recognisers write a comma where somebody pauses within an amount.
  ['I get four thousand, two hundred a month.', ['4200 monthly']],
  ['I’m at sixteen, one thousand, five hundred.', []],
  ['I’m on 48, 500.', []],
  ['A base of forty forty thousand.', []],
  ['I’m on 45,000, 5,000 of it for the car.', ['45000 yearly', '5000 other']],
  ['I’m on 165,000, 15% bonus.', ['165000 yearly']],
  ['I’m on sixty, fifty five of it basic.', ['60000 yearly', '55000 yearly']],
  // Here it has torn one amount, and either part would be far off.
  ['I make one 20.', []],
  ['I’m at 1:15 at the moment.', []],
  ['I’m at 14:20 now.', []],
  ['I’m on 28/5 now.', []],
  ['To thirty base.', []],
  ['I’m on fifteen, ten, and more on Sundays.', []],
  ['One hundred, and ten thousand.', []],
  ['2-13 an hour plus tips.', []],
  // They also write a price without its point.
  ['1320 an hour.', ['13.2 hourly']],
  ['How many patients do you see a day? And your pay? One eighteen.', ['118000 yearly']],
  ['I’m sixty one, and I don’t do nights.', []],
  // Nobody leaves out thousands of pounds.
  ['It’s a hundred and twenty pounds a year.', ['120 GBP yearly']],
  // What trails off isn't known.
  ['I’d be looking for sixty to or so.', []],
  ['I close thirty a day, and I’m on twenty five and a half.', ['25500 yearly']],
  ['Thirty to an hour.', []],
  ['I get twenty to now.', []],
  ['Fifty five to sixty to thousand.', []],
  ['Seventy something.', []],
  ['I’d be after forty, forty…', []],
  ['Ninety to a hundred and ten.', ['90000 yearly']],
  ['The fee goes on PO no. NF-20817.', []],
])('%s tells of pay %j', (said, pays) => {
  // Splitting comes first, as a question and its answer must have places of their own. Britain
  // sets the sizes: forty lies between 20 and 130, so it is 40,000 a year, while sixteen is below
  // 19.99 and is hourly.
  expect(read(splitSentences(said), ['GB'])).toEqual(pays);
});

// Each pair is the lower and upper end. A size said once holds for both, so "$95 and $120k" is
// 95,000 to 120,000.
test.each([
  ['Between ninety five thousand and one hundred and twenty thousand.', [[95_000, 120_000]]],
  ['Between thirty two thousand and thirty six thousand pounds.', [[32_000, 36_000]]],
  ['Between five hundred and six hundred a day.', [[500, 600]]],
  ['Between eighty thousand and ninety.', [[80_000, 90_000]]],
  ['Eighty to a hundred.', [[80_000, 100_000]]],
  ['Eighty, eighty five thousand.', [[80_000, 85_000]]],
  ['One fifteen, one twenty.', [[115_000, 120_000]]],
  ['Between about sixty and, say, seventy thousand.', [[60_000, 70_000]]],
  [
    'Between $95 and $120k, or 95 to 120.',
    [
      [95_000, 120_000],
      [95_000, 120_000],
    ],
  ],
  ['Between a hundred and a hundred and twenty.', [[100_000, 120_000]]],
  // One end was misheard.
  ['Between $95,110,000.', []],
  ['Between thirty eight thousand and.', []],
  ['Between 95,120 and 20.', []],
  // These are no ranges.
  ['Between three and four weeks, and I’d want sixty.', [[60_000, undefined]]],
  ['We cut the bill from ninety to thirty five thousand a month.', []],
])('the range in “%s” is %j', (said, ranges) => {
  // Times have no pay and drop out, such as "three and four weeks". A single amount has no `to`,
  // which gives `undefined` as its second item.
  const pays = findMentions([said], ['GB']).flatMap(({ pay }) => (pay ? [[pay.from, pay.to]] : []));
  expect(pays).toEqual(ranges);
});

test('what a recogniser has made of half a range is known as such', () => {
  // `every` demands that each of these counts as half a range.
  expect(
    [
      'It’s between $95,110.',
      'Between 80 and',
      'Between 100 and 100 and 30,000.',
      'Between 95,100 and 10,000.',
    ].every(hasHalfRange),
  ).toBe(true);
  // `some` must find none here: either both ends are there, or "between" is about jobs, calls,
  // weeks, hours or people.
  expect(
    [
      'Between 95 and 110,000.',
      'Between jobs, 30,000.',
      'I’m between two calls.',
      'Between 3 and 4 weeks.',
      'I’m free between ten o’clock and twelve.',
      'Between 10 and 10:30.',
      'Between 20 people and a handful.',
    ].some(hasHalfRange),
  ).toBe(false);
});

/**
 * Takes the amount first, then the duration, then the words. A bare "two" thus shows as "two
 * months", while "the twelfth" has no duration and shows as said.
 */
const settled = (said: string) =>
  findMentions(splitSentences(said), ['GB']).map(
    ({ pay, time }) => pay?.from ?? time?.duration ?? time?.text,
  );
// A correction replaces the earlier value, and a withdrawal such as "Forget that" leaves nothing.
// "It's 57, actually" is above the longest notice of 13, so it corrects the pay and not the two
// months.
test.each([
  ['Three months. Actually it’s six weeks.', ['six weeks']],
  ['Four weeks. It’s not four weeks, it’s a month.', ['a month']],
  ['My notice is three months. They changed it, it’s down to two now.', ['three months', 'two months']],
  ['Fifty two. No, sorry, sixty two.', [62_000]],
  ['I said forty, I meant fifty.', [50_000]],
  ['Twenty two fifty. Twenty three fifty, sorry.', [23.5]],
  ['Forty one thousand. Forget that, I’d have to look it up.', []],
  ['Seventy thousand. Or is it seventy five?', []],
  ['The first of April. No, wait, make it the twelfth.', ['the twelfth']],
  ['I couldn’t come before August.', ['not before August']],
  ['On the first on August.', ['On the first on August']],
  ['You’re on 47, and your notice is two months? It’s 57, actually.', [47_000, 'two months', 57_000]],
  ['And the notice is two months? No, thousand.', ['two months']],
  // These correct nothing.
  ['It’s three months, but they’d let me go after six weeks.', ['three months', 'six weeks']],
  [
    'Two months, but they usually let people go early. How long have you been there? Six years.',
    ['Two months', 'Six years'],
  ],
  ['Two months. But I can offset it with leave, I have twelve days.', ['Two months', 'twelve days']],
  ['I’m on forty, and actually I’d want fifty.', [40_000, 50_000]],
  ['Three months, and I’ve two weeks of holiday left.', ['Three months', 'two weeks']],
])('%s leaves %j', (said, values) => {
  // Compares the whole list, so a corrected value that stayed behind would fail, too.
  expect(settled(said)).toEqual(values);
});

// Guards against work that grows with the square of the talk's length: 20,000 sentences make about
// 200 million pairs.
test('a long talk full of corrections takes the processor no more than ten seconds', () => {
  // The amounts run from 30 to 89 thousand and start over, so each sentence differs from the one
  // before it.
  const said = Array.from({ length: 20_000 }, (_, at) => `No, sorry, ${30 + (at % 60)} thousand.`);
  // Of the processor, since others may be busy beside it.
  const start = process.cpuUsage();
  findMentions(said, ['GB']);
  // Given the earlier reading, `cpuUsage` returns the difference, in microseconds, so 10,000,000
  // are ten seconds.
  expect(process.cpuUsage(start).user).toBeLessThan(10_000_000);
});

// Spelling, articles and a missing unit don't matter, but a part isn't the whole: "the first"
// isn't "the twenty first", nor is "a day" found in "Monday".
test.each([
  ['a month', 'one month', true],
  ['4 weeks', 'four weeks', true],
  ['the 21st of May', 'twenty first of May', true],
  ['in September', 'September', true],
  ['two', 'two months', true],
  ['two months', 'one month', false],
  ['a month and a half', 'a month', false],
  ['the twenty first', 'the first', false],
  ['a day', 'Monday', false],
])('whether “%s” is the same time as “%s”: %s', (one, other, isSame) => {
  // Asks both ways round, since the answer mustn't depend on which time comes first.
  expect([isSameTime(one, other), isSameTime(other, one)]).toEqual([isSame, isSame]);
});
