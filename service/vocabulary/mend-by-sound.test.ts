/*
 * Gives mendBySound lines as they may have been heard, with one shared list of terms, and compares
 * whole lines, so that a change outside the term fails too. One table holds misheard terms that
 * must be replaced, and one list holds similar wording that must come back untouched. The last
 * test does both at a large size.
 */
import { expect, it, test } from 'vitest';
import { mendBySound } from './mend-by-sound.ts';

const TERMS = [
  ...['Tidewater Energy', 'Noterra', 'Postgres', 'Kubernetes', 'Snowflake', 'Spark', 'PyTorch', 'Salesforce'],
  ...['Harbour Talent', 'Meridian Logistics', 'Ironclad Security', 'Reddit', 'Intuit', 'LinkedIn', 'Workday'],
  ...[
    'Anja',
    'Marc',
    'Kristoffer',
    'Danielle Brooks',
    'Wojciech Kowalski',
    'François Dubois',
    'Björn Lindqvist',
  ],
  ...[
    'Will Cook',
    'Will Grant',
    'Tremaine',
    'Daniella',
    'phlebotomist',
    'Notice period',
    'Series B',
    'C++',
    'O*NET code',
    '東京',
  ],
  ...['Shaun Murphy', 'Katharine Olsen', 'Simone Clarke'],
  ...['Kesselbrook Foods', 'Stellaris Labs', 'Drablowski'],
  // Somebody has added one twice, and two people with names that sound the same.
  ...['noterra', 'Hoffmann', 'Hofmann'],
];

// A mended term brings its own capitals and accents, while an "'s" behind it stays. "Kessel-brick"
// alone becomes "Kesselbrook", not the whole name.
test.each([
  ['The client is tied water energy.', 'The client is Tidewater Energy.'],
  ["It's tightwater energy's plan", "It's Tidewater Energy's plan"],
  ['We use no terra, and Notera writes.', 'We use Noterra, and Noterra writes.'],
  ['Mostly post gress on cube ernetes', 'Mostly Postgres on Kubernetes'],
  ['with snow flake as the warehouse', 'with Snowflake as the warehouse'],
  ['We train in pie torch.', 'We train in PyTorch.'],
  ['this is Olivia from Harvard Talent', 'this is Olivia from Harbour Talent'],
  ['an engineer at Meridien logistics', 'an engineer at Meridian Logistics'],
  ['I guard for iron-clad security.', 'I guard for Ironclad Security.'],
  ['The reference is Wojciech Kawalski', 'The reference is Wojciech Kowalski'],
  ['Then Francois Du Bois called Bjorn Lindquist', 'Then François Dubois called Björn Lindqvist'],
  ["I'm a planner at castle rip foods.", "I'm a planner at Kesselbrook Foods."],
  ["I've been with Kessel-brick since May.", "I've been with Kesselbrook since May."],
  ['Then I was with Tidewalker Energy', 'Then I was with Tidewater Energy'],
  ['I was at Stellaris Lambs.', 'I was at Stellaris Labs.'],
  ['with our director, Mr. Drablovsky', 'with our director, Mr. Drablowski'],
  ['I trained as a flabbotomist.', 'I trained as a phlebotomist.'],
  ["Shawn Murphy's team and Katherine Olson", "Shaun Murphy's team and Katharine Olsen"],
])('finds a term by its sound: %s', (heard, mended) => {
  expect(mendBySound([heard], TERMS)).toEqual([mended]);
});

it('leaves what people may well have said', () => {
  // Many lines differ little from ones that are mended above: "tied water energy" is replaced but
  // "tide of water energy" is not, and "Harvard Talent" is but "Harvard talent" is not. "Hoffman"
  // stays too, with two names in the list that sound alike.
  const said = [
    'I read it, and we never got into it.',
    'It was a tide of water energy.',
    'Tidy water, energy and a tied score.',
    'Mark my words, Mark and Anna have an ear for it.',
    'That sparked a discussion about a snowflake.',
    'Our sales force has twenty people, and a good work day starts early.',
    'An iron clad security rule is no terror.',
    'It is linked in the document.',
    'We want Harvard talent.',
    'Daniel Brooks and Christopher are here.',
    'Shawn and Simon Clark spoke with Katherine Nelson.',
    'We will cook, and I will grant you that.',
    'There are three main points, and there wasn’t any law.',
    'Your notice period is in series before that.',
    'Ask Mr Hoffman.',
    'In the harbour, the harbour master has a postgrad diploma and sells frozen foods.',
    'I was with Prairie Logistics, at Marlow Foods and at renewable energy.',
    'Write to olivia@tidewater-energy.com or look at notera.com/jobs.',
  ];
  expect(mendBySound(said, TERMS)).toEqual(said);
  // "Notera" is mended in an English line above, but must stay in this German one.
  const german = ['Wir haben gestern mit dem Notera-Team über die Stelle gesprochen.'];
  expect(mendBySound(german, TERMS)).toEqual(german);
});

it('takes a long talk in one line and thousands of terms, many of them alike', () => {
  const alike = Array.from(
    { length: 3000 },
    (_, number) => `Wat${number.toString(5).replace(/\d/g, (digit) => 'aeiou'[+digit]!)}r`,
  );
  const line = 'The client is tied water energy, and the water is wet. '.repeat(2000);
  // The line has 110,000 characters, and the second text is one word of a million letters. Only
  // the first result is compared.
  const [mended] = mendBySound([line, 'e'.repeat(1_000_000)], [...TERMS, ...alike]);
  // The other "water" in each sentence must stay, though thousands of terms begin with "Wat" and
  // end in "r".
  expect(mended).toBe(line.replaceAll('tied water energy', 'Tidewater Energy'));
});
