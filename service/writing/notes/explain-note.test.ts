/*
 * Checks the reasons given for a sentence of a small talk, matching only the shape of the
 * percentages, so that retrained chances don't break it.
 */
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

// Line and note are indexes into `SAID` and `notes`. The single `\d` lets no more than 9 % pass.
test.each([
  [
    'how it was read, and what its note asks for',
    2,
    0,
    /^Read as Salary \d+ %.+\n“Salary” asks for Salary \d+ %/,
  ],
  ['how little another note wants it', 4, 0, /\n“Salary” .+ should hold it: \d %/],
])('a sentence is explained by %s', (_, line, note, reasons) => {
  // Being marked as written rules out the reason that there was no room.
  const asked = { line, text: SAID[line]![1], isWritten: true };
  expect(explain(asked, notes[note]!, talk).join('\n')).toMatch(reasons);
});
