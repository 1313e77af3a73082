/*
 * Checks that a quote which members correct in a note changes what was heard, and that this
 * reaches filled documents. A small talk between Eva and Dan feeds both tests: the first compares
 * the corrected talk line by line, the second fills one bracket from competing sources. Neither
 * test changes the shared talk, so their order doesn't matter.
 */
import { expect, test } from 'vitest';
import { plainText } from '../texts/html.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { correctTalk } from './reading/corrections.ts';

/**
 * The place of a line here is the number that the cases below name, counted from 0: 3 is “Yeah,
 * four weeks.” A line added in between shifts them.
 */
const TALK = [
  ['Eva', 'What must they bring?'],
  ['Dan', 'They need a forklift licence, and German it is the must. Three years of leading people.'],
  ['Eva', 'And your notice period?'],
  ['Dan', 'Yeah, four weeks.'],
  ['Eva', 'Which salary do you expect?'],
  ['Dan', 'Ninety thousand.'],
] as const;
const meeting = (note: string) => ({
  speechData: TALK.map(([speaker, text], line) => ({ speaker, text, start: line * 9000, end: line * 9000 })),
  meetingNotes: [],
  teamNames: ['Eva'],
  changedNotes: [note],
});

test.each([
  [
    'a sentence',
    '<ul><li>“They need a forklift licence, and German isn’t a must.”</li></ul>',
    1,
    'They need a forklift licence, and German isn’t a must. Three years of leading people.',
  ],
  [
    'a short answer behind its question',
    '<p>“And your notice period?” Dan: “Six weeks.”</p>',
    3,
    'Six weeks.',
  ],
  [
    'nothing where all was heard so',
    '<p>“And your notice period?” “Four weeks.”</p>',
    3,
    'Yeah, four weeks.',
  ],
  [
    'nothing by words that were only added',
    '<p>“Ninety thousand. He lives in Leeds.”</p>',
    3,
    'Yeah, four weeks.',
  ],
])('a quote that members correct in a note corrects %s', (_, note, line, expected) => {
  const corrected = correctTalk(meeting(note)).speechData.map(({ text }) => text);
  // Compares the whole talk, so a correction that also touches another line fails.
  expect(corrected).toEqual(TALK.map(([, text], place) => (place === line ? expected : text)));
});

test('documents have what was corrected and typed before what was heard or saved', async () => {
  const facts = { hostName: 'Eva', startTime: '2026-03-05T12:00:00Z', guestName: 'Dan' };
  // The first note is a changed one, the second a saved one. `meetingNotes` must stand behind the
  // spread, whose empty list would replace it.
  const fill = async (note: string, notes: string) =>
    plainText(
      await fillTemplate({ settings: {} }, '<p>[Notice period]</p>', {
        ...meeting(note),
        ...facts,
        contactType: 'candidate',
        saved: { 'Notice Period': 'Two months' },
        meetingNotes: [
          {
            name: 'Salary and Notice',
            combinedNote: notes,
            manualNote: null,
            $id: '1',
            prompt: '',
            detailLevel: 1,
            manualOnly: false,
            externalFieldIds: [],
          },
        ],
      }),
    );
  // Without notes, what Dan said wins over the saved “Two months”.
  expect(await fill('', '')).toBe('Four weeks');
  expect(await fill('<p>“And your notice period?” “Six weeks.”</p>', '')).toBe('Six weeks');
  expect(await fill('', '<p>Notice is three months</p>')).toBe('Three months');
  // What was asked and not understood leaves a gap: the record may be out of date.
  expect(await fill('<p>“And your notice period?” “For weeks.”</p>', '')).toBe('[Notice period]');
});
