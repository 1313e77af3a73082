import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { explain } from './explain-note.ts';

const SAID = [
  ['Eva', 'Hi Dan. What do you earn at the moment?'],
  ['Dan', 'I earn ninety thousand a year.'],
  ['Eva', 'And what is your notice period?'],
  ['Dan', 'My notice period is four weeks.'],
  ['Eva', 'I earn less than that.'],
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
    1,
    0,
    /^Read as Salary \d+ %; worth a note: \d+ %\n“Salary” fits \d+ %, .+ asks for Salary \d+ %/,
  ],
  ['the note that has it instead', 3, 0, /\n“Notice period” fits .+ asks for Notice period/],
  ['that it was taken for a question', 2, 1, /\nTaken for a question$/],
  ['that the team said it', 4, 0, /\nLimit: of what the team says/],
])('a sentence is explained by %s', (_, line, note, reasons) => {
  const asked = { line, text: SAID[line]![1], isWritten: true };
  expect(explain(asked, notes[note]!, talk).join('\n')).toMatch(reasons);
});
