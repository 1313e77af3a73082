import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from '../texts/html.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { writeNote } from './notes/write-note.ts';
import { UNSORTED } from './reading/empty-notes.ts';
import { ownText } from './reading/kept-parts.ts';

/** No model is set. */
const RULES = { settings: {} };

const TALK = {
  meetingNotes: [],
  teamNames: ['Eva Winter'],
  speechData: `Eva Winter: What do you do at the moment?
Ada Byron: I'm a payroll manager at Dunmore Textiles, I lead four people.
Eva Winter: Why are you looking around?
Ada Byron: Dunmore is moving payroll to Poland. And I had an operation on my back in May. It took three months to heal.
Eva Winter: What would you want to earn?
Ada Byron: Seventy thousand euros. Well, sixty eight would do.
Eva Winter: And your notice period?
Ada Byron: It's three months.`
    .split('\n')
    .map((line, index) => {
      const [speaker = '', text = ''] = line.split(': ');
      return { speaker, text, start: index * 9000, end: index * 9000 + 8000 };
    }),
};
const write = async (prompt: string) =>
  writeNote(RULES, makeNote('Summary', { prompt, detailLevel: BULLETS }), TALK);

test.each([
  ['Two short bullets', 2],
  ['No more than one line', 1],
])('a note is as long as its prompt wants it: %s', async (prompt, count) =>
  expect(plainText(await write(prompt)).match(/^• /gm)).toHaveLength(count),
);

test.each([
  'Write an email to the candidate about the next steps',
  'Summarize the call in Spanish',
  'Rate her from 1 to 10',
  'Leave out salary and health.',
  'Two bullets, but no names',
])('a note that only a language model can write says so, and goes nowhere: %s', async (prompt) => {
  const note = await write(prompt);
  expect(plainText(note)).toMatch(/language model.+README/);
  expect(ownText(makeNote('Summary', { combinedNote: note }))).toBe('');
});

const talkOf = (lines: string) =>
  lines.split('\n').map((line, index) => {
    const [speaker = '', text = ''] = line.trim().split(': ');
    return { speaker, text, start: index * 60_000, end: index * 60_000 + 9000 };
  });

test('a profile quotes nobody where neither the speakers nor the kind of talk are known', async () => {
  const profile = async (speaker: string, combinedNote: string) => {
    const speechData = talkOf(`Speaker 1: What do you do?
      ${speaker}: I have led a team of nine bakers for six years.`);
    const note = makeNote('Summary', { combinedNote });
    const facts = {
      speechData,
      meetingNotes: [note],
      teamNames: [],
      hostName: 'Eva',
      startTime: '2026-03-05',
    };
    return plainText(await fillTemplate(RULES, '<p>[Experience]</p>', { ...facts, guestName: 'Ada' }));
  };
  expect(await profile('Speaker 2', '<p>Bakes.</p>')).toMatch(/nine bakers/);
  expect(await profile('Speaker 2', UNSORTED)).toBe('[Experience]');
  expect(await profile('Ada', UNSORTED)).toMatch(/nine bakers/);
});
