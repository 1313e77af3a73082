import { expect, test } from 'vitest';
import { holdsRequest, partRequests } from './find-requests.ts';

/**
 * A higher `index` means a later start, which matters because `partRequests` sorts the asking
 * lines by `start`.
 */
const say = (text: string, index = 0, speaker = 'Gail') => ({
  speaker,
  text,
  start: index * 9000,
  end: index * 9000 + 8000,
});

// The long row without signs has over 20 words, so it is split before words such as "but" and
// weighed in pieces; "dont" is read as "do not".
test.each([
  'I had a burnout in spring. Please leave this out of the papers.',
  'Leave that off, would you?',
  'Strike that.',
  'Not in the computer, please.',
  'Could you maybe not write the bit about my knee?',
  'I’d rather that didn’t end up in a file.',
  'Off the record, he drinks.',
  'This stays between us, okay?',
  'I have failed the exam, this please not write in your report.',
  'so i was off sick most of that year and then they let me go but dont put that in there and after that i drove a van for a bit',
  'Of course, I’ll keep that out of the notes.',
])('somebody asks not to write something down: %s', (text) => {
  expect(holdsRequest([say(text)])).toBe(true);
});

// These share words with real requests, yet no part of them may weigh more than 0.6.
test.each([
  'Good. I would not want to stop writing code.',
  'We don’t write that on the invoice, we tell them.',
  'I didn’t write that down, could you repeat it?',
  'You don’t have to write that down, I’ll mail it.',
  'We were nine, scratch that, ten.',
  'He told me not to put it in an email.',
  'I keep confidential records all day.',
  'Between us we’ve got sixty years of experience.',
  'Is it all right if I record this?',
  'I left that off my CV.',
])('nobody asks for anything: %s', (text) => {
  expect(holdsRequest([say(text)])).toBe(false);
});

test('only what surely asks is parted from a talk, and each who has asked or agreed is known', () => {
  const talk = [
    say('I earn sixty two, but please don’t put that in your notes. I lead nine people.'),
    say('I won’t put that in.', 1, 'Rita'),
    say('Thank you. I could start in June.', 2),
    say('If it’s not written down it didn’t happen, that’s what I tell the girls.', 3),
  ];
  // The last line weighs between 0.6 and 0.85: it counts as asked, but stays in the talk.
  const { speechData, asked } = partRequests(talk);
  expect(speechData.map(({ text }) => text)).toEqual([
    'I lead nine people.',
    'Thank you. I could start in June.',
    talk[3]!.text,
  ]);
  expect(asked).toEqual([talk[0], talk[1], talk[3]]);
});

test('a talk of any length is read in a time that grows with it alone', () => {
  const read = (text: string) => {
    const started = performance.now();
    partRequests([say(text)]);
    return performance.now() - started;
  };
  const words = 'please leave the notes out between us and write that down in the file off the record ';
  // Loads the weights first, so that reading their file isn't timed.
  read(words);
  const [short, long] = [read(words.repeat(500)), read(words.repeat(5000))];
  // Ten times the text may take up to 40 times as long, where quadratic growth would take about
  // 100. The floor of 20 ms keeps tiny timings from failing: 5 ms still allows 800.
  expect(long).toBeLessThan(Math.max(short, 20) * 40);
});
