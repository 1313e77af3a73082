import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { explain } from './explain-note.ts';

const SAID = [
  ['Eva', 'I have a master’s degree in psychology from Leeds.'],
  ['Eva', 'Hi Dan. What do you earn at the moment?'],
  ['Dan', 'I earn ninety thousand a year.'],
  ['Eva', 'And what is your notice period?'],
  ['Dan', 'My notice period is four weeks.'],
] as const;
const notes = [makeNote('Salary', { $id: '1' }), makeNote('Notice period', { $id: '2' })];
const talk = {
  meetingNotes: notes,
  speechData: SAID.map(([speaker, text], line) => ({ speaker, text, start: line * 9000, end: 0 })),
  teamNames: ['Eva'],
};

test.each([
  [
    'its note',
    2,
    0,
    /^Read as Salary \d+ %; worth a note: \d+ %\n“Salary” fits \d+ %, .+ asks for Salary \d+ %/,
  ],
  ['the note that has it instead', 4, 0, /\n“Notice period” fits .+ asks for Notice period/],
  ['that it was taken for a question', 3, 1, /\nTaken for a question, which/],
  ['that the team said it', 0, 0, /\nLimit: of what the team says/],
])('a sentence is explained by %s', (_, line, note, reasons) => {
  const asked = { line, text: SAID[line]![1], isWritten: true };
  expect(explain(asked, notes[note]!, talk).join('\n')).toMatch(reasons);
});
