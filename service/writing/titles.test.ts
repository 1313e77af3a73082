/*
 * Checks the titles that `nameMeeting` gives to two short talks, with settings that name no
 * language model and with differing facts about the guest and the job.
 */
import { expect, test } from 'vitest';
import { nameMeeting } from './name-meeting.ts';

/**
 * Turns each line into a passage without a speaker, eight seconds long with a second of silence
 * behind it: the third line runs from 18000 to 26000 ms.
 */
const talk = (lines: string) =>
  lines.split('\n').map((text, line) => ({ speaker: '', text, start: line * 9000, end: line * 9000 + 8000 }));

const REFERENCE = `Hello, I'm calling about a reference for Denise Rowntree.
Yes, she ran the school office for six years, and I was her boss.
What would you say are her strengths?
She's very calm, and to the penny with money.
And what does she find hard?
She found change hard, she kept the old card index for a year.
Would you hire her again?
Tomorrow, if I could.`;
const SEARCH = `So tell me about the position.
We need a warehouse shift leader, they run the late shift with twenty five pickers.
What must they bring?
They need a forklift licence and three years of leading people.
What do you pay?
We pay up to forty two thousand pounds.`;

test.each([
  [REFERENCE, {}, 'Reference for Denise Rowntree'],
  [REFERENCE.replace('Denise Rowntree', 'her'), {}, 'Reference check'],
  [
    REFERENCE,
    { guestName: 'Denise Rowntree-Hale', isGuestAbsent: true },
    'Reference for Denise Rowntree-Hale',
  ],
  [SEARCH, {}, 'Warehouse shift leader'],
  [SEARCH, { guestName: 'Ann Lee' }, 'Warehouse shift leader for Ann Lee'],
  [SEARCH, { jobName: 'Shift Leader, Dunmore' }, 'Shift Leader, Dunmore'],
])('titles name the person or the job: %#', async (lines, more, name) => {
  // `more` is spread last, so that a row can add to these fields or replace them.
  const meeting = { speechData: talk(lines), meetingNotes: [], teamNames: ['Eva'], ...more };
  expect(await nameMeeting({ settings: {} }, meeting)).toBe(name);
});
