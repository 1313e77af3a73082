import { expect, test } from 'vitest';
import { findMentions } from './mentions.ts';

/** What was understood of pay, as in "2400000 INR yearly". */
const read = (said: string[], countries: string[]) =>
  findMentions(said, countries).flatMap(({ pay }) =>
    pay ? [[pay.from, pay.currency, pay.period].filter(Boolean).join(' ')] : [],
  );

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
  expect(read([now, 'And what would you want?', wanted], country ? [country] : [])).toEqual(pays);
});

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
])('in %s, %s means %s', (country, said, pay) => {
  expect(read([said], [country])).toEqual([pay]);
});
