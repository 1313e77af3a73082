import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { noteCategory } from '../writing/type-contents.ts';
import { startLateWriters } from './write-texts.ts';

const { service, store, ask, add } = serviceInMemory();

it('writes notes and documents of a type that is chosen after the meeting', async () => {
  const owner = add('Contributor');
  const template = { value: '<p>[Salary expectation]</p>', upload: false, email: false };
  const type = makeMeetingType(store, owner, {
    name: 'Interview',
    noteTemplate: { email: false, categories: [noteCategory('Terms', '')] },
    documentTemplates: [{ name: 'Profile', ...template }],
  });
  const said = ['What would you like to earn?', 'I would want ninety thousand.'];
  const meeting = makeMeeting(store, owner, {
    meeting: { status: 'completed' },
    contents: { speechData: said.map((text, place) => ({ speaker: '', text, start: place * 9000, end: 0 })) },
  });
  const path = endpoints.v1.teams.meetings.functions.changeMeetingType(meeting.teamId, meeting.$id);
  const stop = startLateWriters(service);
  expect(await ask(owner, 'POST', path, { meetingTypeId: type.$id })).toMatchObject({ status: 204 });
  const contents = () => store.get(meetingContents, meeting.$id)!;
  await vi.waitFor(() => expect(contents().documents).toHaveLength(1));
  stop();
  expect(contents().meetingNotes?.[0]?.combinedNote).toContain('ninety thousand');
  expect(contents().documents[0]?.text).toBe('<p>90,000</p>');
});
