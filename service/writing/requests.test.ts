import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from './html.ts';
import { ownText } from './kept-parts.ts';
import { readRequest } from './read-request.ts';
import { writeNote } from './write-note.ts';

/** No model is set. */
const RULES = { settings: {} };

test.each([
  ['Summarize them. Leave out salary and health.', ['salary', 'health'], {}],
  ['Three or four short bullets, no names and no pay', ['names', 'pay'], { lines: 4 }],
  ['Don’t mention their family, but list the skills', ['family'], {}],
  ['Keep the current employer out of it', ['current employer'], {}],
  ['An anonymous profile in 50 words', ['names'], { words: 50 }],
  ['Could you skip the small talk?', ['small talk'], {}],
  // None of these leaves anything out.
  ['What can they do without help, and what is not their job?', [], {}],
  ['If no salary was mentioned, write “open”', [], {}],
  ['No more than two lines for each job', [], {}],
])('reads what a prompt leaves out, and how much it wants: %s', (prompt, excluded, most) =>
  expect(readRequest(prompt)).toMatchObject({ excluded, most }),
);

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
  [
    'Leave out salary and health.',
    /payroll manager at Dunmore.+Poland.+three months/s,
    /operation|heal|sixty|seventy/i,
  ],
  ['Anonymous, please', /payroll manager at ….+“… is moving payroll to Poland/s, /Ada|Byron|Dunmore/],
  ['Two bullets without the notice period', /^[^•]+• [^•]+• [^•]+$/, /three months\./],
])('a note follows its prompt: %s', async (prompt, holds, lacks) => {
  const text = plainText(await write(prompt));
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

test('what a prompt leaves out in words that rules don’t know stays in Noterra, until somebody has read it', async () => {
  const note = await write('Sum it up. Leave out what she would not want her boss to know.');
  expect(plainText(note)).toMatch(/^Noterra doesn’t know what is meant by “what she would.+Dunmore/s);
  expect(ownText(makeNote('Summary', { combinedNote: note }))).toBe('');
  expect(ownText(makeNote('Summary', { combinedNote: note.replace(/^<p>.*?<\/p>/, '') }))).toMatch(/Dunmore/);
});

test.each([
  'Write an email to the candidate about the next steps',
  'Summarize the call in Spanish',
  'Rate her from 1 to 10',
])('a note that only a language model can write says so, and goes nowhere: %s', async (prompt) => {
  const note = await write(prompt);
  expect(plainText(note)).toMatch(/language model.+README/);
  expect(ownText(makeNote('Summary', { combinedNote: note }))).toBe('');
});
