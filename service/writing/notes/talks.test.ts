/*
 * Checks how much of a talk its notes hold, and how long they get. The first three tests measure
 * whole talks from files against limits, and the first and third share the talks that are read
 * once when the module loads. The others pass a few made-up lines through `noteOf`, whose empty
 * settings name no language model, so `writeNote` takes its path by plain rules.
 */
import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { plainText } from '../../texts/html.ts';
import { NOTHING_FOUND } from '../reading/empty-notes.ts';
import { measure, measureOther, readUnseen, readUnseenOthers, writeLines } from './measure-notes.ts';
import { writeNote } from './write-note.ts';

const talks = readUnseen();

test('notes hold what was said, where it belongs, of talks from which nothing was learned', async () => {
  const all = await Promise.all(talks.map(measure));
  // Sums over all talks before dividing, so a long talk weighs more than a short one. Of 200
  // facts, at most 29 may be missing.
  const count = (part: 'facts' | 'missing' | 'notes' | 'fit') =>
    all.reduce((sum, one) => sum + one[part].length, 0);
  expect(1 - count('missing') / count('facts')).toBeGreaterThan(0.85);
  expect(count('fit') / count('notes')).toBeGreaterThan(0.5);
});

test('talks of kinds that nobody has taught are not sorted, and their notes hold most of them', async () => {
  const others = readUnseenOthers();
  const all = await Promise.all(others.map(measureOther));
  const isSorted = ({ texts }: (typeof all)[number]) => !texts.some((text) => text.startsWith('Not sorted'));
  // One talk may still be taken for a known kind; a second fails the test.
  expect(all.filter(isSorted).length).toBeLessThan(2);
  const facts = others.flatMap((talk) => talk.facts);
  expect(all.flatMap(({ missing }) => missing).length / facts.length).toBeLessThan(0.25);
});

test('an hour of talk gives notes that are read in ten minutes', async () => {
  const { categories } = talks.find((talk) => talk.categories[0]?.name === 'Summary')!;
  const sentences = talks
    .slice(0, 20)
    .flatMap((talk, place) =>
      talk.sentences.map((sentence) => ({ ...sentence, line: place * 1000 + sentence.line })),
    );
  const lines = await writeLines({ categories, sentences });
  const words = lines.flatMap(({ text }) => text.split(' '));
  expect(words.length).toBeGreaterThan(500);
  // 2500 words in ten minutes are 250 a minute. The lower limit keeps nearly empty notes from
  // passing.
  expect(words.length).toBeLessThan(2500);
});

const noteOf = (name: string, said: [speaker: string, text: string][]) => {
  // Starts are in milliseconds, so lines follow each other by nine seconds.
  const speechData = said.map(([speaker, text], place) => ({ speaker, text, start: place * 9000, end: 0 }));
  const meetingNotes = ['Summary', 'Motivation'].map((title) => makeNote(title));
  return writeNote({ settings: {} }, makeNote(name), { speechData, meetingNotes, teamNames: ['Eva'] });
};

test.each([
  'Just to let you know, I have signed the contract.',
  'I’m stuck on the motorway. Can we do two o’clock instead?',
  'Could you ring me back about the crane driver?',
])('a summary holds what a message is for: %s', async (point) =>
  expect(plainText(await noteOf('Summary', [['Dan', `Hi Eva, it’s Dan. ${point} Thanks, bye.`]]))).toContain(
    point,
  ),
);

// Compares the HTML itself: one space between the quotes means that no tag parts question and
// answer.
test('an answer stands with its question, even if that lost its question mark', async () =>
  expect(
    await noteOf('Notice period', [
      ['Eva', 'And your notice where you are.'],
      ['Dan', 'It’s one month, but I’d want to give them two.'],
    ]),
  ).toContain('where you are.” “It’s one month'));

test('a question that couldn’t be made out doesn’t end the answer before it', async () => {
  const note = await noteOf('Summary', [
    ['Eva', 'How do you know him?'],
    ['Dan', 'I was his manager for five years.'],
    ['Eva', '[unclear]'],
    ['Dan', 'He does not like to write reports.'],
  ]);
  // These words come after the unclear line, so they show that the answer was followed past it.
  expect(note).toContain('write reports');
  expect(note).not.toContain('[unclear]');
});

test('a note whose title is understood has nothing where nobody spoke of it', async () =>
  expect(
    await noteOf('Motivation', [
      ['Eva', 'Did you hear from the archive?'],
      ['Dan', 'They invited me for the twenty seventh at ten.'],
      ['Eva', 'And did they come back to you?'],
      ['Dan', 'They offered me fifty four to stay.'],
    ]),
  ).toBe(NOTHING_FOUND));

test('somebody who talks for long, and asks nobody, leaves notes that are read in a few minutes', async () => {
  const told = [
    'I’ve been a nurse for nine years.',
    'What did I do before that?',
    'I worked in a care home in Leeds, with forty residents.',
    'Then I moved to the stroke unit at the General, where I look after twelve beds.',
  ];
  // `flat` removes one level only, which leaves the pairs of speaker and text whole. The 200 lines
  // have 2000 words, so the note must hold less than half of them.
  const said = Array.from({ length: 50 }, () => told.map((text): [string, string] => ['Ada', text])).flat();
  const words = plainText(await noteOf('Summary', said)).split(' ');
  expect(words.length).toBeGreaterThan(50);
  expect(words.length).toBeLessThan(1000);
});
