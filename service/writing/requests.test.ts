import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from '../texts/html.ts';
import { answerQuestion } from './chat/answer-question.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { UNSORTED } from './notes/unsorted.ts';
import { writeNote } from './notes/write-note.ts';
import { ownText } from './reading/kept-parts.ts';
import { readRequest } from './reading/read-request.ts';

/** No model is set. */
const RULES = { settings: {} };

test.each([
  ['Summarize them. Leave out salary and health.', ['salary', 'health'], {}],
  ['Three or four short bullets, no names and no pay', ['names', 'pay'], { lines: 4 }],
  ['Don’t mention their family, but list the skills', ['family'], {}],
  ['Keep the current employer out of it', ['current employer'], {}],
  ['An anonymous profile in 50 words', ['names'], { words: 50 }],
  ['Could you skip the small talk?', ['small talk'], {}],
  ['No need for the money part, we did that', ['money'], {}],
  ['A CV with his name and employer blacked out', ['name', 'employer'], {}],
  ['It goes to the client, so his current pay must not be in it', ['current pay'], {}],
  ['Everything but the salary, please', ['salary'], {}],
  ['Unless they ask, leave out his health', ['health'], {}],
  // None of these leaves anything out.
  ['What can they do without help, and what is not their job?', [], {}],
  ['If no salary was mentioned, write “open”', [], {}],
  ['Don’t mention the salary if it wasn’t discussed', [], {}],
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

test.each([
  [
    'Summarize the candidate in two bullets, without salary and health',
    /^\*\*Summary\*\*\n\n- [^\n]+\n- [^\n]+$/,
    /sixty|operation/,
  ],
  ['Why does she want to leave? Leave out names.', /moving payroll/, /Dunmore|Ada/],
  ['Write an email to the candidate', /language model/, /payroll/],
  ['Draft a rejection for Ada', /language model/, /payroll/],
  ['Summarize it for my boss in one bullet', /^\*\*Summary\*\*\n\n- [^\n]+$/, /Nothing/],
  ['Isn’t there a pony?', /mentions “pony”\.$/, /Isn/],
  ['Summarize it, but leave out what he should not know', /“what he should not know”/, /payroll/],
])('the chat follows its prompt: %s', async (question, holds, lacks) => {
  const text = await answerQuestion(RULES, TALK, { question, history: [] });
  expect(text).toMatch(holds);
  expect(text).not.toMatch(lacks);
});

const talkOf = (lines: string) =>
  lines.split('\n').map((line, index) => {
    const [speaker = '', text = ''] = line.trim().split(': ');
    return { speaker, text, start: index * 60_000, end: index * 60_000 + 9000 };
  });

test('a document tells nothing that was said in confidence', async () => {
  const speechData = talkOf(`Eva: What would you want to earn?
    Ada: Seventy thousand.
    Eva: Why are you looking around?
    Ada: The firm is moving to Poland. My boss doesn't know yet that I'm looking.`);
  const facts = {
    speechData,
    meetingNotes: [],
    teamNames: ['Eva'],
    hostName: 'Eva',
    startTime: '2026-03-05',
    guestName: 'Ada',
  };
  const text = await fillTemplate(RULES, '<p>[Salary expectation]. [Motivation]</p>', facts);
  expect(text).toMatch(/70,000\. .*Poland/);
  expect(text).not.toMatch(/boss/);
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
  expect(await profile('Speaker 2', UNSORTED)).toMatch(/\n\[Experience\]$/);
  expect(await profile('Ada', UNSORTED)).toMatch(/nine bakers/);
});
