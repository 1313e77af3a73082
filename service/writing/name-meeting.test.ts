import { expect, test } from 'vitest';
import { nameMeeting } from './name-meeting.ts';

const speechData = ['Eva', 'Ann Lee'].map((speaker) => ({ speaker, text: 'Hello.', start: 0, end: 900 }));

test.each([
  [{ speechData }, 'Ann Lee'],
  [{ speechData, guestName: 'Ann Lee-Hart', jobName: 'Shift Leader' }, 'Ann Lee-Hart for Shift Leader'],
  [{ speechData: speechData.slice(0, 1), jobName: 'Shift Leader' }, 'Shift Leader'],
  [{ speechData: speechData.slice(0, 1) }, undefined],
])('a meeting is named after the person and the linked job, or keeps its name: %#', async (texts, name) =>
  expect(await nameMeeting({ settings: {} }, { meetingNotes: [], teamNames: ['Eva'], ...texts })).toBe(name),
);
